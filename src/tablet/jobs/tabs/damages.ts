import { displayNameOf } from "#library/formatters.ts";
import {
  bound,
  type DataModel,
  type DialogValues,
  hasAccessRight,
  type ListItemOptions,
  list,
  listItem,
  openDialog,
  requestModel,
  roleAccessItemsModel,
  type Step,
  type Tab,
} from "#platform";
import { JobApi } from "#services/jobs/job-api.ts";
import type { Job } from "#services/jobs/jobs.ts";
import type { Damage } from "#services/units/damages.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { DamageCaptureDialog } from "../../openers.ts";

export interface DamagesValues {
  damageListResponse?: { damages: Damage[] };
}

export function damagesTab(values: DialogValues<DamagesValues>, job: Job): Tab {
  const { damageListResponse } = values;
  const { key: jobKey, jobClassification, handlingUnit } = job;
  values.damageListResponse = requestModel(
    JobApi.getDamageListByJob({ jobKey, jobClassification }),
  );
  const damages = damageListResponse.member("damages");
  return {
    id: "damages",
    title: "zib.job-damages-fragment.segments.job-damages.title",
    count: bound([damageListResponse], (answer) => answer?.damages?.length ?? 0),
    content: list<Damage>({
      id: "damage-list",
      data: damages,
      noDataInfo: { title: "zib.noDamages" },
      listItem: (damage) => listItem(damageItemFields(damage, handlingUnit, damages)),
    }),
  };
}

/** Closed damages stay as they are. */
export const damageItemFields = (
  damage: Damage,
  vin: HandlingUnit | undefined,
  damages: DataModel<Damage[] | undefined>,
): ListItemOptions => ({
  id: "damage",
  identifier: displayNameOf(damage.cause?.type),
  title: displayNameOf(damage.type),
  subTitle: displayNameOf(damage.area),
  shortText: displayNameOf(damage.classification),
  longText: damage.remark,
  timeInfo: displayNameOf(damage.severity),
  highlighted: true,
  highlightColor: damage.released ? "green" : "dark-orange",
  contextMenu: bound(
    [roleAccessItemsModel()],
    (rights) =>
      !damage.released &&
      vin &&
      hasAccessRight(rights, "ZIB.YMT.JOBS.EDIT_DAMAGE") && {
        actions: [
          {
            id: `edit-damage-${damage.key}`,
            label: "zib.job-damages-fragment.segments.job-damages.damage-edit.label",
            action: editDamageAction(damage, vin, damages),
          },
        ],
      },
  ),
});

const editDamageAction = (
  damage: Damage,
  vin: HandlingUnit,
  damages: DataModel<Damage[] | undefined>,
): Step => openDialog({ dialog: DamageCaptureDialog, parameter: { vin, damage, damages } });
