import type { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import type { JobApi } from "#services/jobs/job-api.ts";
import { type Handlers, refuse } from "../desk.ts";
import { checkListRecord } from "../records.ts";
import type { Terminal } from "../terminal.ts";

const listsOfOrder = ({ orders }: Terminal, number: string) =>
  orders.find(({ nr }) => nr === number)?.checkLists ?? refuse(`${number} has no check lists`);

function itemOf({ orders }: Terminal, listNr: number, itemNr: number) {
  const lists = orders.flatMap(({ checkLists }) => checkLists ?? []);
  const item = lists
    .find(({ nr }) => nr === listNr)
    ?.checkListItems.find(({ nr }) => nr === itemNr);
  return item ?? refuse(`Check list ${listNr} has no item ${itemNr}`);
}

export const checkLists = {
  JobApi: {
    getChecklistsForJob: ({ jobKey }, { terminal }) => ({
      checklists: listsOfOrder(terminal, jobKey).map(checkListRecord),
    }),
    saveChecklistForJob({ jobKey, request: { checkList, complete } }, { terminal }) {
      const stored =
        listsOfOrder(terminal, jobKey).find(({ nr }) => nr === checkList.nr) ??
        refuse(`${jobKey} has no check list ${checkList.code}`);
      if (complete && stored.checkListState !== "OPEN") refuse(`${stored.code} is closed already`);
      stored.checkListItems = checkList.checkListItems.map(({ hasAttachedPhotos, ...item }) => ({
        ...item,
        photos: stored.checkListItems.find(({ nr }) => nr === item.nr)?.photos,
      }));
      const isFaulty = stored.checkListItems.some((item) => item.checkListItemState === "NOK");
      if (complete) stored.checkListState = isFaulty ? "FAILED" : "PASSED";
      return { responsetype: "SUCCESS" };
    },
  } satisfies Handlers<typeof JobApi>,

  DeliveryApi: {
    getCheckListItemPhotos: ({ checkListNr, checkListItemNr }, { terminal }) => ({
      checkListItemPhotos: (itemOf(terminal, checkListNr, checkListItemNr).photos ?? []).map(
        (photo) => ({ photo }),
      ),
    }),
    putCheckListItemPhotos(
      { checkListNr, checkListItemNr, checkListItemPhotosRequest: { checkListItemPhotos } },
      { terminal },
    ) {
      const photos = checkListItemPhotos.map(({ photo }) => photo);
      itemOf(terminal, checkListNr, checkListItemNr).photos = photos;
    },
  } satisfies Handlers<typeof DeliveryApi>,
};
