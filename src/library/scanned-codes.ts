import { log } from "#platform";
import type { Position } from "#services/master-data/positions.ts";
import type { VinValidationType, VinValidator } from "#services/units/unit-requests.ts";
import { compile, type Pattern } from "./patterns.ts";

const patterns = new Map<string, Pattern | undefined>();
const mostPatterns = 1_000;

/** A pattern of the backend. One that can't be read gives nothing, and a line in the log. */
export function patternOf(source: string): Pattern | undefined {
  if (patterns.has(source)) return patterns.get(source);
  if (patterns.size >= mostPatterns) patterns.clear();
  let pattern: Pattern | undefined;
  try {
    pattern = compile(source);
  } catch (reason) {
    log.warn(`The pattern ${source.slice(0, 100)} can't be read: ${reason}`);
  }
  patterns.set(source, pattern);
  return pattern;
}

export interface VinValidation {
  valid: boolean;
  /** The first rule that the text breaks. */
  failedValidation?: VinValidationType;
}

/** A rule that can't be read is skipped: it must not keep every vehicle out. */
const isBroken: Record<VinValidationType, (text: string, value: string) => boolean> = {
  MINLENGTH: (text, value) => text.length < Number(value),
  MAXLENGTH: (text, value) => text.length > (Number(value) || Number.NaN),
  REGEX: (text, value) => patternOf(value)?.test(text) === false,
};

/** Without validators every text is valid. */
export function validateVin(
  text: string | null | undefined,
  validators: readonly VinValidator[] | null | undefined,
): VinValidation {
  const failed = validators?.find(({ type, value }) => isBroken[type]?.(text ?? "", value));
  return failed ? { valid: false, failedValidation: failed.type } : { valid: true };
}

export interface ScannedPosition {
  position?: Position;
  slot?: number;
}

/** Reads "A12", or "A12-7" and "A12.7" with a slot. A code that contains a point is tried whole first. */
export function parseScannedPosition(
  text: string | null | undefined,
  positions: readonly Position[] | null | undefined,
): ScannedPosition {
  const withCode = (code: string) =>
    positions?.find((position) => position.code.toUpperCase() === code.toUpperCase());
  const whole = withCode(text ?? "");
  if (whole) return { position: whole };
  const [, code = "", slot] = /^(.+)[.-](\d+)$/s.exec(text ?? "") ?? [];
  const position = withCode(code);
  return position ? { position, slot: Number(slot) } : {};
}
