// Cargo goes onto the unit that carries it, and off again. When that is full, it is sealed.
import { additionalDataControls, collectFields } from "#library/additional-data.ts";
import { formatDisplayName } from "#library/formatters.ts";
import { getIcon } from "#library/icons.ts";
import { compareStrings } from "#library/search.ts";
import { lookUpUnit } from "#library/yard/look-up-unit.ts";
import {
  type Action,
  actionBar,
  afterWork,
  beside,
  bound,
  type Content,
  type Control,
  callbackAction,
  card,
  column,
  conditionalAction,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  does,
  featureFlagModel,
  hasAccessRight,
  list,
  listItem,
  observe,
  openDialog,
  reloadDialogValue,
  requestModel,
  returnToDialog,
  roleAccessItemsModel,
  runRequest,
  scanInput,
  segmentedButtons,
  setDialogValue,
  showToast,
  tabView,
  text,
  textLabel,
  toRepeat,
  whileMissing,
} from "#platform";
import type { AdditionalDataDefinition } from "#services/basics.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type { AdditionalDataAnswer } from "#services/units/unit-requests.ts";

const unknownMaster = showToast({ message: "zib.unkownVin", type: "ERROR" });

/** An order names the unit that carries its cargo. */
export function LoadCargoScanMasterDialog(
  { vin }: DialogValues<{ vin?: string | null }>,
  { handlingunitKey }: { handlingunitKey?: string } = {},
): DialogView {
  vin.value = handlingunitKey;
  const open = callbackAction(() =>
    vin.value
      ? lookUpUnit({
          code: vin.value,
          onFound: ({ key }) =>
            openDialog({ dialog: LoadCargoOverviewDialog, parameter: { vin: key } }),
          onUnknown: unknownMaster,
        })
      : unknownMaster,
  );
  return dialogView({
    id: "load-cargo-scan-master",
    header: { title: "zib.dialog.loadUnloadCargo.title" },
    content: [
      textLabel({ id: "scan-master-header", text: "zib.scanMasterHandlingUnit" }),
      scanInput({
        id: "vin",
        label: "zib.masterId",
        data: vin,
        keepFocus: true,
        keepScannedValue: true,
        action: open,
      }),
    ],
    footer: actionBar({
      id: "scan-master-actions",
      actions: [
        {
          id: "scan-master-continue",
          label: "zib.continue",
          primary: true,
          isEnabled: vin,
          action: open,
        },
      ],
    }),
  });
}

// ---- The load

type Direction = "CARGO_UNLOAD" | "CARGO_LOAD";
const directions: readonly Direction[] = ["CARGO_UNLOAD", "CARGO_LOAD"];

interface OverviewValues {
  masterHandlingUnit?: HandlingUnit | null;
  linkedHandlingUnits?: HandlingUnit[];
  loadingDirection: Direction;
  additionalDataResponse?: AdditionalDataAnswer;
  trailerAdditionalDataResponse?: AdditionalDataAnswer;
  seals?: string[];
  seal?: string | null;
  vin?: string | null;
  selectedTab?: string;
  loadingCompleted?: boolean;
}
type Values = DialogValues<OverviewValues>;

/** The fields with what is stored of them. Entered values stay. */
const fieldsOf = (
  answer: AdditionalDataAnswer | undefined,
  unit: HandlingUnit | null | undefined,
): AdditionalDataDefinition[] =>
  (answer?.additionalData ?? []).map((field) => ({
    ...field,
    value: unit?.additionalData?.find(({ key }) => key === field.key)?.value ?? field.value,
  }));

