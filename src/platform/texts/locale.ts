import { app } from "../app.ts";

/** The language and country in which dates, numbers and lists are written now; bound values follow it. */
export const currentLocale = (): string => app?.around.texts.locale ?? "en-GB";

/** A text with its zone, milliseconds, or a date. */
export type Time = string | number | Date;

/** A day such as "1980-05-17" is that day everywhere, also west of Greenwich. */
export const dateOf = (time: Time): Date =>
  new Date(typeof time === "string" && /^\d{4}-\d{2}-\d{2}$/.test(time) ? `${time}T00:00` : time);

const writers = new Map<string, Intl.DateTimeFormat>();
function write(time: Time | null | undefined, how: Intl.DateTimeFormatOptions): string {
  if (time === undefined || time === null || time === "") return "";
  const date = dateOf(time);
  if (Number.isNaN(date.getTime())) return "";
  // A writer keeps the zone in which it was made, and a device may be driven into the next.
  const name = `${currentLocale()} ${Object.keys(how)} ${date.getTimezoneOffset()}`;
  const writer = writers.get(name) ?? new Intl.DateTimeFormat(currentLocale(), how);
  writers.set(name, writer);
  return writer.format(date);
}

/** Date and time as the user writes them. Empty for nothing, and for a text that is no time. */
export const formatDateTime = (time: Time | null | undefined): string =>
  write(time, { dateStyle: "short", timeStyle: "short" });
/** The same without the date. */
export const formatTime = (time: Time | null | undefined): string =>
  write(time, { timeStyle: "short" });

/** The date alone. */
export const formatDate = (time: Time | null | undefined): string =>
  write(time, { dateStyle: "short" });

/** By the device's calendar. */
export function isToday(time: Time | null | undefined): boolean {
  const day = (moment: Time) => dateOf(moment).toDateString();
  return !!time && day(time) === day(app.clock.now());
}
/** Whole minutes; 0 for nothing, and on a device whose clock is slow. */
export function getMinutesSinceStart(started: Time | null | undefined): number {
  const minutes = started ? (app.clock.now() - new Date(started).getTime()) / 60_000 : 0;
  return Math.max(0, Math.floor(minutes) || 0);
}

/** A length in metres, from a kilometre on in kilometres. */
export function formatDistance(metres: number): string {
  const isFar = Math.round(metres) >= 1000;
  return new Intl.NumberFormat(currentLocale(), {
    style: "unit",
    unit: isFar ? "kilometer" : "meter",
    maximumFractionDigits: isFar ? 1 : 0,
  }).format(isFar ? metres / 1000 : metres);
}
