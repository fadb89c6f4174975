import { formatDateTimeOrDash, formatDisplayName, formatPosition } from "#library/formatters.ts";
import { getColor } from "#library/icons.ts";
import { type HoldsAnswer, holdsOf, openHolds } from "#library/yard/holds.ts";
import { followUnit } from "#library/yard/look-up-unit.ts";
import {
  badge,
  bound,
  type Control,
  card,
  type DialogValues,
  type DialogView,
  dialogView,
  heading,
  outputField,
  requestModel,
  row,
  text,
  textInput,
} from "#platform";
import { DamageApi } from "#services/units/damage-api.ts";
import type { Damage } from "#services/units/damages.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";

interface HandlingUnitInfoValues {
  unit: HandlingUnit;
  holdResponse?: HoldsAnswer;
  damages?: Damage[];
}

/** A look at the vehicle before somebody drives it. */
export function HandlingUnitInfoDialog(
  values: DialogValues<HandlingUnitInfoValues>,
  { handlingUnit }: { handlingUnit: HandlingUnit },
): DialogView {
  const { unit, holdResponse, damages } = values;
  const isVehicle = handlingUnit.type === "VEHICLE";
  values.unit = followUnit(handlingUnit);
  values.holdResponse = requestModel(holdsOf(handlingUnit));
  values.damages = requestModel(DamageApi.getDamagesForHandlingUnit({ key: handlingUnit.key }));
  return dialogView({
    id: "handling-unit-info-dialog",
    header: {
      title: isVehicle
        ? "zib.handling-unit-info-dialog.vehicle.title"
        : "zib.handling-unit-info-dialog.title",
    },
    markForGoBackAction: true,
    reads: [unit, holdResponse, damages],
    content: bound([unit], (now) =>
      isVehicle ? [...stateOf(now), ...troublesOf(values), ...wayOf(now)] : [],
    ),
  });
}

const stateOf = (unit: HandlingUnit): Control[] => [
  row({
    content: [
      textInput({
        id: "estimated-time-of-arrival",
        label: "zib.handling-unit-info-dialog.estimated-time-of-arrival.label",
        preset: formatDateTimeOrDash(unit.estimatedTimeOfArrival),
        readonly: true,
      }),
      textInput({
        id: "color",
        label: "zib.handling-unit-info-dialog.color.label",
        preset: unit.color,
        readonly: true,
      }),
    ],
  }),
  badge({
    id: "handling-unit-status",
    label: "zib.handling-unit-info-dialog.handling-unit-status.label",
    value: unit.handlingUnitStatus && `HandlingUnitStatus.${unit.handlingUnitStatus}`,
    color: getColor("HandlingUnitStatus", unit.handlingUnitStatus),
  }),
];

const troublesOf = ({ damages, holdResponse }: DialogValues<HandlingUnitInfoValues>): Control[] => {
  const count = (areReleased: boolean) =>
    bound(
      [damages],
      (all) => (all ?? []).filter(({ released }) => !!released === areReleased).length,
    );
  return [
    heading({
      id: "vehicle-details",
      text: "zib.handling-unit-info-dialog.processing-details.header",
      style: "form-header",
    }),
    card({
      id: "damages",
      title: "zib.handling-unit-info-dialog.damages.label",
      subTitle: text("zib.UnreleasedReleasedDamages", count(false), count(true)),
    }),
    card({
      id: "holds",
      title: "zib.handling-unit-info-dialog.holds.label",
      subTitle: text(
        "zib.holdUnreleasedCount",
        bound([holdResponse], (answer) => openHolds(answer?.holds).length),
      ),
    }),
  ];
};

const wayOf = (unit: HandlingUnit): Control[] => [
  heading({
    id: "destination-details",
    text: "zib.handling-unit-info-dialog.destination-details.header",
    style: "form-header",
  }),
  ...[
    ["current-position", formatPosition(unit)],
    ["next-destination", formatDisplayName(unit.nextDestination)],
    ["final-destination", formatDisplayName(unit.finalDestination)],
    ["dealer", formatDisplayName(unit.dealer)],
  ].map(([id, value]) =>
    outputField({ id, label: `zib.handling-unit-info-dialog.${id}.label`, value }),
  ),
];