export function LoadCargoOverviewDialog(values: Values, { vin: key }: { vin: string }): DialogView {
  const { masterHandlingUnit, trailerAdditionalDataResponse, loadingDirection } = values;
  /** Fields of the trailer and of its load may have the same key. */
  const [trailerForm, loadForm] = [{}, {}];
  loadingDirection.value = "CARGO_LOAD";
  values.masterHandlingUnit = requestModel(HandlingUnitApi.getHandlingUnit({ key }));
  values.linkedHandlingUnits = requestModel(HandlingUnitApi.getLinkedHandlingUnit({ key }));
  values.additionalDataResponse = requestModel(
    HandlingUnitApi.getAdditionalData({ key, useCase: "LOADCARGO" }),
  );
  values.trailerAdditionalDataResponse = requestModel(
    HandlingUnitApi.getAdditionalData({ key, useCase: "UPDATETRAILER" }),
  );
  const complete = completeLoading(values, key, loadForm, followSeals(values));
  const cargo = cargoControls(values, key, loadForm);
  return dialogView({
    id: "load-cargo-overview-dialog",
    reads: [
      masterHandlingUnit,
      values.linkedHandlingUnits,
      trailerAdditionalDataResponse,
      whileMissing(values.additionalDataResponse),
    ],
    header: { title: key, contextMenu: trailerMenu(values, key) },
    content: [
      textLabel({ id: "master-header", text: "zib.masterHandlingUnit" }),
      masterCard(values),
      column({
        content: bound([trailerAdditionalDataResponse, masterHandlingUnit], (answer, master) =>
          additionalDataControls(trailerForm, fieldsOf(answer, master), true, true),
        ),
      }),
      column({
        content: bound([roleAccessItemsModel()], (rights) =>
          hasAccessRight(rights, "ZIB.LOADCARGO.SEALS") ? withSeals(values, cargo) : cargo,
        ),
      }),
    ],
    footer: actionBar({
      id: "complete-loading-action",
      actions: bound([loadingDirection], (direction) => [
        {
          id: "complete-loading",
          label: `zib.completeLoading.${direction}`,
          primary: true,
          isEnabled: bound([masterHandlingUnit], (master) => !!master && !master.loadingCompleted),
          disabledDescription: bound(
            [masterHandlingUnit],
            (master) => master?.loadingCompleted && "zib.orderstatus.completed",
          ),
          // What was scanned last goes along.
          action: afterWork(() => complete),
        },
      ]),
    }),
  });
}

const trailerMenu = (
  { masterHandlingUnit, trailerAdditionalDataResponse: additionalDataResponse }: Values,
  key: string,
) =>
  bound(
    [roleAccessItemsModel()],
    (rights) =>
      hasAccessRight(rights, "ZIB.UPDATE_TRAILER") && {
        title: key,
        actions: [
          {
            id: "update-trailer",
            label: "zib.updateTrailer",
            action: openDialog({
              dialog: LoadCargoTrailerDataDialog,
              parameter: { key, masterHandlingUnit, additionalDataResponse },
            }),
          },
        ],
      },
  );

const masterCard = ({ masterHandlingUnit, loadingCompleted }: Values): Control =>
  card({
    id: "master-handling-unit",
    // Of a railcar nothing is known but its code: an empty card looks like a field.
    hidden: bound(
      [masterHandlingUnit],
      (master) =>
        !masterUnitIdentifier(master) && !master?.description && !master?.loadingCompleted,
    ),
    identifier: bound([masterHandlingUnit], masterUnitIdentifier),
    title: bound([masterHandlingUnit], (master) => master?.description),
    tags: bound([masterHandlingUnit, loadingCompleted], (master, isOurs) => [
      !!master?.loadingCompleted &&
        !!isOurs && {
          id: "loading-completed-tag",
          value: "zib.loadingCompleted",
          color: "success",
        },
    ]),
  });

const withSeals = (values: Values, cargo: Control[]): Control[] => [
  textLabel({ id: "load-cargo-header", text: "zib.dialog.loadUnloadCargo.title" }),
  tabView({
    selectedTab: values.selectedTab,
    tabs: [
      { id: "cargo-scan-tab", title: "zib.link-cargo.cargo-tab.title", content: cargo },
      {
        id: "seal-scan-tab",
        title: "zib.link-cargo.seal-tab.title",
        content: sealControls(values),
      },
    ],
  }),
];

