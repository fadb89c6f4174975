/*
 * Lists jobs and takes them through their life: started, paused, finished or cancelled. The steps
 * write to the stored job, while jobRecord makes from it the record that the app gets. Status and
 * workers have to change together: starting adds a worker, and pausing, cancelling or completing
 * clears them. Who is at the desk decides in which list a job appears and whether it may be paused
 * or finished.
 */
import type { FinishJobRequest, JobApi } from "#services/jobs/job-api.ts";
import type { Job, JobLists } from "#services/jobs/jobs.ts";
import {
  type Desk,
  findByCode,
  findByKey,
  type Handlers,
  newKey,
  refuse,
  workedResource,
} from "../desk.ts";
import { job } from "../first/jobs.ts";
import { positionAt, resourceRecord, unitRecord } from "../records.ts";
import type { Terminal, YardJob } from "../terminal.ts";

/** Also one of the activities. */
export const findJob = ({ jobs }: Terminal, key: string): YardJob =>
  findByKey(
    jobs.flatMap((one) => [one, ...(one.activities ?? [])]),
    key,
    "Job",
  );

const isOver = ({ jobStatus }: YardJob) => jobStatus === "COMPLETED" || jobStatus === "CANCELLED";
/**
 * False when no resource is at the desk, so nobody is taken for a worker by accident.
 */
const worksOn = ({ workers }: YardJob, { resource }: Desk) =>
  !!resource && workers.includes(resource.resourceCode);

export function jobRecord(stored: YardJob, desk: Desk): Job {
  // These fields are taken out so that the spread below doesn't pass them on in their stored form.
  // Activities, option codes, parts and attachments have operations of their own.
  const {
    unit,
    position,
    plannedFor,
    workers,
    warning,
    activities,
    parts,
    checkLists,
    optionCodes,
    attachments,
    ...record
  } = stored;
  const { terminal } = desk;
  const place = positionAt(terminal, position);
  // What follows the spread wins over the stored fields. A stored canStart is kept, even if it is
  // false; without one, a job can start unless it is over or blocked.
  return {
    ...record,
    displayCode: record.displayCode ?? record.key,
    position: place,
    endPosition: place,
    handlingUnit: unitRecord(terminal, findByKey(terminal.units, unit, "Unit")),
    assignedToCurrentResource: worksOn(stored, desk),
    canStart: record.canStart ?? (!isOver(stored) && stored.jobStatus !== "BLOCKED"),
  };
}

const isMine = (one: YardJob, desk: Desk) =>
  !isOver(one) &&
  (worksOn(one, desk) || (!!desk.resource && one.plannedFor === desk.resource.resourceCode));
export const jobsOf = (desk: Desk) => desk.terminal.jobs.filter((one) => isMine(one, desk));

function listsOf(jobs: readonly YardJob[], desk: Desk): JobLists {
  // A paused job is free again for others, unless it was planned for somebody.
  const isFree = (one: YardJob) =>
    !isMine(one, desk) &&
    !one.plannedFor &&
    (one.jobStatus === "NEW" || one.jobStatus === "PAUSED");
  const records = (belongs: (one: YardJob) => boolean) =>
    jobs.filter(belongs).map((one) => jobRecord(one, desk));
  // Each job lands in exactly one list. A new job planned for somebody else goes to the others,
  // and so does a completed one.
  return {
    myJobs: records((one) => isMine(one, desk)),
    openJobs: records(isFree),
    otherJobs: records((one) => !isMine(one, desk) && !isFree(one)),
  };
}

function start(started: YardJob, desk: Desk) {
  const resource = workedResource(desk);
  const { key, jobStatus, canJoin } = started;
  // Both checks come before the first change, so a refused start leaves job and resource as they
  // were.
  if (isOver(started) || jobStatus === "BLOCKED") refuse(`${key} can't be started`);
  // Joining matters just while the job is running: a paused one can be taken up by another
  // resource without canJoin.
  if (jobStatus === "STARTED" && !worksOn(started, desk) && !canJoin)
    refuse(`Somebody else works on ${key}`);
  started.jobStatus = "STARTED";
  // The set keeps a resource that starts twice from being listed twice.
  started.workers = [...new Set([...started.workers, resource.resourceCode])];
  resource.lastHandlingUnitKey = started.unit;
}

export function cancelJob(cancelled: YardJob) {
  if (isOver(cancelled)) refuse(`${cancelled.key} is over already`);
  // Also used from outside this module, on a job that the caller has already found.
  cancelled.jobStatus = "CANCELLED";
  cancelled.workers = [];
}

