import type { AdditionalDataValue } from "#services/basics.ts";
import type { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { findByKey, type Handlers, refuse } from "../desk.ts";
import type { Terminal, Unit } from "../terminal.ts";

function completed({ units }: Terminal, key: string): Unit {
  const unit = findByKey(units, key, "Unit");
  if (unit.loadingCompleted) refuse(`The load of ${key} is complete already`);
  unit.loadingCompleted = true;
  return unit;
}
function keep(unit: Unit, values: readonly AdditionalDataValue[]) {
  const others = (unit.additionalData ?? []).filter(
    ({ key }) => !values.some((one) => one.key === key),
  );
  unit.additionalData = [...others, ...values];
}

export const cargo = {
  HandlingUnitApi: {
    completeLoading({ key }, { terminal }) {
      completed(terminal, key);
    },
    completeLoadingWithSeals({ key, request: { seals, additionaData } }, { terminal }) {
      const unit = completed(terminal, key);
      unit.seals = seals;
      keep(unit, additionaData);
    },
    updateTrailer({ key, request: { additionalData } }, { terminal }) {
      keep(findByKey(terminal.units, key, "Trailer"), additionalData);
    },
  } satisfies Handlers<typeof HandlingUnitApi>,
};
