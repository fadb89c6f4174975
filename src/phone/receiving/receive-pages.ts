import type { ReceiveBarPages } from "#library/receiving/receive-vehicle.ts";
import { AddDamageDialog } from "../damages/add-damage-dialog.ts";
import { DamageDetailDialog } from "../damages/damage-detail-dialog.ts";
import { DamageListDialog } from "../damages/damage-list-dialog.ts";
import { AdvancedReceiveFurtherDataDialog } from "./advanced-receive-further-data-dialog.ts";

/** Where the form to receive a vehicle leads to. */
export const receivePages: ReceiveBarPages = {
  addDamage: AddDamageDialog,
  damageDetail: DamageDetailDialog,
  damageList: DamageListDialog,
  furtherData: AdvancedReceiveFurtherDataDialog,
};
