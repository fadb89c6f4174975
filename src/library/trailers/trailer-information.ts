// What is known of trailers: found by a scan or by what they have in common, and put right.
import {
  actionBar,
  badge,
  bound,
  type Control,
  callbackAction,
  closeDialog,
  conditionalAction,
  type Dialog,
  type DialogValues,
  type DialogView,
  dialogView,
  hasAccessRight,
  list,
  listItem,
  openDialog,
  outputField,
  requestModel,
  roleAccessItemsModel,
  runRequest,
  type Step,
  scanInput,
  select,
  showToast,
  textInput,
  textLabel,
  whileMissing,
} from "#platform";
import type { SelectOptions } from "#platform/views/choices.ts";
import type { CodeAndName } from "#services/basics.ts";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { Position } from "#services/master-data/positions.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import {
  type HandlingUnit,
  type HandlingUnitSearchResult,
  TrailerStatus,
} from "#services/units/handling-units.ts";
import { tellOutcome } from "../commands.ts";
import { displayNameOf } from "../formatters.ts";
import { compareStrings } from "../search.ts";
import { catalogueSelect, positionSelect } from "../selects.ts";
import { matchesTrailerFilter, trailerStatusColor, trailerStatusText } from "./trailer-list.ts";
import type { TrailerMoveDialog } from "./trailer-orders.ts";

const statusSelect = (options: Omit<SelectOptions<TrailerStatus>, "items" | "title">): Control =>
  select<TrailerStatus>({
    ...options,
    items: Object.values(TrailerStatus),
    title: trailerStatusText,
  });

// ---- Search

interface TrailerSearchValues {
  trailerSearchScan?: string | null;
  positions?: Position[];
  trailerTypes?: CodeAndName[];
  selectedPosition?: Position | null;
  selectedTrailerStatus?: TrailerStatus | null;
  selectedTrailerType?: CodeAndName | null;
}

export const trailerSearchDialog =
  (moveDialog: TrailerMoveDialog): Dialog<object> =>
  (values: DialogValues<TrailerSearchValues>) => {
    const detailDialog = trailerDetailDialog(moveDialog);
    const { selectedPosition, selectedTrailerStatus, selectedTrailerType } = values;
    values.positions = requestModel(MasterDataApi.getTrailerPositions({}));
    values.trailerTypes = requestModel(MasterDataApi.getTrailerTypes({}));
    return dialogView({
      id: "trailersearch-dialog",
      header: { title: "zib.trailersearch.dialog.title" },
      reads: [whileMissing(values.positions), whileMissing(values.trailerTypes)],
      content: [
        textLabel({
          id: "trailersearch-single-header",
          text: "zib.trailersearch.dialog.singlescan.header",
        }),
        scanInput({
          id: "trailersearch-single-scan",
          label: "zib.trailersearch.dialog.singlescan.label",
          instruction: "bxl.contentScan.defaultDescription",
          data: values.trailerSearchScan,
          keepFocus: true,
          action: callbackAction(() =>
            openTrailerDetail(values.trailerSearchScan.value ?? "", detailDialog),
          ),
        }),
        textLabel({
          id: "trailersearch-multi-header",
          text: "zib.trailersearch.dialog.multisearch.header",
        }),
        positionSelect({
          id: "select-position",
          label: "zib.trailersearch.dialog.select-position.label",
          items: values.positions,
          data: selectedPosition,
        }),
        statusSelect({
          id: "select-trailerstatus",
          label: "zib.trailersearch.dialog.select-trailerstatus.label",
          data: selectedTrailerStatus,
        }),
        catalogueSelect<CodeAndName>({
          id: "select-trailertype",
          label: "zib.trailersearch.dialog.select-trailertype.label",
          items: values.trailerTypes,
          data: selectedTrailerType,
        }),
      ],
      footer: actionBar({
        id: "trailersearch-actions",
        actions: [
          {
            id: "start-trailersearch",
            label: "zib.trailersearch.dialog.button-search.label",
            primary: true,
            action: callbackAction(() =>
              openDialog({
                dialog: trailerListDialog(detailDialog),
                transition: "forward",
                parameter: {
                  position: selectedPosition.value?.code ?? "",
                  trailerStatus: selectedTrailerStatus.value ?? undefined,
                  trailerType: selectedTrailerType.value?.code ?? "",
                },
              }),
            ),
          },
        ],
      }),
    });
  };

const openTrailerDetail = (trailerCode: string, dialog: TrailerDetailDialog): Step =>
  conditionalAction([HandlingUnitApi.getHandlingUnit({ key: trailerCode })], (trailer) =>
    trailer?.key
      ? openDialog({ dialog, transition: "forward", parameter: { trailerCode } })
      : showToast({ message: "zib.trailersearch.toast.notfound", type: "ERROR" }),
  );

// ---- What was found

interface TrailerFilter {
  position: string;
  trailerStatus?: TrailerStatus;
  trailerType: string;
}
interface TrailersFoundValues {
  search?: string | null;
  trailerSearchResponse?: HandlingUnitSearchResult;
}
const trailerListDialog =
  (detailDialog: TrailerDetailDialog): Dialog<TrailerFilter> =>
  (values: DialogValues<TrailersFoundValues>, { position, trailerStatus, trailerType }) => {
    const { search, trailerSearchResponse } = values;
    values.trailerSearchResponse = requestModel(
      HandlingUnitApi.searchHandlingUnits({
        handlingUnitType: "TRAILER",
        position: position || undefined,
        trailerStatus,
        trailerType: trailerType || undefined,
      }),
    );
    return dialogView({
      id: "trailerlist-dialog",
      header: { title: "zib.trailerlist.dialog.title" },
      reads: [trailerSearchResponse],
      content: [
        textInput({ id: "search", type: "search", data: search }),
        list<HandlingUnit>({
          id: "trailers",
          data: bound([trailerSearchResponse], (answer) => answer && (answer.handlingUnits ?? [])),
          filter: bound(
            [search],
            (text) => (trailer: HandlingUnit) => matchesTrailerFilter(trailer, text),
          ),
          sort: (one, other) => compareStrings(one.key, other.key),
          listItem: ({ key, position: place, trailerStatus: status }) =>
            listItem({
              id: "trailer",
              identifier: place?.code,
              title: key,
              tags: [
                {
                  id: `badge-${key}`,
                  value: trailerStatusText(status),
                  color: trailerStatusColor(status),
                },
              ],
              action: openDialog({
                dialog: detailDialog,
                transition: "forward",
                parameter: { trailerCode: key },
              }),
            }),
        }),
      ],
    });
  };

