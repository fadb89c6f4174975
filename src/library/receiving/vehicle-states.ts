// States in which vehicles arrive: each is noted for this vehicle alone, or for all that follow, too.
import {
  actionBar,
  actionListItem,
  bound,
  type Control,
  callbackAction,
  closeDialog,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  does,
  globalValues,
  list,
  matchesSearch,
  navigationTile,
  observe,
  openDialog,
  type RowAction,
  requestModel,
  type Step,
  searchField,
  setDialogValue,
  setGlobalValues,
  tagBar,
  whileMissing,
} from "#platform";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { HandlingUnit, VehicleState } from "#services/units/handling-units.ts";

declare module "#platform/dialogs/global-values.ts" {
  interface GlobalValues {
    /** For every vehicle that is received until the user takes them back. */
    globalReceivingVehicleStates?: VehicleState[];
  }
}

type States = readonly VehicleState[] | null | undefined;

/** Those for all vehicles first, then what only this one has. */
export const mergeVehicleStates = (
  globalStates: States,
  unit: Pick<HandlingUnit, "vehicleStates"> | null | undefined,
): VehicleState[] => {
  const common = globalStates ?? [];
  const own = (unit?.vehicleStates ?? []).filter((state) => !includes(common, state));
  return [...common, ...own];
};
const includes = (states: States, { key }: VehicleState) =>
  !!states?.some((state) => state.key === key);

/** Shows in a form what is noted, and leads to the choice. */
export const vehicleStatesTile = (
  selectedVehicleStates: DataModel<VehicleState[] | undefined>,
): Control =>
  navigationTile({
    id: "vehicle-states",
    title: "zib.advanced-receive-cargo.vehicle-states.title",
    description: bound(
      [selectedVehicleStates],
      (states) => states?.map(({ name, key }) => name ?? key).join(",") || "-",
    ),
    quantity: bound([selectedVehicleStates], (states) => states?.length ?? 0),
    state: "UNREAD",
    action: openDialog({
      dialog: AdvancedReceiveSelectVehicleStatesDialog,
      parameter: { selectedVehicleStates },
    }),
  });

// ---- The choice

export const VehicleStateClassification = { NONE: 0, SINGLE: 1, GLOBAL: 2 } as const;
export type VehicleStateClassification =
  (typeof VehicleStateClassification)[keyof typeof VehicleStateClassification];
const { NONE, SINGLE, GLOBAL } = VehicleStateClassification;

export interface VehicleStateItem {
  /** Of the state. */
  key: string;
  vehicleState: VehicleState;
  classification: VehicleStateClassification;
}
interface SelectVehicleStatesValues {
  vehicleStates?: VehicleState[];
  vehicleStateItemList?: VehicleStateItem[];
  vehicleStateSearch?: string;
}
type Items = DataModel<VehicleStateItem[] | undefined>;

/** What is chosen stands first. */
export const vehicleStateItems = (
  catalogue: States,
  globalStates: States,
  selected: States,
): VehicleStateItem[] =>
  (catalogue ?? [])
    .map((vehicleState) => ({
      key: vehicleState.key,
      vehicleState,
      classification: includes(globalStates, vehicleState)
        ? GLOBAL
        : includes(selected, vehicleState)
          ? SINGLE
          : NONE,
    }))
    .sort((one, other) => other.classification - one.classification);

export const vehicleStateItemText = ({ vehicleState }: VehicleStateItem): string =>
  `${vehicleState.displayCode} - ${vehicleState.name || vehicleState.key}`;