/** What the technician has not confirmed, by the names that he sees. */
const unconfirmed = ({ parts = [], checkLists = [] }: YardJob) =>
  [
    ...parts.filter(({ status }) => status === "TO_CONFIRM").map((part) => part.displayCode),
    ...checkLists.filter((list) => list.checkListState === "OPEN").map(({ code }) => code),
  ].join(", ");

/** Whoever leaves lets others go on. What needs no start is done by whoever says so. */
function finish(
  finished: YardJob,
  { completeForCurrentResource, forceCompletion }: FinishJobRequest,
  desk: Desk,
) {
  const { resourceCode } = workedResource(desk);
  const isAtWork = worksOn(finished, desk);
  if (isOver(finished)) refuse(`${finished.key} is over already`);
  // A job with completeWithoutStart can be finished by a resource that never started it.
  if (!isAtWork && !finished.completeWithoutStart) refuse(`You don't work on ${finished.key}`);
  const open = unconfirmed(finished);
  // The job's own warning goes before the list of open things. With part P1 and check list C1 open
  // and no own warning, it reads "Not confirmed: P1, C1"; with nothing open it is empty and holds
  // nobody up.
  const warning = finished.warning ?? (open && `Not confirmed: ${open}`);
  // Returns before anything is changed, so the same request can be sent again with
  // forceCompletion.
  if (warning && !forceCompletion) return { responsetype: "WARNING", message: warning } as const;
  finished.workers = finished.workers.filter((one) => one !== resourceCode);
  // With R1 and R2 at work, R1 leaving for himself leaves R2 on a started job; when R2 leaves too,
  // the job is paused. If either finishes without completeForCurrentResource, it is completed for
  // both.
  const isLeft = completeForCurrentResource && isAtWork;
  if (!isLeft) {
    finished.jobStatus = "COMPLETED";
    finished.finishTime = desk.now;
    finished.workers = [];
  } else if (!finished.workers.length) finished.jobStatus = "PAUSED";
  return { responsetype: "SUCCESS" } as const;
}

export const jobs = {
  JobApi: {
    getJobs: (_, desk) => listsOf(desk.terminal.jobs, desk),
    getOpenJobs: ({ huKey }, desk) =>
      listsOf(
        desk.terminal.jobs.filter(({ unit }) => unit === huKey),
        desk,
      ),
    getJobsForUsecase: ({ huKeys }, desk) => ({
      jobs: desk.terminal.jobs
        .filter(({ unit }) => huKeys.includes(unit))
        .map((one) => jobRecord(one, desk)),
    }),
    getJob: ({ jobKey }, desk) => jobRecord(findJob(desk.terminal, jobKey), desk),
    getActivitiesByJob: ({ jobKey }, desk) => ({
      activities: (findJob(desk.terminal, jobKey).activities ?? []).map((one) =>
        jobRecord(one, desk),
      ),
    }),
    getOptionCodesForJob: ({ jobKey }, { terminal }) => ({
      optionCodes: findJob(terminal, jobKey).optionCodes ?? [],
    }),

    startJob: ({ jobKey }, desk) => start(findJob(desk.terminal, jobKey), desk),
    pauseJob({ jobKey }, desk) {
      const paused = findJob(desk.terminal, jobKey);
      if (!worksOn(paused, desk)) refuse(`You don't work on ${jobKey}`);
      paused.jobStatus = "PAUSED";
      paused.workers = [];
    },
    finishJob: ({ jobKey, request }, desk) => finish(findJob(desk.terminal, jobKey), request, desk),
    cancelJob({ jobKey }, { terminal, resource }) {
      cancelJob(findJob(terminal, jobKey));
      return { resourceInformation: resource && resourceRecord(terminal, resource) };
    },
    addCommentToJob({ jobKey, request: { comment } }, { terminal }) {
      const commented = findJob(terminal, jobKey);
      // The spread keeps the other details; a second comment replaces the first.
      commented.jobDetails = { ...commented.jobDetails, remark: comment };
    },

    getAdhocJobTypesForHandlingUnit: (_, { terminal }) => terminal.catalogues.jobTypes,
    createJob({ huKey, request: { jobTypeKey } }, { terminal }) {
      const jobType = findByCode(terminal.catalogues.jobTypes, jobTypeKey, "Job type");
      const unit = findByKey(terminal.units, huKey, "Unit").key;
      // The new job has no position, only the unit, and both type and unit are looked up before it
      // is made.
      terminal.jobs.push(job({ key: newKey(terminal), jobType, unit, position: undefined }));
    },
  } satisfies Handlers<typeof JobApi>,
};
