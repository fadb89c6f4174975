import {
  bound,
  type Content,
  type Control,
  column,
  type DataModel,
  hiddenUnlessRight,
  infoBox,
  outputField,
  row,
  type TextSource,
  text,
} from "#platform";
import type { Color } from "#services/basics.ts";
import type { TallyDisplayIcon } from "#services/visits/visit-api.ts";
import { formatDisplayName } from "../formatters.ts";
import { isProblemIcon } from "./scanned-vehicle.ts";
import { knownUnitOf, type TallyVerdict } from "./tally-scan.ts";

const colorOf = (icon: TallyDisplayIcon | undefined): Color => {
  if (!isProblemIcon(icon)) return "success";
  return icon === "ERROR" ? "error" : "warning";
};

/** "::key::value" stands for the text of that key with the value in it. */
export function detailText(detail: string | undefined): TextSource {
  const [, key, value] = /^::(.+?)::(.*)$/s.exec(detail ?? "") ?? [];
  return key ? text(key, value) : detail;
}

interface VerdictViewOptions {
  /** Ids of the lines that the backend adds are this and their number. */
  infoId: string;
  /** Shorter ones are no names of drivers. */
  shortestDriver?: number;
  /** Further fields of a vehicle that is known. */
  more?: (verdict: TallyVerdict) => readonly Control[];
}
/** The answer to the last scan, to be read at arm's length, and the vehicle that it is about. */
export const verdictView = (
  verdict: DataModel<TallyVerdict | undefined>,
  options: VerdictViewOptions,
): Control =>
  column({
    id: "verdict",
    content: bound([verdict], (last) => last && isWorthShowing(last) && contentOf(last, options)),
  });

const isWorthShowing = ({ answer: { displayMessage, displayIcon } }: TallyVerdict) =>
  !!displayMessage || displayIcon === "ERROR";

function contentOf(verdict: TallyVerdict, options: VerdictViewOptions): Content {
  const { asked, answer } = verdict;
  const unit = knownUnitOf(verdict);
  return [
    infoBox({
      id: "info-box",
      color: colorOf(answer.displayIcon),
      title: answer.displayMessage || "zib.serverError",
      description: detailText(answer.displayMessageDetail),
    }),
    outputField({
      id: "response-vin",
      label: "zib.vin",
      value: unit ? formatDisplayName(unit) : asked.handlingunit.toUpperCase(),
    }),
    ...(unit ? unitFields(verdict, options) : []),
  ];
}

function unitFields(
  verdict: TallyVerdict,
  { infoId, shortestDriver = 1, more }: VerdictViewOptions,
): Control[] {
  const { driver = "", additionalInformation = [] } = verdict.answer;
  const { make, model, color } = knownUnitOf(verdict)!;
  return [
    row({
      content: [
        outputField({
          id: "response-make-model",
          label: "zib.makeModel",
          value: [make, model].filter(Boolean).join(" "),
          hidden: hiddenUnlessRight("ZIB.YMT.TALLY.MAKEMODEL"),
        }),
        outputField({
          id: "response-color",
          label: "zib.color",
          value: color,
          hidden: hiddenUnlessRight("ZIB.YMT.TALLY.COLOR"),
        }),
      ],
    }),
    ...(more?.(verdict) ?? []),
    outputField({
      id: "response-driver",
      label: "zib.tally-scan-outgoing-dialog.response-driver",
      value: driver,
      hidden: driver.length < shortestDriver,
    }),
    ...additionalInformation
      .slice(0, 3)
      .map(({ label, value }, index) => outputField({ id: `${infoId}${index + 1}`, label, value })),
  ];
}
