// What every list of a unit's damages shows and offers.

import type { AdditionalFields } from "#library/damages/damage-form.ts";
import { damageRow } from "#library/damages/damage-row.ts";
import { formatDisplayName, formatMakeAndModel } from "#library/formatters.ts";
import {
  type ButtonOptions,
  bound,
  type Control,
  type DialogValues,
  list,
  listItem,
  openDialog,
  roleAccessItemsModel,
  textLabel,
} from "#platform";
import type { UseCase } from "#services/basics.ts";
import type { Damage } from "#services/units/damages.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { AddDamageDialog } from "./add-damage-dialog.ts";
import { DamageDetailDialog } from "./damage-detail-dialog.ts";

export interface DamageListValues {
  damages?: Damage[];
  additionalFieldsResponse?: AdditionalFields;
}
/** Whose damages, and in which frame they are captured. */
export interface DamageListFrame {
  vin: HandlingUnit;
  useCase?: UseCase;
  orderKey?: string;
}

/** The unit and its damages; each leads to its detail. */
export const damageListContent = (
  unit: HandlingUnit,
  { damages }: Pick<DialogValues<DamageListValues>, "damages">,
): Control[] => [
  textLabel({ id: "vin-detail-label", text: "zib.vinDetail" }),
  listItem({
    id: "vin-detail",
    identifier: formatDisplayName(unit),
    title: bound([roleAccessItemsModel()], (rights) => formatMakeAndModel(unit, rights)),
    subTitle: unit.color,
  }),
  list({
    id: "damage-list",
    data: damages,
    noDataInfo: { title: "zib.noDamages" },
    groupBy: ({ released }) => !!released,
    groupTitle: (isReleased: boolean) => (isReleased ? "zib.released" : "zib.unreleased"),
    groupOrder: [false, true],
    listItem: (damage) =>
      damageRow(
        damage,
        openDialog({
          dialog: DamageDetailDialog,
          parameter: { vin: unit, damages, damageKey: damage.key },
        }),
      ),
  }),
];

export const addDamageEntry = (
  { damages, additionalFieldsResponse }: DialogValues<DamageListValues>,
  { vin, useCase, orderKey }: DamageListFrame,
): ButtonOptions => ({
  id: "add-damage",
  label: "zib.addDamage",
  action: openDialog({
    dialog: AddDamageDialog,
    transition: "forward",
    parameter: { vin, damages, useCase, orderKey, additionalFieldsResponse },
  }),
});
