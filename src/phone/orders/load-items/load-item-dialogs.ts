// What lies at each place of a load carrier: scanned one after the other, then checked by the backend in one go.
import { matchingCodeGroup } from "#library/orders/scan/confirmation-codes.ts";
import {
  areLoadItemsChecked,
  type ScannedLoadItem,
} from "#library/orders/sections/process-details.ts";
import {
  type Action,
  actionBar,
  bound,
  callbackAction,
  closeDialog,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  does,
  globalValues,
  heading,
  list,
  listItem,
  observe,
  openDialog,
  runRequest,
  showToast,
  text,
  textInput,
  toggleSwitch,
  typedScanInput,
} from "#platform";
import type { Color } from "#services/basics.ts";
import {
  type LoadItemAnswer,
  type LoadItemStatus,
  TransportOrderApi,
} from "#services/orders/transport-order-api.ts";

/** The order detail's own: its card and its complete button follow every scan. */
type Load = DataModel<LoadItemAnswer | undefined>;

declare module "#platform/dialogs/global-values.ts" {
  interface GlobalValues {
    /** By the key of the order: the order detail reads the load again whenever it is shown. */
    unsentLoadItems?: Record<string, Record<string, ScannedLoadItem>>;
  }
}

const itemsOf = (load: Load): ScannedLoadItem[] => load.value?.loaditems ?? [];
const write = (load: Load, items: ScannedLoadItem[]) => {
  load.member("loaditems").value = items;
};

/** Its place. Several may have the same: these are told apart by their turn. */
function placeOf(items: readonly ScannedLoadItem[], index: number): string {
  const location = items[index]?.location ?? "";
  const before = items.slice(0, index).filter((item) => item.location === location);
  return `${before.length} ${location}`;
}

/** What was said of each place, and is still to be checked. */
const unsentOf = (orderKey: string) => globalValues.unsentLoadItems.value?.[orderKey] ?? {};
const keepUnsent = (orderKey: string, items: readonly ScannedLoadItem[]) => {
  const unsent = items.flatMap((item, index) =>
    item.isUnsent ? [[placeOf(items, index), item] as const] : [],
  );
  globalValues.unsentLoadItems.value = {
    ...globalValues.unsentLoadItems.value,
    [orderKey]: Object.fromEntries(unsent),
  };
};
/** The backend does not know of it yet: its answers must not wipe it out. */
function putUnsent(load: Load, orderKey: string) {
  const unsent = unsentOf(orderKey);
  const items = itemsOf(load).map((item, index, all) => {
    const said = !item.isUnsent && unsent[placeOf(all, index)];
    if (!said) return item;
    const { ident, status } = said;
    return { ...item, ident, status, errorText: undefined, isUnsent: true };
  });
  if (items.some((item, index) => item !== itemsOf(load)[index])) write(load, items);
}
const say = (load: Load, orderKey: string, place: string, said: Partial<ScannedLoadItem>) => {
  const items = itemsOf(load).map((item, index, all) =>
    placeOf(all, index) === place
      ? { ...item, errorText: undefined, ...said, isUnsent: true }
      : item,
  );
  keepUnsent(orderKey, items);
  write(load, items);
};

const needsWork = ({ status }: ScannedLoadItem) => status === "UNCHECKED" || status === "ERROR";
const statusText = ({ errorText, status }: ScannedLoadItem) =>
  errorText || `zib.loaditemStatus.${status}`;
const colors: Partial<Record<LoadItemStatus, Color>> = {
  UNCHECKED: "red",
  ERROR: "red",
  CHECK_OK: "green",
  READY_TO_CHECK: "light-orange",
};

export function LoadItemListDialog(
  _: DialogValues<object>,
  { orderKey, loaditemInformations: load }: { orderKey: string; loaditemInformations: Load },
): DialogView {
  putUnsent(load, orderKey);
  observe([load], () => does(() => putUnsent(load, orderKey)));
  return dialogView({
    id: "loaditem-list-dialog",
    header: { title: "zib.loaditem-list.dialog.title" },
    reads: [load],
    content: list<ScannedLoadItem>({
      id: "loaditem-list",
      data: load.member("loaditems"),
      noDataInfo: { title: "zib.loaditem-list.dialog.loaditemlistempty" },
      listItem: (item, index) =>
        listItem({
          id: `loaditem-${index}`,
          identifier: item.location,
          title: item.ident || "zib.emptyCode",
          longText: statusText(item),
          highlighted: item.status && !!colors[item.status],
          highlightColor: item.status && colors[item.status],
          action: openDialog({
            dialog: LoadItemDetailDialog,
            parameter: {
              orderKey,
              loaditemInformations: load,
              place: placeOf(itemsOf(load), index),
            },
          }),
        }),
    }),
    footer: actionBar({
      id: "loaditem-list-actionbar",
      actions: [
        {
          id: "loaditem-list-check",
          label: "zib.loaditem-list.dialog.check.label",
          primary: true,
          isEnabled: bound([load], () => !itemsOf(load).some(needsWork)),
          disabledDescription: bound([load], () => {
            const open = itemsOf(load).find(needsWork);
            return open && text("form.missing", open.location);
          }),
          action: check(load, orderKey),
        },
      ],
    }),
  });
}

