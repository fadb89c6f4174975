import { expect, test } from "vitest";
import { drive, newDevice } from "../testing/drive.ts";
import { userValue } from "./stored-values.ts";

test("what a user has left waits for him; of many the oldest gives way before the device is full", async () => {
  const device = newDevice();
  const draft = () => userValue<string>("draft");
  for (const userName of ["anna", "ben", "cleo", "dora"]) {
    const app = drive({ send: async () => ({ answer: null }), device, userName });
    expect(draft().value).toBeUndefined();
    await app.set(draft(), userName.padEnd(400_000, "."));
  }
  const left = ["dora", "cleo", "anna"].map((userName) => {
    drive({ send: async () => ({ answer: null }), device, userName });
    return draft().value?.slice(0, 4);
  });
  expect(left).toEqual(["dora", "cleo", undefined]);
});

test("a device that goes back to the release before finds what its user has left under his plain name", async () => {
  const { device } = drive({ send: async () => ({ answer: null }), userName: "anna" });
  expect(JSON.parse(device.storage.get("ofUser")!)).toMatchObject({ user: "anna" });
});
