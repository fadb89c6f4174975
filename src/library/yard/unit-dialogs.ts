// Finding a unit of any kind, what is known of it, and moving it. The builds differ in rows and sections.
import {
  type Action,
  actionBar,
  bound,
  type Control,
  closeDialog,
  column,
  conditionalAction,
  type DataModel,
  type Dialog,
  type DialogValues,
  dialogView,
  type IconSource,
  type ListOptions,
  list,
  modelOf,
  openDialog,
  outputField,
  scanInput,
  showToast,
  splitLayout,
  type TextSource,
  tagBar,
  textLabel,
  whileMissing,
} from "#platform";
import type { Position } from "#services/master-data/positions.ts";
import type { Order } from "#services/orders/orders.ts";
import type { HandlingUnit, HandlingUnitType } from "#services/units/handling-units.ts";
import { creatingButton } from "../creating-button.ts";
import { formatContainerCode, formatRailcarCode } from "../formatters.ts";
import { remarkField, transportTypeField } from "../orders/create/fields.ts";
import {
  canSelfAssign,
  createOrder,
  isMove,
  type NewOrder,
  prepareTransportTypes,
} from "../orders/create/new-order.ts";
import { compareStrings } from "../search.ts";
import { allPositions, positionSelect } from "../selects.ts";
import {
  initUnitInformation,
  initUpdatePosition,
  openOrdersOf,
  ordersOfUnit,
  type UnitInformationValues,
  type UpdatePositionParameters,
  type UpdatePositionValues,
  unitInformationContent,
  updatePositionAction,
} from "./unit-information.ts";
import { searchUnitsAction, type UnitSearchValues, unitSearchFilters } from "./unit-search.ts";

/** What a build says of its own. */
export interface UnitPages {
  section: (options: { id?: string; title?: TextSource; content: Control[] }) => Control[];
  unitRow: (unit: { name: string; customer?: string; icon?: IconSource; open: Action }) => Control;
  orderList: (orders: ListOptions<Order>["data"]) => Control;
}
interface UnitParameter {
  handlingUnit: HandlingUnit;
}

// ---- Search

export const huInformationSearchDialog =
  (pages: UnitPages): Dialog<object> =>
  (values: DialogValues<UnitSearchValues>) => {
    values.selectedType.value = "";
    values.positions = allPositions();
    const search = (byCode = false) =>
      searchUnitsAction(values, {
        byCode,
        onOne: (handlingUnit) =>
          openDialog({
            dialog: huInformationDialog(pages, handlingUnit.type),
            transition: "forward",
            parameter: { handlingUnit },
          }),
        onSeveral: (handlingUnit, selectedFilters) =>
          openDialog({
            dialog: huInformationResultDialog(pages),
            transition: "forward",
            parameter: { handlingUnit, selectedFilters },
          }),
      });
    return dialogView({
      id: "hu-information-search-dialog",
      header: { title: "zib.hu-information-search.dialog.title" },
      reads: [whileMissing(values.positions)],
      content: [
        ...pages.section({
          content: [
            scanInput({
              id: "hu-information-search-single-scan",
              label: "zib.hu-information-search.dialog.hu-information-search.singlescan.label",
              instruction:
                "zib.hu-information-search.dialog.hu-information-search.singlescan.instruction",
              data: values.scannedCode,
              scanInputType: values.scanInputType,
              keepFocus: true,
              action: search(true),
            }),
          ],
        }),
        ...pages.section({ content: unitSearchFilters(values) }),
      ],
      footer: actionBar({
        id: "hu-information-search-dialog-actionbar",
        actions: [
          {
            id: "hu-information-search-button",
            label: "zib.hu-information-search.dialog.hu-information-search.label",
            primary: true,
            useDialogValidation: true,
            action: search(),
          },
        ],
      }),
    });
  };

