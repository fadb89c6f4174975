import { app } from "../app.ts";
import { localStorageValue } from "../models/stored-values.ts";

// What a user sets for this device. An update of the app carries over what begins with these names.

/** Key of the chosen language; nothing before a choice. */
export const languageSetting = localStorageValue<string>("language");
/** A build has its own default. */
export const forcePortrait = () =>
  localStorageValue(
    "general.forcePortraitMode",
    app.definition.configuration.preferences?.general.forcePortraitMode ?? false,
  );
export const keepAwake = localStorageValue("general.preventLockScreen", false);
/** No keyboard on the screen in scan fields: the scanner types. */
export const hidesKeyboard = localStorageValue("scanningHidesKeyboard", false);
export const scanPrefix = localStorageValue("scanningPrefix", "");
export const scanSuffix = localStorageValue("scanningSuffix", "");
export const playsSounds = localStorageValue("soundsAndVibrations.playSounds", true);
export const vibrates = localStorageValue("soundsAndVibrations.enableVibrations", true);

/** Without what the scanner puts before and after each code. */
export function codeOf(read: string): string {
  const [prefix, suffix] = [scanPrefix.value, scanSuffix.value];
  const start = read.startsWith(prefix) ? prefix.length : 0;
  const hasSuffix = read.length >= start + suffix.length && read.endsWith(suffix);
  return read.slice(start, hasSuffix ? read.length - suffix.length : undefined);
}