/** Going back without saving changes nothing. */
export function AdvancedReceiveSelectVehicleStatesDialog(
  values: DialogValues<SelectVehicleStatesValues>,
  { selectedVehicleStates }: { selectedVehicleStates: DataModel<VehicleState[] | undefined> },
): DialogView {
  const { vehicleStates, vehicleStateItemList: items, vehicleStateSearch } = values;
  values.vehicleStates = requestModel(MasterDataApi.getAllVehicleStates({}));
  observe(
    [vehicleStates, globalValues.globalReceivingVehicleStates, selectedVehicleStates],
    (...known) => setDialogValue(items, vehicleStateItems(...known)),
  );
  return dialogView({
    id: "advanced-receive-select-vehicle-states-dialog",
    reads: [whileMissing(vehicleStates)],
    header: {
      title: "zib.advanced-receive-select-vehicle-states-dialog.title",
      contextMenu: {
        title: "zib.advanced-receive-select-vehicle-states-dialog.title",
        actions: [
          {
            id: "clear-selected-vehicle-states",
            label:
              "zib.advanced-receive-select-vehicle-states-dialog.clear-selected-vehicle-states.button.label",
            action: classify(items, () => NONE),
          },
        ],
      },
    },
    content: [
      searchField({
        id: "vehicle-state-search-bar",
        data: vehicleStateSearch,
        placeholder:
          "zib.advanced-receive-select-vehicle-states-dialog.searchVehicleState.placeholder",
      }),
      tagBar({ id: "legend", tags: Object.values(signs) }),
      list<VehicleStateItem>({
        id: "vehicle-state-list",
        data: items,
        filter: bound(
          [vehicleStateSearch],
          (search) => (item: VehicleStateItem) => matchesSearch(search, vehicleStateItemText(item)),
        ),
        listItem: (item) => vehicleStateRow(item, items),
      }),
    ],
    footer: actionBar({
      id: "action-bar",
      actions: [
        {
          id: "confirm-vehicle-states-selection",
          label: "zib.advanced-receive-select-vehicle-states-dialog.confirm-selection.button.label",
          primary: true,
          // An empty list that only has not loaded would take away what is noted.
          isEnabled: vehicleStates,
          action: callbackAction(() => [
            setDialogValue(selectedVehicleStates, statesOf(items, GLOBAL, SINGLE)),
            setGlobalValues({ globalReceivingVehicleStates: statesOf(items, GLOBAL) }),
            closeDialog(),
          ]),
        },
      ],
    }),
  });
}

const statesOf = (items: Items, ...wanted: VehicleStateClassification[]) =>
  (items.value ?? [])
    .filter(({ classification }) => wanted.includes(classification))
    .map(({ vehicleState }) => vehicleState);

const classify = (items: Items, by: (item: VehicleStateItem) => VehicleStateClassification): Step =>
  does(() => {
    items.value = items.value?.map((item) => ({ ...item, classification: by(item) }));
  });

const signs = {
  single: { icon: "car", value: "zib.vehicle-states.this-vehicle" },
  forAll: { icon: "lane", value: "zib.vehicle-states.all-following" },
} as const;

/** The rows stay where they are, so that the next tap finds its own. */
function vehicleStateRow(item: VehicleStateItem, items: Items): Control {
  const { classification } = item;
  const toggle = (
    id: string,
    { icon: glyph, value: label }: (typeof signs)[keyof typeof signs],
    wanted: VehicleStateClassification,
  ): RowAction => ({
    id,
    label,
    icon: {
      id: `icon-${id}`,
      glyph,
      color: classification === wanted ? "dark-blue" : undefined,
    },
    action: classify(items, (one) => {
      if (one.key !== item.key) return one.classification;
      return one.classification === wanted ? NONE : wanted;
    }),
  });
  const [single, forAll] = [
    toggle("single-vehicle-state", signs.single, SINGLE),
    toggle("global-vehicle-state", signs.forAll, GLOBAL),
  ];
  const chosen = { [NONE]: undefined, [SINGLE]: single, [GLOBAL]: forAll }[classification];
  return actionListItem({
    id: "vehicle-state",
    title: vehicleStateItemText(item),
    tags: [chosen && { id: "meant-for", value: chosen.label, color: "dark-blue" }],
    actions: [single, forAll],
  });
}
