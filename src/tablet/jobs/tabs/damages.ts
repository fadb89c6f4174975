import type { DialogValues, Nothing, Tab } from "#platform";
import type { Job } from "#services/jobs/jobs.ts";
import type { Damage } from "#services/units/damages.ts";
import type { JobDetailValues } from "../job-detail-values.ts";

export interface DamagesValues {
  damageListResponse?: { damages: Damage[] };
}

/** Made again whenever the job has changed. */
export const damagesTab = (_values: DialogValues<JobDetailValues>, _job: Job): Tab | Nothing =>
  false;
