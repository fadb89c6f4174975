import type { UseCase } from "#services/basics.ts";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import { runRequest } from "../actions/actions.ts";
import { wait } from "../actions/runs.ts";
import { type Branch, follow, type Step, step } from "../actions/step.ts";
import { app } from "../app.ts";
import { report } from "../backend/door.ts";
import type { Failure } from "../backend/request.ts";
import { log } from "../feedback.ts";
import { read, type Source } from "../models/readable.ts";

/** From placeholder, braces included, to text. */
export type LabelValues = Readonly<Record<string, string | number | null | undefined>>;

const escaped = (text: string) => text.replace(/[$()*+.?[\\\]^{|}]/g, "\\$&");

/** In one pass: what a value brings along is no placeholder. Those that nobody fills print as nothing. */
export function fillLabel(template: string, values: LabelValues): string {
  const names = Object.keys(values)
    .filter(Boolean)
    .sort((one, other) => other.length - one.length);
  const placeholder = new RegExp([...names.map(escaped), "\\{[A-Z0-9_]+\\}"].join("|"), "g");
  return template.replace(placeholder, (name) =>
    Object.hasOwn(values, name) ? String(values[name] ?? "") : "",
  );
}

/** For values that were scanned or typed: the template is in the printer's language, and they must not speak it. */
export const printable = (text: string) =>
  // biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is taken out
  text.replace(/[\u0000-\u001f\u007f-\u009f^~]/g, "");

interface Branches {
  onSuccess?: Branch<[]>;
  /** With it the failure is not reported. */
  onError?: Branch<[Failure]>;
}

/** A failed print counts as handled: what was to be labelled exists already. */
export const printLabel = ({
  label,
  parameters,
  onSuccess,
  onError = report,
}: {
  label: Source<string>;
  parameters: Source<LabelValues>;
} & Branches): Step =>
  step(function* () {
    const text = fillLabel(read(label), read(parameters));
    const isPrinted = yield* wait(print(text));
    return yield* isPrinted
      ? follow(onSuccess)
      : follow(onError, { message: "bxl.printing.failed" });
  });

const print = (text: string) =>
  app.around.device.print(text).then(
    () => true,
    (reason) => {
      log.warn(`A label was not printed: ${reason}`);
      return false;
    },
  );

/** The same with the backend's template for a use case. */
export const printFromTemplate = ({
  useCase,
  parameters,
  onSuccess,
  onError = report,
}: { useCase: UseCase; parameters: Source<LabelValues> } & Branches): Step =>
  runRequest({
    request: MasterDataApi.getPrintingTemplate({ useCase }),
    onSuccess: (answer) => {
      const label = answer?.printingTemplate?.template;
      return label
        ? printLabel({ label, parameters, onSuccess, onError })
        : step(() => follow(onError, { message: "bxl.printing.failed" }));
    },
    onError,
  });
