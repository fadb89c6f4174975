import type { ResourceApi } from "#services/resources/resource-api.ts";
import { findByCode, type Handlers, refuse, workedResource } from "../desk.ts";
import { ordersOf, resourceRecord } from "../records.ts";

export const breaks = {
  ResourceApi: {
    getBreakReasons: (_, { terminal }) => terminal.breakReasons,
    getCurrentBreakReason(_, { terminal, resource }) {
      if (!resource?.break) return null;
      const { reason, ...running } = resource.break;
      const { code, name, duration } = findByCode(terminal.breakReasons, reason, "Break reason");
      return { code, name, duration, ...running };
    },
    startBreak({ startBreakRequest: { breakReason, duration, remark } }, desk) {
      const { terminal, now } = desk;
      const resource = workedResource(desk);
      const answer = (startBreakResult: string) => ({
        startBreakResult,
        resourceInformation: resourceRecord(terminal, resource),
      });
      if (resource.break) {
        if (breakReason) return answer("running");
        resource.break.remark = remark;
        return answer("now");
      }
      if (!terminal.breakReasons.some(({ code }) => code === breakReason)) return answer("unknown");
      const asked = { reason: breakReason!, remark, ...(duration ? { duration } : {}) };
      if (ordersOf(terminal, resource).length) {
        resource.nextBreak = asked;
        return answer("later");
      }
      resource.break = { ...asked, started: now };
      return answer("now");
    },
    endBreakAtPosition({ endBreakRequest: { position } }, desk) {
      const resource = workedResource(desk);
      if (!resource.break) refuse("There is no break to end");
      if (position)
        resource.position = findByCode(desk.terminal.positions, position, "Position").code;
      resource.break = undefined;
    },

    getWaitingReasons: (_, { terminal }) => terminal.waitingReasons,
    getCurrentWaitingReason: (_, { terminal, resource }) =>
      terminal.waitingReasons.find(({ code }) => code === resource?.wait?.reason) ?? null,
    startWaiting({ startWaitingRequest }, desk) {
      const { waitingReason, position, remark, currentWorkOrder } = startWaitingRequest;
      const { terminal, now } = desk;
      const resource = workedResource(desk);
      resource.position = findByCode(terminal.positions, position, "Position").code;
      resource.wait = {
        reason: findByCode(terminal.waitingReasons, waitingReason, "Waiting reason").code,
        position,
        remark,
        order: currentWorkOrder,
        started: now,
      };
    },
    endWaiting({ endWaitingRequest: { position } }, desk) {
      const { terminal } = desk;
      const resource = workedResource(desk);
      const reason = terminal.waitingReasons.find(({ code }) => code === resource.wait?.reason);
      if (!reason) refuse("There is no wait to end");
      if (!reason.allowEnding) refuse("The office ends this wait");
      resource.position = findByCode(terminal.positions, position, "Position").code;
      resource.wait = undefined;
    },
  } satisfies Handlers<typeof ResourceApi>,
};
