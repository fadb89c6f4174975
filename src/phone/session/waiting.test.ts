import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { yard } from "#yard";
import { EndWaitDialog, StartWaitingDialog } from "../openers.ts";

function driver(reason?: string) {
  const backend = yard({ resource: "TRK-2" });
  if (reason) wait(backend, reason);
  const app = drive({ send: backend.send, rights: ["ZIB.SEND_MESSAGE"] });
  backend.onUpdate((entity, id) => void app.push(entity, id));
  return { backend, app };
}
function wait(backend: ReturnType<typeof yard>, reason: string) {
  backend.resource!.wait = {
    reason,
    position: "B1",
    remark: "",
    started: "2027-01-01T07:58:00Z",
  };
}

test("a resource waits for a reason, at its position, with a remark", async () => {
  const { backend, app } = driver();
  await app.open(StartWaitingDialog, { currentWorkOrder: "1001" });
  await app.choose("waiting-reason", "Gate is closed");
  expect(app.control("waiting-position").shownText).toBe("Lane B1"); // where it stands
  expect(app.control("start-wait-action").isEnabled).toBe(false);
  await app.type("waiting-remark", "Barrier is stuck");
  await app.tap("start-wait-action");

  expect(backend.sent(ResourceApi.startWaiting)).toEqual([
    {
      startWaitingRequest: {
        waitingReason: "GATE",
        position: "B1",
        currentWorkOrder: "1001",
        remark: "Barrier is stuck",
      },
    },
  ]);
  expect(app.front).toBe("end-wait-dialog");
  expect(app.ribbon).toEqual({ title: "Gate is closed", description: "Lane B1" });

  await app.tap("end-wait-button");
  expect(backend.status()).toBe("FREE");
  expect(app.front).toBe("start-dialog");
});

test("a wait that only the office can end is refreshed until it has", async () => {
  const { backend, app } = driver("RELEASE");
  await app.open(EndWaitDialog);
  expect(app.controls("end-wait-button")).toEqual([]);
  await app.tap("refresh-waiting-button");
  expect(app.front).toBe("end-wait-dialog");

  // The update comes while the driver writes a message.
  await app.tap("send-message");
  backend.change(() => {
    backend.resource!.wait = undefined;
    backend.resource!.break = { reason: "LUNCH", started: "2027-01-01T08:00:00Z" };
  });
  await app.settle();
  expect(app.front).toBe("send-message-dialog");
  await app.goBack();
  expect(app.front).toBe("end-break-dialog");
});