// ---- One trailer

type TrailerDetailDialog = Dialog<{ trailerCode: string }>;
interface TrailerDetailValues {
  handlingUnit?: HandlingUnit | null;
  trailerTypes?: CodeAndName[];
}
const trailerDetailDialog =
  (moveDialog: TrailerMoveDialog): TrailerDetailDialog =>
  (values: DialogValues<TrailerDetailValues>, { trailerCode }) => {
    const { handlingUnit, trailerTypes } = values;
    values.handlingUnit = requestModel(HandlingUnitApi.getHandlingUnit({ key: trailerCode }));
    values.trailerTypes = requestModel(MasterDataApi.getTrailerTypes({}));
    return dialogView({
      id: "trailerdetail-dialog",
      header: {
        title: "zib.trailerdetail.dialog.title",
        ribbon: bound([handlingUnit], (trailer) => ({
          title: trailerCode,
          description: displayNameOf(trailer?.position),
          color: trailerStatusColor(trailer?.trailerStatus),
        })),
        contextMenu: {
          title: trailerCode,
          actions: [
            {
              id: "update-trailer",
              label: "zib.trailerdetail.dialog.updateTrailer.label",
              primary: true,
              action: conditionalAction(
                [handlingUnit],
                (trailer) =>
                  trailer &&
                  openDialog({
                    dialog: TrailerUpdateDialog,
                    transition: "forward",
                    parameter: { handlingUnit: trailer },
                  }),
              ),
            },
          ],
        },
      },
      reads: [handlingUnit, whileMissing(trailerTypes)],
      content: bound([handlingUnit, trailerTypes], (trailer, types) => [
        badge({
          id: "trailer-status",
          label: "zib.trailerdetail.dialog.trailerstatus.label",
          value: trailerStatusText(trailer?.trailerStatus),
          color: trailerStatusColor(trailer?.trailerStatus),
        }),
        outputField({
          id: "trailer-type",
          label: "zib.trailerdetail.dialog.trailertype.label",
          value:
            types?.find(({ code }) => code === trailer?.trailerType)?.name ?? trailer?.trailerType,
        }),
        textLabel({
          id: "content-header",
          text: "zib.trailerdetail.dialog.contentheader.label",
          count: trailer?.linkedHandlingUnits?.length ?? 0,
        }),
      ]),
      footer: actionBar({
        id: "trailerdetail-actions",
        actions: [
          {
            id: "create-order",
            label: "zib.trailerdetail.dialog.button-create-order.label",
            primary: true,
            hidden: bound([roleAccessItemsModel()], (rights) =>
              hasAccessRight(rights, "ZIB.TRAILER.INFORMATION_HIDE_CREATE_MOVE"),
            ),
            action: conditionalAction(
              [handlingUnit],
              (trailer) =>
                trailer &&
                openDialog({
                  dialog: moveDialog,
                  transition: "forward",
                  parameter: { trailer },
                }),
            ),
          },
        ],
      }),
    });
  };

interface TrailerUpdateValues {
  positions?: Position[];
  selectedTrailerStatus?: TrailerStatus | null;
  selectedPosition?: Position | null;
}
function TrailerUpdateDialog(
  values: DialogValues<TrailerUpdateValues>,
  { handlingUnit: { key, trailerStatus, position } }: { handlingUnit: HandlingUnit },
): DialogView {
  const { selectedTrailerStatus, selectedPosition } = values;
  values.positions = requestModel(MasterDataApi.getTrailerPositions({}));
  selectedTrailerStatus.value = trailerStatus;
  selectedPosition.value = position;
  return dialogView({
    id: "trailer-update-dialog",
    header: { title: "zib.trailerupdate.dialog.title", subTitle: key },
    reads: [whileMissing(values.positions)],
    content: [
      statusSelect({
        id: "select-trailerstatus",
        label: "zib.trailerupdate.dialog.select-trailerstatus.label",
        data: selectedTrailerStatus,
        required: true,
      }),
      positionSelect({
        id: "select-position",
        label: "zib.trailerupdate.dialog.select-position.label",
        items: values.positions,
        data: selectedPosition,
        required: true,
      }),
    ],
    footer: actionBar({
      id: "trailer-update-actions",
      actions: [
        {
          id: "button-update",
          label: "zib.trailerupdate.dialog.button-update.label",
          primary: true,
          useDialogValidation: true,
          action: callbackAction(() =>
            runRequest({
              request: HandlingUnitApi.updateHandlingUnit({
                key,
                request: {
                  handlingUnit: {
                    trailerStatus: selectedTrailerStatus.value ?? undefined,
                    position: selectedPosition.value ?? undefined,
                  },
                },
              }),
              onSuccess: (answer) => [
                tellOutcome(answer, "zib.trailerupdate.dialog.message.trailerupdate.success"),
                closeDialog(),
              ],
            }),
          ),
        },
      ],
    }),
  });
}
