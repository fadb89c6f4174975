import { additionalDataOutputControls } from "#library/additional-data.ts";
import { formatDateTimeOrDash, formatDisplayName, formatPosition } from "#library/formatters.ts";
import {
  bound,
  column,
  type DialogValues,
  type DialogView,
  dialogView,
  outputField,
  requestModel,
  row,
  tagBar,
} from "#platform";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type { AdditionalDataAnswer } from "#services/units/unit-requests.ts";

const labelOf = (name: string) => `zib.vin-details-dialog.${name}.label`;

/** What a loader wants to know of the vehicle that he has just scanned. */
export function RailLoadingVinDetailsDialog(
  values: DialogValues<{ additionalData?: AdditionalDataAnswer }>,
  { handlingUnit: unit }: { handlingUnit: HandlingUnit },
): DialogView {
  const { key, makeData, modelData } = unit;
  values.additionalData = requestModel(
    HandlingUnitApi.getAdditionalData({ key, useCase: "LOADCARGO" }),
  );
  const field = (id: string, name: string, value: string | undefined) =>
    outputField({ id: `handling-unit-${id}`, label: labelOf(name), value });
  const status = unit.handlingUnitStatus;
  return dialogView({
    id: "vin-details",
    reads: [values.additionalData],
    header: {
      title: "zib.vin-details-dialog.title",
      ribbon: {
        title: key,
        description: [makeData?.name, modelData?.name].filter(Boolean).join(" "),
        color: "dark-blue",
        monospaced: { title: true, description: true },
      },
    },
    content: [
      tagBar({
        tags: [
          status && {
            id: "subordertag",
            value: `HandlingUnitStatus.${status}`,
            color: "light-blue",
          },
          unit.rfp && { id: "rfp", value: "RFP", color: "light-blue" },
          unit.rft && { id: "rft", value: "RFT", color: "light-blue" },
        ],
      }),
      row({
        content: [
          field("color", "color", unit.color),
          field("model-key", "model-key", modelData?.key),
        ],
      }),
      field("eta", "eta", formatDateTimeOrDash(unit.estimatedTimeOfArrival)),
      row({
        content: [
          field("current-position", "current-position", formatPosition(unit)),
          field("next-location", "next-location", formatDisplayName(unit.nextDestination)),
        ],
      }),
      column({
        content: bound([values.additionalData], (answer) =>
          additionalDataOutputControls(answer?.additionalData),
        ),
      }),
    ],
  });
}
