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
  setDialogValue,
  showToast,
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
    unsentLoadItems?: Record<string, ScannedLoadItem[]>;
  }
}

const itemsOf = (load: Load): ScannedLoadItem[] => load.value?.loaditems ?? [];
const write = (load: Load, items: ScannedLoadItem[]) => {
  load.member("loaditems").value = items;
};
const change = (load: Load, index: number, told: Partial<ScannedLoadItem>) =>
  write(
    load,
    itemsOf(load).map((item, at) =>
      at === index ? { ...item, errorText: undefined, ...told, isUnsent: true } : item,
    ),
  );

/** Unsent scans outlast a look at the order. */
function keepUnsent(load: Load, orderKey: string) {
  const kept = globalValues.unsentLoadItems.value?.[orderKey] ?? [];
  if (kept.length)
    write(
      load,
      itemsOf(load).map((item) => {
        const scanned = kept.find(({ location }) => location === item.location);
        if (!scanned) return item;
        const { ident, status } = scanned;
        return { ...item, ident, status, errorText: undefined, isUnsent: true };
      }),
    );
  observe([load], () =>
    setDialogValue(globalValues.unsentLoadItems, {
      ...globalValues.unsentLoadItems.value,
      [orderKey]: itemsOf(load).filter(({ isUnsent }) => isUnsent),
    }),
  );
}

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
  keepUnsent(load, orderKey);
  return dialogView({
    id: "loaditem-list-dialog",
    header: { title: "zib.loaditem-list.dialog.title" },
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
            parameter: { loaditemInformations: load, index },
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
          write(load, judged);
        }),
        areLoadItemsChecked(answer)
          ? closeDialog()
          : showToast({ message: "zib.loaditem.toastmessage.failedInspection", type: "ERROR" }),
      ],
    });
  });

interface ItemValues {
  index: number;
  isLoaded?: boolean;
  isLocationScanned?: boolean;
  isMaterialScanned?: boolean;
  scannedValue?: string | null;
}

/** Place and code of one item; then the next one that needs work takes its place. */
export function LoadItemDetailDialog(
  values: DialogValues<ItemValues>,
  { loaditemInformations: load, index: first }: { loaditemInformations: Load; index: number },
): DialogView {
  const { index, isLoaded, isLocationScanned, isMaterialScanned } = values;
  const shown = bound([load, index], () => itemsOf(load)[index.value]);
  const forgetSteps = () => {
    isLocationScanned.value = false;
    isMaterialScanned.value = false;
  };
  const show = (next: number) => {
    forgetSteps();
    index.value = next;
    const item = itemsOf(load)[next];
    isLoaded.value = !!item?.ident || item?.status === "UNCHECKED";
  };
  show(first);
  observe([isLoaded], (loaded) =>
    does(() => {
      forgetSteps();
      const item = itemsOf(load)[index.value];
      if (!item) return;
      const { ident, status } = item;
      if (loaded && !ident && status !== "UNCHECKED")
        change(load, index.value, { status: "UNCHECKED" });
      if (!loaded && (ident || status === "UNCHECKED"))
        change(load, index.value, { ident: undefined, status: "EMPTY" });
    }),
  );

  const takeScan = callbackAction(() => {
    change(load, index.value, { ident: values.scannedValue.value ?? "", status: "READY_TO_CHECK" });
    const next = itemsOf(load).findIndex((item, at) => at > index.value && needsWork(item));
    return next < 0 ? closeDialog() : does(() => show(next));
  });

  return dialogView({
    id: "loaditem-detail-dialog",
    header: { title: "zib.loaditem-detail.dialog.title" },
    content: bound([load, shown], (information, item) => [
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
        validate: (code) => matchingCodeGroup(code, itemsOf(load)[index.value]?.confirmationCodes),
      },
      action: takeScan,
    }),
  });
}
