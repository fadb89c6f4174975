import type { Time } from "./handheld.ts";

export const median = (numbers: readonly number[]) =>
  numbers.toSorted((one, other) => one - other)[Math.floor(numbers.length / 2)]!;

export const heading = (words: string) => console.log(`\n${words}`);

interface Line {
  name: string;
  value: number;
  unit?: "ms" | "KB" | "MB";
  /** At most. */
  aim?: number;
  /** What the value is made of. */
  detail?: string;
}
/** Fits a terminal of 80 characters. */
export function show({ name, value, unit, aim, detail = "" }: Line) {
  const digits = unit === "ms" ? 0 : unit ? 1 : 2;
  const measured = `${value.toFixed(digits)} ${unit ?? "  "}`;
  const judged = aim ? `aim ${aim}: ${value <= aim ? "met" : "MISSED"}`.padEnd(16) : "";
  console.log(`  ${name.padEnd(31)}${measured.padStart(9)}  ${judged}${detail}`.trimEnd());
}

/** How many times as long the app takes. */
export function showPair(name: string, times: { app: Time[]; bare: Time[] }, aim?: number) {
  const [app, bare] = [median(times.app.map(onHandheld)), median(times.bare.map(onHandheld))];
  const detail = `${app.toFixed(0)} ms, bare ${bare.toFixed(0)} ms`;
  show({ name, value: app / bare, aim, detail });
}
const onHandheld = (time: Time) => time.onHandheld;

export function showTimes(name: string, times: Time[], aim?: number) {
  const here = median(times.map((time) => time.here));
  const detail = `${here.toFixed(0)} ms here, with waits`;
  show({ name, value: median(times.map(onHandheld)), unit: "ms", aim, detail });
}
