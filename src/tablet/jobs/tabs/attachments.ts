import type { DialogValues, Nothing, Tab } from "#platform";

import type { Attachment, Job } from "#services/jobs/jobs.ts";
import type { JobDetailValues } from "../job-detail-values.ts";

export interface AttachmentsValues {
  getAttachmentsResponse?: { attachments: Attachment[] };
}

/** Made again whenever the job has changed. */
export const attachmentsTab = (_values: DialogValues<JobDetailValues>, _job: Job): Tab | Nothing =>
  false;