type TellSeals = (stored: readonly string[]) => void;
/** The user's changes stay until the backend has them. The function that this gives is told so. */
function followSeals({ masterHandlingUnit, seals }: Values): TellSeals {
  let stored: readonly string[] = [];
  observe([masterHandlingUnit], (master) =>
    does(() => {
      const now = master?.seals ?? [];
      if (now.join() === stored.join()) return;
      const scanned = (seals.value ?? []).filter((seal) => !stored.includes(seal));
      stored = now;
      seals.value = [...now, ...scanned];
    }),
  );
  return (sent) => {
    stored = sent;
  };
}

function completeLoading(
  values: Values,
  key: string,
  loadForm: object,
  tellSeals: TellSeals,
): Action {
  const { loadingDirection, additionalDataResponse } = values;
  const request = (sendsAll: boolean, seals: string[]) =>
    sendsAll
      ? HandlingUnitApi.completeLoadingWithSeals({
          key,
          request: {
            seals,
            additionaData: collectFields(loadForm, additionalDataResponse.value?.additionalData),
          },
        })
      : HandlingUnitApi.completeLoading({ key });
  return conditionalAction(
    [featureFlagModel("USENEWHANDLINGUNITCOMPLETELOADINGAPI"), loadingDirection],
    (sendsAll, direction) => {
      const seals = values.seals.value ?? [];
      return runRequest({
        request: request(sendsAll, seals),
        onSuccess: [
          showToast({ message: text(`zib.completeLoadingSuccessfully.${direction}`, key) }),
          setDialogValue(values.loadingCompleted, true),
          does(() => tellSeals(seals)),
        ],
      });
    },
  );
}

export const masterUnitIdentifier = (unit: HandlingUnit | null | undefined): string =>
  unit?.trailerType || [unit?.make, unit?.model].filter(Boolean).join(" ");

export function getDescriptionOfHandlingUnit(unit: HandlingUnit | null | undefined): string {
  if (!unit) return "";
  const { make = "", model = "", color, handlingUnitType = "", description = "" } = unit;
  return make || model || color
    ? [`${make} ${model}`.trim(), color].filter(Boolean).join(", ")
    : [handlingUnitType, description].filter(Boolean).join(", ");
}

function cargoControls(values: Values, key: string, form: object): Control[] {
  const { linkedHandlingUnits, loadingDirection, vin } = values;
  // One scan follows the other: nobody waits for the list.
  const readList = beside(reloadDialogValue(linkedHandlingUnits));
  const unlink = (cargo: string, deed?: string): Action =>
    runRequest({
      request: HandlingUnitApi.unlinkHandlingUnit({ key, unlinkHandlingUnits: [{ key: cargo }] }),
      deed,
      onSuccess: [showToast({ message: text("zib.cargoUnloadedSuccessfully", cargo) }), readList],
    });
  const link = (cargo: string): Action =>
    runRequest({
      request: HandlingUnitApi.linkHandlingUnit({ key, linkHandlingUnits: [{ key: cargo }] }),
      deed: cargo,
      onSuccess: [showToast({ message: text("zib.cargoLoadedSuccessfully", cargo) }), readList],
    });
  return [
    segmentedButtons<Direction>({
      id: "cargo-loading-direction",
      data: loadingDirection,
      buttons: directions.map((value) => ({
        id: value,
        value,
        title: `zib.${value}`,
        icon: getIcon("CargoLoadingDirection", value),
      })),
    }),
    scanInput({
      id: "scan-vin",
      label: "zib.scanCargoId",
      data: vin,
      fillsList: true,
      inTurn: true,
      keepFocus: true,
      action: callbackAction(() => {
        const cargo = vin.value;
        if (!cargo) return;
        const isLoaded = loadingDirection.value === "CARGO_LOAD";
        // What got no answer goes again as it was given, whatever has been chosen since.
        return toRepeat(cargo) ?? (isLoaded ? link(cargo) : unlink(cargo, cargo));
      }),
    }),
    textLabel({
      id: "loaded-header",
      text: "zib.loadedCargo",
      count: bound([linkedHandlingUnits], (units) => units && String(units.length)),
    }),
    list<HandlingUnit>({
      id: "loaded-cargo",
      data: linkedHandlingUnits,
      noDataInfo: { title: "zib.noCargoLoaded" },
      sort: (one, other) => compareStrings(one.key, other.key),
      listItem: (unit) =>
        listItem({
          id: `loaded-${unit.key}`,
          title: formatDisplayName(unit),
          shortText: getDescriptionOfHandlingUnit(unit),
          rightAction: {
            id: "right-unlink-cargo",
            label: "zib.unload",
            icon: getIcon("CargoLoadingDirection", "CARGO_UNLOAD"),
            destructive: true,
            action: unlink(unit.key),
          },
        }),
    }),
    column({
      content: bound([values.additionalDataResponse, values.masterHandlingUnit], (answer, master) =>
        additionalDataControls(form, fieldsOf(answer, master)),
      ),
    }),
  ];
}

