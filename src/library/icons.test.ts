import { readFileSync } from "node:fs";
import { expect, test } from "vitest";
import { findColor, getColor, getIcon, IconColorTable } from "./icons.ts";

test.each([
  ["PositionScanDirection", "up", "scan-up"],
  ["positionscandirection", "UP", "info"],
  ["RailCarTypes", "AUTOMAX", getIcon("unknown", "x")],
  ["OrderStatus", "NEW", "info"],
  ["Priority", undefined, "info"],
  ["constructor", "name", "info"],
  ["Priority", "constructor", "info"],
])("icon of %s %s", (family, value, icon) => {
  expect(getIcon(family, value)).toBe(icon);
});

test.each([
  ["CheckListState", "open", "white"],
  ["OrderCheckListState", "OPEN", "grey"],
  ["TransportMeans", "TRAIN", "grey"],
  ["Priority", null, "grey"],
  ["__proto__", "toString", "grey"],
])("colour of %s %s", (family, value, color) => {
  expect(getColor(family, value)).toBe(color);
});

test("an unknown value has no colour of its own", () => {
  expect(findColor("JobStatus", "LOST")).toBeUndefined();
});

test("every icon and colour of the table can be drawn", () => {
  const signs = readFileSync("src/assets/icons.svg", "utf8");
  const colours = readFileSync("src/platform/screen/styles/colours.css", "utf8");
  const values = (table: Record<string, Record<string, string>>) =>
    Object.values(table).flatMap((entries) => Object.values(entries));
  for (const icon of values(IconColorTable.icons)) expect(signs).toContain(`id="${icon}"`);
  for (const color of values(IconColorTable.iconColor)) expect(colours).toContain(`.c-${color} {`);
});
