import type { BarcodesValues } from "#library/jobs/barcodes.ts";
import type { Job, OptionCode } from "#services/jobs/jobs.ts";
import type { ResourceInformation } from "#services/resources/resources.ts";
import type { AttachmentsValues } from "./tabs/attachments.ts";
import type { ChecklistsValues } from "./tabs/checklists.ts";
import type { DamagesValues } from "./tabs/damages.ts";
import type { PartsValues } from "./tabs/parts.ts";

/** Of the dialog itself, and what its tabs put there. */
export interface JobDetailValues
  extends AttachmentsValues,
    BarcodesValues,
    ChecklistsValues,
    DamagesValues,
    PartsValues {
  job?: Job;
  resourceInformation?: ResourceInformation | null;
  selectedTab?: string;
  getActivitiesResponse?: { activities: Job[] };
  optionCodesResponse?: { optionCodes: OptionCode[] };
}
