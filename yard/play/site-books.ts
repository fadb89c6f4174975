// What is written down about a truck while it is worked.
import type { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import { type Desk, findByKey, type Handlers, refuse } from "../desk.ts";

const deliveryOf = ({ terminal }: Desk, key: string) =>
  findByKey(terminal.deliveries, key, "Delivery");
const recordingOf = ({ terminal }: Desk, key: string) =>
  findByKey(
    terminal.deliveries.flatMap(({ resourceActions }) => resourceActions ?? []),
    key,
    "Recording",
  );

export const siteBooks = {
  DeliveryApi: {
    getUserComments: ({ delivery }, desk) =>
      (delivery && deliveryOf(desk, delivery).comments) || [],
    createUserComment({ createUserCommentRequest: comment }, desk) {
      const delivery = deliveryOf(desk, comment.delivery);
      delivery.comments = [...(delivery.comments ?? []), comment];
    },

    createPalletBalance({ palletBalanceRequest: asked }, { terminal: { palletBalances } }) {
      if (palletBalances.some(({ action }) => action === asked.action))
        refuse(`The pallets of ${asked.action} are counted already`);
      palletBalances.push(asked);
    },

    getResourceActions: ({ delivery }, desk) => deliveryOf(desk, delivery).resourceActions ?? [],
    resourceActionStart({ key }, desk) {
      Object.assign(recordingOf(desk, key), { actualStart: desk.now, actualEnd: undefined });
    },
    resourceActionStop({ key }, desk) {
      const recording = recordingOf(desk, key);
      if (!recording.actualStart) refuse(`${recording.loadingResourceName} has not started`);
      recording.actualEnd = desk.now;
    },
  } satisfies Handlers<typeof DeliveryApi>,
};