const check = (load: Load, orderKey: string): Action =>
  callbackAction(() => {
    const sent = itemsOf(load);
    return runRequest({
      request: TransportOrderApi.setLoadItem({
        key: orderKey,
        loaditems: { loaditems: sent.map(({ location, ident }) => ({ location, ident })) },
      }),
      onSuccess: (answer) => [
        does(() => {
          const judged = itemsOf(load).map((item, index) => {
            const verdict = answer.loaditems[index];
            // Scanned again meanwhile: that is still to be checked.
            if (!verdict || item !== sent[index]) return item;
            const { status, errorText } = verdict;
            return { ...item, status, errorText, isUnsent: false };
          });
          keepUnsent(orderKey, judged);
          write(load, judged);
        }),
        areLoadItemsChecked(answer)
          ? closeDialog()
          : showToast({ message: "zib.loaditem.toastmessage.failedInspection", type: "ERROR" }),
      ],
    });
  });

interface ItemValues {
  place: string;
  isLoaded?: boolean;
  isLocationScanned?: boolean;
  isMaterialScanned?: boolean;
  scannedValue?: string | null;
}

/** Place and code of one item; then the next one that needs work takes its place. */
export function LoadItemDetailDialog(
  values: DialogValues<ItemValues>,
  {
    orderKey,
    loaditemInformations: load,
    place: first,
  }: { orderKey: string; loaditemInformations: Load; place: string },
): DialogView {
  const { place, isLoaded, isLocationScanned, isMaterialScanned } = values;
  const indexOnScreen = () =>
    itemsOf(load).findIndex((_, index, all) => placeOf(all, index) === place.value);
  const itemOnScreen = () => itemsOf(load)[indexOnScreen()];
  const forgetSteps = () => {
    isLocationScanned.value = false;
    isMaterialScanned.value = false;
  };
  const show = (next: string) => {
    forgetSteps();
    place.value = next;
    const item = itemOnScreen();
    isLoaded.value = !!item?.ident || item?.status === "UNCHECKED";
  };
  show(first);
  observe([isLoaded], (loaded) =>
    does(() => {
      forgetSteps();
      const item = itemOnScreen();
      if (!item) return;
      const { ident, status } = item;
      if (loaded && !ident && status !== "UNCHECKED")
        say(load, orderKey, place.value, { status: "UNCHECKED" });
      if (!loaded && (ident || status === "UNCHECKED"))
        say(load, orderKey, place.value, { ident: undefined, status: "EMPTY" });
    }),
  );

  const takeScan = callbackAction(() => {
    say(load, orderKey, place.value, {
      ident: values.scannedValue.value ?? "",
      status: "READY_TO_CHECK",
    });
    const [items, scanned] = [itemsOf(load), indexOnScreen()];
    const next = items.findIndex((item, index) => index > scanned && needsWork(item));
    return next < 0 ? closeDialog() : does(() => show(placeOf(items, next)));
  });

  return dialogView({
    id: "loaditem-detail-dialog",
    header: { title: "zib.loaditem-detail.dialog.title" },
    reads: [load],
    content: bound([load, bound([load, place], itemOnScreen)], (information, item) => [
      heading({
        id: "loaditem-detail-location-label",
        style: "form-header",
        text: information?.locationDescription || "zib.loaditem-detail.dialog.location.label",
      }),
      textInput({ id: "loaditem-detail-location-text", preset: item?.location, readonly: true }),
      heading({
        id: "loaditem-detail-ident-label",
        style: "form-header",
        text: information?.identDescription || "zib.loaditem-detail.dialog.ident.label",
      }),
      textInput({ id: "loaditem-detail-ident-text", preset: item?.ident, readonly: true }),
      textInput({
        id: "loaditem-detail-status-text",
        preset: item && statusText(item),
        readonly: true,
      }),
      toggleSwitch({
        id: "loaditem-detail-empty-switch",
        label: "zib.loaditem-detail.dialog.loaded.label",
        data: isLoaded,
      }),
    ]),
    footer: typedScanInput({
      id: "loaditem-detail-actionscan",
      data: values.scannedValue,
      keepFocus: true,
      readonly: bound([isLoaded], (loaded) => !loaded),
      disabledDescription: "zib.loaditem-detail.dialog.empty.label",
      validateSequence: true,
      types: [
        { id: "LOCATION", label: "zib.scanGroup.location", valid: isLocationScanned },
        { id: "MATERIAL", label: "zib.scanGroup.orderid", valid: isMaterialScanned },
      ],
      typeValidation: {
        validate: (code) => matchingCodeGroup(code, itemOnScreen()?.confirmationCodes),
      },
      action: takeScan,
    }),
  });
}