/** What a search has found, below what was searched for. `name` stands in ids and texts. */
export const foundUnitsView = (
  pages: UnitPages,
  {
    name,
    listId,
    units,
    filters,
    icon,
    open,
  }: {
    name: string;
    listId: string;
    units: readonly HandlingUnit[];
    filters: readonly string[];
    icon?: (unit: HandlingUnit) => IconSource;
    open: (unit: HandlingUnit) => Action;
  },
) =>
  dialogView({
    id: `${name}-dialog`,
    header: { title: `zib.${name}.dialog.title` },
    content: splitLayout({
      fixedContentTop: column({
        content: [
          ...pages.section({
            id: `${name}-filters-header`,
            title: `zib.${name}.filters.header`,
            content: [
              tagBar({
                tags: filters.map((value) => ({
                  id: `filter${value}`,
                  value,
                  color: "light-blue",
                })),
              }),
            ],
          }),
          textLabel({
            id: `${name}-results-header`,
            text: `zib.${name}.results.header`,
            count: units.length,
          }),
        ],
      }),
      content: list<HandlingUnit>({
        id: listId,
        data: units,
        sort: (one, other) => compareStrings(one.key, other.key),
        listItem: (unit) =>
          pages.unitRow({
            name: unit.key,
            customer: unit.customer?.name,
            icon: icon?.(unit),
            open: open(unit),
          }),
      }),
    }),
  });

interface ResultParameters {
  handlingUnit: readonly HandlingUnit[];
  selectedFilters: readonly string[];
}
const huInformationResultDialog =
  (pages: UnitPages): Dialog<ResultParameters> =>
  (_values, { handlingUnit: units, selectedFilters: filters }) =>
    foundUnitsView(pages, {
      name: "hu-information-result",
      listId: "search-result-containers",
      units,
      filters,
      open: (handlingUnit) =>
        openDialog({
          dialog: huInformationDialog(pages),
          transition: "forward",
          parameter: { handlingUnit },
        }),
    });

// ---- Information

interface Kind {
  id: string;
  title: string;
  /** In the names of what can be done from here. */
  name: "container" | "railcar";
  formatKey: (key: string | undefined) => string;
}
const general: Kind = {
  id: "hu-information-dialog",
  title: "zib.hu-information.dialog.title",
  name: "container",
  formatKey: formatContainerCode,
};
const kinds: Partial<Record<HandlingUnitType, Kind>> = {
  CONTAINER: {
    ...general,
    id: "hu-Container-information-dialog",
    title: "zib.hu-information-container.title",
  },
  RAILCAR: {
    id: "hu-railcar-information-dialog",
    title: "zib.hu-information-railcar.title",
    name: "railcar",
    formatKey: formatRailcarCode,
  },
};

const huInformationDialog =
  (pages: UnitPages, type?: HandlingUnitType): Dialog<UnitParameter> =>
  (values: DialogValues<UnitInformationValues>, parameters) => {
    const { id, title, name, formatKey } = (type && kinds[type]) ?? general;
    initUnitInformation(values, parameters);
    const { handlingUnit, positions } = values;
    const key = formatKey(parameters.handlingUnit.key);
    return dialogView({
      id,
      header: {
        title,
        ribbon: bound([handlingUnit], (unit) => ({
          title: key,
          description: unit?.customer?.name,
          color: "dark-turquoise" as const,
        })),
        contextMenu: {
          title: key,
          description: `zib.hu-information-${name}.dialog.title`,
          actions: [
            {
              id: `update-position-${name}`,
              label: `zib.hu-information.update-position-${name}.label`,
              primary: true,
              action: openDialog({
                dialog: huInformationUpdatePositionDialog(pages),
                parameter: { positions, handlingUnit },
              }),
            },
            {
              id: `create-move-${name}`,
              label: `zib.hu-information.create-move-${name}.label`,
              primary: true,
              action: conditionalAction(
                [handlingUnit],
                (unit) =>
                  unit &&
                  openDialog({
                    dialog: HuInformationCreateMoveDialog,
                    parameter: { handlingUnit: unit, positions },
                  }),
              ),
            },
          ],
        },
      },
      reads: [handlingUnit, values.orders, values.additionalDataResponse, whileMissing(positions)],
      content: unitInformationContent(values, openOrderDialog(pages)),
    });
  };

