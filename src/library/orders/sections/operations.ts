// How far the resource has come with all that it has to do.
import { bound, type Control, type DialogValues, progressBar } from "#platform";
import type { OperationCount } from "#services/resources/resource-api.ts";

export interface OperationsValues {
  operationsResponse?: { operations: OperationCount[] };
}

export const operationsProgress = ({
  operationsResponse,
}: DialogValues<OperationsValues>): Control => {
  // Adds up the named counts over all operations of the answer. A count that is absent, or an
  // answer still to come, adds 0. One operation with 1 finished and 2 open gives value 1 and
  // maximum 3.
  const countOfAll = (...names: readonly (keyof OperationCount)[]) =>
    bound([operationsResponse], (answer) =>
      sum((answer?.operations ?? []).flatMap((one) => names.map((name) => one[name]))),
    );
  // Without operations the maximum would be 0, so the bar stays hidden until the answer holds at
  // least one.
  return progressBar({
    id: "operations",
    label: "zib.progressOfOperation",
    value: countOfAll("finishedOrdersCount"),
    maximum: countOfAll("finishedOrdersCount", "openOrdersCount"),
    hidden: bound([operationsResponse], (answer) => !answer?.operations?.length),
  });
};
const sum = (numbers: readonly (number | undefined)[]) =>
  numbers.reduce<number>((total, one) => total + (one ?? 0), 0);
