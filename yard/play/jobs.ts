import type { JobApi } from "#services/jobs/job-api.ts";
import { findByCode, findByKey, type Handlers, newKey } from "../desk.ts";

export const jobs = {
  JobApi: {
    getAdhocJobTypesForHandlingUnit: (_, { terminal }) => terminal.catalogues.jobTypes,
    createJob({ huKey, request: { jobTypeKey } }, { terminal }) {
      const type = findByCode(terminal.catalogues.jobTypes, jobTypeKey, "Job type").code;
      const unit = findByKey(terminal.units, huKey, "Unit").key;
      terminal.jobs.push({ key: newKey(terminal), type, unit });
    },
  } satisfies Handlers<typeof JobApi>,
};
