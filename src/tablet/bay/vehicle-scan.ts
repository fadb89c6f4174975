import { refusalOf } from "#library/commands.ts";
import { isBlankText } from "#library/search.ts";
import type { SearchOperation } from "#library/yard/unit-scan.ts";
import {
  type Action,
  type Branch,
  callbackAction,
  type Nothing,
  type Readable,
  runRequest,
  type Step,
  showToast,
} from "#platform";
import type { HandlingUnit, HandlingUnitSearchResult } from "#services/units/handling-units.ts";

/** The step for the vehicle that was found, with the text that was scanned. */
type OnFound = (vehicle: HandlingUnit, scanned: string) => Action | Nothing;

/** The action of a scan field in the workshop: only a text that stands for one vehicle leads on. */
export const vpcVinSearchAction = (
  search: SearchOperation,
  scannedValue: Readable<string | null | undefined>,
  onFound: OnFound,
): Step =>
  callbackAction(() => {
    const scanned = scannedValue.value ?? "";
    if (isBlankText(scanned)) return;
    return runRequest({
      request: search({ search: scanned }),
      onSuccess: judge(scanned, onFound),
    });
  });

const judge =
  (scanned: string, onFound: OnFound): Branch<[HandlingUnitSearchResult | null]> =>
  (result) => {
    const refusal = result ? refusalOf(result, { codeAbove: 299 }) : "zib.serverError";
    const [vehicle, another] = result?.handlingUnits ?? [];
    const complaint =
      refusal || (!vehicle && "zib.unknown-vin") || (another && "zib.ambiguous-vin");
    return complaint
      ? showToast({ message: complaint, type: "ERROR" })
      : vehicle && onFound(vehicle, scanned);
  };