/** They are kept here until the load is complete. */
function sealControls({ seals, seal }: Values): Content {
  const write = (change: (all: readonly string[]) => string[]) =>
    does(() => {
      seals.value = change(seals.value ?? []);
    });
  return [
    scanInput({
      id: "seal-scan",
      label: "zib.link-cargo.seal-scan.label",
      instruction: "zib.link-cargo.seal-scan.instruction",
      data: seal,
      keepFocus: true,
      action: callbackAction(() => {
        const scanned = seal.value;
        return scanned && write((all) => [...all, scanned]);
      }),
    }),
    textLabel({ id: "seals-list-header", text: "zib.link-cargo-seal-list.header" }),
    list<string>({
      id: "seals-list",
      data: seals,
      listItem: (one) =>
        listItem({
          id: `seal-${one}`,
          title: one,
          contextMenu: {
            title: one,
            actions: [
              {
                id: `remove-seal-${one}`,
                label: "zib.link-cargo.remove-seal.label",
                destructive: true,
                action: write((all) => all.filter((other) => other !== one)),
              },
            ],
          },
        }),
    }),
  ];
}

// ---- Data of the trailer itself

function LoadCargoTrailerDataDialog(
  values: DialogValues<object>,
  {
    key,
    masterHandlingUnit,
    additionalDataResponse,
  }: {
    key: string;
    masterHandlingUnit: DataModel<HandlingUnit | null | undefined>;
    additionalDataResponse: DataModel<AdditionalDataAnswer | undefined>;
  },
): DialogView {
  const save = callbackAction(() =>
    runRequest({
      request: HandlingUnitApi.updateTrailer({
        key,
        request: {
          additionalData: collectFields(values, additionalDataResponse.value?.additionalData),
        },
      }),
      onSuccess: returnToDialog({ dialogId: "load-cargo-overview-dialog" }),
    }),
  );
  return dialogView({
    id: "update-trailer-dialog",
    header: { title: key },
    reads: [whileMissing(additionalDataResponse), whileMissing(masterHandlingUnit)],
    content: [
      textLabel({ id: "master-header", text: "zib.masterHandlingUnit" }),
      column({
        content: bound([additionalDataResponse, masterHandlingUnit], (answer, master) =>
          additionalDataControls(values, fieldsOf(answer, master)),
        ),
      }),
    ],
    footer: actionBar({
      id: "save-data",
      actions: [
        {
          id: "save-trailer-data",
          label: "zib.updateTrailerData",
          primary: true,
          useDialogValidation: true,
          action: save,
        },
      ],
    }),
  });
}