const openOrderDialog =
  (pages: UnitPages): Dialog<UnitParameter> =>
  (values: DialogValues<{ orders?: Order[] }>, { handlingUnit }) => {
    values.orders = ordersOfUnit(handlingUnit);
    return dialogView({
      id: "open-order-dialog",
      header: { title: "zib.open-order.dialog.title" },
      reads: [values.orders],
      content: pages.orderList(bound([values.orders], (orders) => orders && openOrdersOf(orders))),
    });
  };

// ---- Moving it

export const huInformationUpdatePositionDialog =
  ({ section }: Pick<UnitPages, "section">): Dialog<UpdatePositionParameters> =>
  (values: DialogValues<UpdatePositionValues>, parameters) => {
    initUpdatePosition(values, parameters);
    return dialogView({
      id: "hu-information-update-position-dialog",
      header: { title: "zib.hu-information-update-position.dialog.title" },
      reads: [modelOf(parameters.handlingUnit), whileMissing(values.positions)],
      content: section({
        id: "infos",
        content: [
          outputField({
            id: "current-position",
            label: "zib.current-position.label",
            value: bound([modelOf(parameters.handlingUnit)], (unit) => unit?.position?.code),
          }),
          positionSelect({
            id: "actual-position",
            label: "zib.actual-position.label",
            items: values.positions,
            data: values.selectedPosition,
            required: true,
          }),
        ],
      }),
      footer: actionBar({
        id: "update-postion",
        actions: [updatePositionAction(values, parameters)],
      }),
    });
  };

/** The order begins where the unit stands. */
function HuInformationCreateMoveDialog(
  values: NewOrder,
  {
    handlingUnit: unit,
    positions,
  }: UnitParameter & { positions: DataModel<Position[] | undefined> },
) {
  prepareTransportTypes(values, isMove);
  values.vin.value = unit.key;
  values.selectedStart.value = unit.position;
  const createMove = (selfAssign: boolean) =>
    conditionalAction([values.selectedEnd], (end) =>
      end
        ? createOrder(values, {
            selfAssign,
            leave: () => closeDialog(),
            created: selfAssign ? "zib.orderCreatedAndAssignedToMe" : "zib.orderCreated",
          })
        : showToast({ message: "zib.selectPosition", type: "WARNING" }),
    );
  return dialogView({
    id: "hu-information-create-move-dialog",
    header: { title: "zib.hu-information-create-move.dialog.title" },
    reads: [whileMissing(positions), whileMissing(values.transportTypes)],
    readonly: values.unanswered,
    content: [
      outputField({ id: "handling-unit", label: "zib.handling-unit.label", value: unit.key }),
      transportTypeField(values, "zib.hu-information.create-move.order-type.label", isMove),
      positionSelect({
        id: "startposition",
        label: "zib.start-position.label",
        items: positions,
        data: values.selectedStart,
      }),
      positionSelect({
        id: "targetposition",
        label: "zib.target-position.label",
        items: positions,
        data: values.selectedEnd,
      }),
      remarkField(values),
    ],
    footer: actionBar({
      id: "create-move-order-button",
      actions: bound([canSelfAssign()], (canTakeIt) => [
        canTakeIt &&
          creatingButton(values, {
            id: "create-and-self-assign",
            label: "zib.create-and-selfAssign.label",
            primary: true,
            useDialogValidation: true,
            create: createMove(true),
          }),
        creatingButton(values, {
          id: "create-move",
          label: "zib.create-move.label",
          primary: true,
          useDialogValidation: true,
          create: createMove(false),
        }),
      ]),
    }),
  });
}
