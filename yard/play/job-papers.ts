/*
 * Reads and changes what hangs on a job: parts to be confirmed or dropped, attachments, and the
 * damages of its unit. The operations find the job through jobOf and change the stored object in
 * place, so a later read sees the result. A part is settled once, either as confirmed or as not
 * needed, and openPart guards both ways.
 */
import type { JobApi } from "#services/jobs/job-api.ts";
import { findByKey, type Handlers, newKey, refuse } from "../desk.ts";
import { unitRecord } from "../records.ts";
import type { Terminal } from "../terminal.ts";

/**
 * Looks among the jobs themselves, not among their activities.
 */
const jobOf = ({ jobs }: Terminal, key: string) => findByKey(jobs, key, "Job");

/**
 * Hands out the stored part, not a copy, so that the caller can settle it by writing to it.
 */
function openPart(terminal: Terminal, jobKey: string, partKey: string) {
  const part = findByKey(jobOf(terminal, jobKey).parts ?? [], partKey, "Part");
  if (part.status !== "TO_CONFIRM") refuse(`Part ${part.partNumber} is settled already`);
  return part;
}

/** What belongs to a job: its parts, documents and damages. */
export const jobPapers = {
  JobApi: {
    getPartsByJob: ({ jobKey }, { terminal }) => ({ parts: jobOf(terminal, jobKey).parts ?? [] }),
    confirmPart({ jobKey, request }, { terminal }) {
      const { partKey, quantity, serialNumbers = [] } = request;
      const part = openPart(terminal, jobKey, partKey);
      // The part's own quantity counts here, not the one in the request. A part that requires no
      // serial numbers needs 0, so sending some is refused.
      const needed = part.serialNumberRequired ? part.quantity : 0;
      // The set counts a repeated number once: for a quantity of 3, A, A and B make 2 and are
      // refused.
      if (new Set(serialNumbers).size !== needed)
        refuse(`${needed} serial numbers are needed, not ${serialNumbers.length}`);
      if (quantity <= 0) refuse("Nothing can't be confirmed");
      // Reached when both checks have passed, so a refused request leaves the part open. The
      // confirmed quantity replaces the planned one.
      Object.assign(part, { status: "CONFIRMED", quantity });
      if (needed) part.serialNumber = serialNumbers.join(", ");
      return {};
    },
    partNotNeeded({ jobKey, request: { partKey } }, { terminal }) {
      openPart(terminal, jobKey, partKey).status = "NOT_NEEDED";
    },

    getAttachmentsByJob: ({ jobKey }, { terminal }) => ({
      attachments: jobOf(terminal, jobKey).attachments ?? [],
    }),
    addJobAttachment({ jobKey, attachment }, { terminal }) {
      const job = jobOf(terminal, jobKey);
      const key = newKey(terminal);
      const { attachmentType: documentationType, attachmentData: content } = attachment;
      // A job may have no attachments yet, so the list is built anew instead of being pushed to.
      // The request's names for type and content are changed to those of the stored record.
      job.attachments = [...(job.attachments ?? []), { key, documentationType, content }];
      return { key };
    },
    deleteJobAttachment({ jobKey, attachmentId }, { terminal }) {
      const job = jobOf(terminal, jobKey);
      const deleted = findByKey(job.attachments ?? [], attachmentId, "Attachment");
      // Compares the object found above, so just that entry goes.
      job.attachments = job.attachments!.filter((one) => one !== deleted);
    },

    getDamageListByJob({ jobKey }, { terminal }) {
      // Damages are kept with the unit, so two jobs on the same unit show the same ones.
      const { unit } = jobOf(terminal, jobKey);
      return {
        damages: unitRecord(terminal, findByKey(terminal.units, unit, "Unit")).damages ?? [],
      };
    },
  } satisfies Handlers<typeof JobApi>,
};
