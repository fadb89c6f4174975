import type { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import type { JobApi } from "#services/jobs/job-api.ts";
import type { CheckList, CheckListItem } from "#services/orders/check-lists.ts";
import { findByKey, type Handlers, refuse } from "../desk.ts";
import { checkListRecord } from "../records.ts";
import type { Terminal, YardCheckList } from "../terminal.ts";

/** Orders are known by their numbers, work in the workshop by its key. */
const listsOfJob = ({ orders, jobs }: Terminal, key: string) =>
  (orders.find(({ nr }) => nr === key) ?? findByKey(jobs, key, "Job")).checkLists ?? [];

const listsOfDeliveries = ({ deliveries }: Terminal) =>
  deliveries.flatMap(({ checkLists }) => checkLists ?? []);

/** Deliveries are told how many photos there are. */
const deliveryCheckListRecord = ({ checkListItems, ...checkList }: YardCheckList): CheckList => ({
  ...checkList,
  checkListItems: checkListItems.map(({ photos, ...item }) => ({
    ...item,
    attachedPhotos: photos?.length,
  })),
});

/** One "no" is enough. */
const verdictOn = (items: readonly CheckListItem[]) =>
  items.some(({ checkListItemState }) => checkListItemState === "NOK") ? "FAILED" : "PASSED";

function finish(terminal: Terminal, key: string, answered: readonly CheckListItem[]) {
  const list =
    listsOfDeliveries(terminal).find(({ nr }) => String(nr) === key) ??
    refuse(`Check list ${key} is unknown`);
  if (list.checkListState !== "OPEN") refuse(`${list.code} is closed already`);
  for (const item of list.checkListItems)
    item.checkListItemState = answered.find(({ nr }) => nr === item.nr)?.checkListItemState;
  list.checkListState = verdictOn(list.checkListItems);
}

function itemOf(terminal: Terminal, listNr: number, itemNr: number) {
  const lists = [
    ...[...terminal.orders, ...terminal.jobs].flatMap(({ checkLists }) => checkLists ?? []),
    ...listsOfDeliveries(terminal),
  ];
  const item = lists
    .find(({ nr }) => nr === listNr)
    ?.checkListItems.find(({ nr }) => nr === itemNr);
  return item ?? refuse(`Check list ${listNr} has no item ${itemNr}`);
}

export const checkLists = {
  JobApi: {
    getChecklistsForJob: ({ jobKey }, { terminal }) => ({
      checklists: listsOfJob(terminal, jobKey).map(checkListRecord),
    }),
    saveChecklistForJob({ jobKey, request: { checkList, complete } }, { terminal }) {
      const stored =
        listsOfJob(terminal, jobKey).find(({ nr }) => nr === checkList.nr) ??
        refuse(`${jobKey} has no check list ${checkList.code}`);
      if (complete && stored.checkListState !== "OPEN") refuse(`${stored.code} is closed already`);
      stored.checkListItems = checkList.checkListItems.map(({ hasAttachedPhotos, ...item }) => ({
        ...item,
        photos: stored.checkListItems.find(({ nr }) => nr === item.nr)?.photos,
      }));
      if (complete) stored.checkListState = verdictOn(stored.checkListItems);
      return { responsetype: "SUCCESS" };
    },
  } satisfies Handlers<typeof JobApi>,

  DeliveryApi: {
    getCheckLists: ({ delivery }, { terminal }) =>
      delivery
        ? (findByKey(terminal.deliveries, delivery, "Delivery").checkLists ?? []).map(
            deliveryCheckListRecord,
          )
        : [],
    completeCheckList: ({ key, checkList }, { terminal }) => finish(terminal, key, checkList),
    completeCheckListWithSignature: (
      { key, completeCheckListWithSignatureRequest: { checkListItems } },
      { terminal },
    ) => finish(terminal, key, checkListItems),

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
