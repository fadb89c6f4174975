import {
  type Action,
  type Branch,
  callbackAction,
  type Failure,
  log,
  printFromTemplate,
  type Source,
  type Step,
  showToast,
} from "#platform";
import { read } from "#platform/models/readable.ts";
import type { PrintingValue, UseCase } from "#services/basics.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";

/** What was to be labelled exists already: the work goes on without. */
export const tellPrintFailure = showToast({
  message: "bxl.printing.failed",
  type: "ERROR",
});

/** Prints the labels of a use case with the backend's values. Without values there is nothing to print. */
export const printLabelsAction = ({
  useCase,
  values,
  selectedHandlingUnit,
  onSuccess,
  onError = tellPrintFailure,
}: {
  useCase: UseCase;
  values: Source<readonly PrintingValue[] | null | undefined>;
  selectedHandlingUnit?: Pick<HandlingUnit, "key"> | null;
  onSuccess?: Action;
  onError?: Branch<[Failure]>;
}): Step =>
  callbackAction(() => {
    const given = read(values) ?? [];
    if (!given.length) return onSuccess;
    log.info(`Prints a label: ${useCase}, ${selectedHandlingUnit?.key ?? "no unit"}`);
    const parameters = Object.fromEntries(given.map(({ key, value }) => [key, value]));
    return printFromTemplate({ useCase, parameters, onSuccess, onError });
  });
