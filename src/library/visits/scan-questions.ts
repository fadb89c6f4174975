// What the backend may want to know before it agrees to a scan of the tally.
import {
  type Action,
  actionBar,
  bound,
  callbackAction,
  closePopover,
  type DataModel,
  type DialogValues,
  modelOf,
  openPopover,
  type Popover,
  type PopoverView,
  popoverView,
  scanInput,
  textInput,
} from "#platform";
import type { TallyScanRequest, TallyScanResult } from "#services/visits/visit-api.ts";

interface Asked {
  answer: DataModel<string | null | undefined>;
  lastScanned: string;
  /** Closes the popover once it has done its work; without it a tap is enough. */
  confirm?: Action;
}
type Next = (answer: string) => Action;

/** A field that is left, or left empty, answers nothing: the refused scan stays as it is. */
const ask = (popover: Popover<Asked>, known: string | undefined, next: Next, lastScanned: string) =>
  callbackAction(() => {
    const answer = modelOf<string | null | undefined>(known);
    return openPopover({
      popover,
      parameters: { answer, lastScanned },
      onSuccess: () => next(answer.value ?? ""),
    });
  });

/** What was given before stands there: the backend may have refused it. */
const askForPosition = ({ position }: TallyScanResult, lastScanned: string, next: Next): Action => {
  const { code = "", slot } = position ?? {};
  return ask(PositionInputPopover, slot ? `${code}.${slot}` : code, next, lastScanned);
};

/** Nothing when the backend asks for something else, or for nothing. */
export function questionFor(
  answer: TallyScanResult,
  asked: Pick<TallyScanRequest, "handlingunit" | "driver" | "barcode">,
  again: (told: Partial<TallyScanRequest>) => Action,
): Action | undefined {
  const unit = asked.handlingunit;
  switch (answer.displayAction) {
    case "DRIVER":
      return ask(DriverScanPopover, asked.driver, (driver) => again({ driver }), unit);
    case "BARCODE":
      return ask(BarcodeScanPopover, asked.barcode, (barcode) => again({ barcode }), unit);
    case "POSITION":
      return askForPosition(answer, unit, (position) => again({ position }));
  }
}

const codeQuestion =
  (
    id: string,
    title: string,
    label: string,
  ): ((values: DialogValues<object>, parameters: Asked) => PopoverView) =>
  (_, { answer, lastScanned }) =>
    popoverView({
      id,
      about: { record: lastScanned },
      header: { title },
      content: scanInput({
        id: "scan-driver",
        label,
        data: answer,
        focus: true,
        keepScannedValue: true,
        action: callbackAction(() => answer.value && closePopover()),
      }),
    });
export const DriverScanPopover = codeQuestion(
  "driver-scan",
  "zib.tally-scan.driver-scan.title",
  "zib.tally-scan.driver-scan.scan-driver",
);
export const BarcodeScanPopover = codeQuestion(
  "barcode-scan",
  "zib.tally-scan.barcode-scan.title",
  "zib.tally-scan.barcode-scan.scan-barcode",
);

export const PositionInputPopover = (
  _: DialogValues<object>,
  { answer, lastScanned, confirm = closePopover() }: Asked,
): PopoverView =>
  popoverView({
    id: "selectPositionPopOver",
    header: { title: "zib.cancel-loading-position.title", description: lastScanned },
    content: textInput({
      id: "select-position",
      label: "zib.enter-postion",
      data: answer,
      required: true,
    }),
    footer: actionBar({
      id: "action-bar",
      actions: [
        {
          id: "confirm-cancel-loading",
          label: "zib.confirm-cancel-loading-position",
          primary: true,
          isEnabled: bound([answer], (position) => !!position?.trim()),
          action: confirm,
        },
      ],
    }),
  });
