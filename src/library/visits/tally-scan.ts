// One vehicle of the tally: it is scanned, the backend answers, and asks back until it agrees or the user gives up.
import {
  type Action,
  type BackendRequest,
  callbackAction,
  type DialogValues,
  does,
  dropWaitingScans,
  type Failure,
  type Nothing,
  observe,
  playFeedback,
  readBeside,
  reportFailure,
  runRequest,
  type Sound,
  type Step,
  setDialogValue,
  showToast,
  unlessAtWork,
} from "#platform";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import {
  type TallyDisplayAction,
  type TallyScanRequest,
  type TallyScanResult,
  VisitApi,
} from "#services/visits/visit-api.ts";
import type { Visit } from "#services/visits/visits.ts";
import { ownUnitScan } from "../yard/unit-scan.ts";
import { questionFor } from "./scan-questions.ts";
import { iconOf, isProblemIcon, vehicleDeed, vehicleInTurn } from "./scanned-vehicle.ts";

/** What was answered, and to which scan: its follow-ups are sent for that one, whatever is scanned meanwhile. */
export interface TallyVerdict {
  asked: TallyScanRequest;
  answer: TallyScanResult;
}
export interface TallyScanValues {
  /** The text of the scan field. */
  vin?: string | null;
  /** Found or chosen: it is scanned at once. */
  selectedVin?: HandlingUnit | null;
  currentVisit: Visit;
  verdict?: TallyVerdict;
  /** What the user may do about the verdict. Ends with the next scan. */
  displayAction?: TallyDisplayAction;
}

/** What each direction of the tally brings along. */
export interface TallyDirection {
  command: (record: { tallyScanRequest: TallyScanRequest }) => BackendRequest<TallyScanResult>;
  /** What this direction can be asked and told besides, as long as it has not been. */
  unanswered: Partial<TallyScanRequest>;
  /** What stands on the form, for this scan. */
  form: () => Partial<TallyScanRequest>;
  /** Follows a scan that the backend has accepted. */
  accepted?: (verdict: TallyVerdict) => Action | Nothing;
  /** The backend wants the vehicle inspected first. */
  inspect?: Action | Nothing;
  searchFailed?: (scanned: string, message: string) => Action;
}

/** The vehicle that a verdict is about; none when the backend does not know it. */
export const knownUnitOf = (verdict: TallyVerdict | undefined): HandlingUnit | undefined =>
  verdict?.answer.handlingunit?.key ? verdict.answer.handlingunit : undefined;

/** Made while its dialog is set up: whatever vehicle is found or chosen there is scanned. */
export class TallyScan {
  constructor(
    readonly values: DialogValues<TallyScanValues>,
    readonly direction: TallyDirection,
  ) {
    observe([values.selectedVin], (unit) => unit && this.#begin(unit.key));
  }

  /** The action of the scan field: searches the code. A vehicle that nobody knows is sent as it was read. */
  get search(): Action {
    const { vin, selectedVin } = this.values;
    const { searchFailed } = this.direction;
    const find = ownUnitScan({
      scanned: vin,
      selected: selectedVin,
      search: (search) => VisitApi.searchHandlingUnitsTally({ search }),
      onMissing: (key) => setDialogValue(selectedVin, { key }),
      onError: notCarriedOut,
      onFailed:
        searchFailed &&
        (({ message = "zib.serverError" }) => searchFailed(vin.value ?? "", message)),
    });
    return callbackAction(() => {
      const scanned = vin.value;
      this.#scanned = scanned;
      return [
        this.#forgetLast(),
        // The one that was asked about before has emptied the field, and has a verdict of its own.
        vehicleInTurn(scanned, [
          this.#forgetLast(),
          setDialogValue(vin, scanned),
          does(() => {
            this.#form = this.direction.form();
          }),
          find,
        ]),
      ];
    });
  }
  /** The code that the vehicle at work was known by. */
  #scanned?: string | null;
  /** As it stood there when that was read: by the time it is found, the user may be in the next section. */
  #form?: Partial<TallyScanRequest>;

  /** Whatever becomes of the next scan: nobody must take the verdict on the one before for an answer to it. */
  #forgetLast(): Action {
    const { verdict, displayAction } = this.values;
    return [setDialogValue(verdict, undefined), setDialogValue(displayAction, undefined)];
  }
  #begin(handlingunit: string) {
    const form = this.#form ?? this.direction.form();
    this.#form = undefined;
    return this.#send({
      handlingunit,
      visit: this.values.currentVisit.value.key,
      allow: false,
      addVin: false,
      services: [],
      driver: "",
      ...this.direction.unanswered,
      ...form,
    });
  }
  /** The scan that the user has the verdict of once more, with what he has decided about it. */
  sendAgain(
    { asked, answer }: TallyVerdict,
    decided: (asked: TallyScanRequest) => Partial<TallyScanRequest>,
  ): Action {
    return unlessAtWork(
      callbackAction(() => {
        const handlingunit = answer.handlingunit?.key || asked.handlingunit;
        const again = { ...asked, handlingunit, ...this.direction.form() };
        return this.#send({ ...again, ...decided(again) });
      }),
    );
  }
  /** An inspected vehicle is scanned as it was before. */
  resume(unit: HandlingUnit): Action {
    const { asked } = this.values.verdict.value ?? {};
    return asked?.handlingunit === unit.key
      ? this.#send(asked)
      : [this.#forgetLast(), this.#begin(unit.key)];
  }

  #send(asked: TallyScanRequest): Step {
    return runRequest({
      request: this.direction.command({ tallyScanRequest: asked }),
      ...vehicleDeed(this.#scanned),
      onError: notCarriedOut,
      onSuccess: (answer) => this.#answered({ asked, answer }),
    });
  }

  #answered(verdict: TallyVerdict): Action {
    const { asked, answer } = verdict;
    const question = questionFor(answer, asked, (told) => this.#send({ ...asked, ...told }));
    if (question) return this.#ask(answer, question);
    const needsInspection = answer.displayAction === "INSPECTION";
    const isWithoutCount = needsInspection || answer.displayAction === "TRIPARRIVE";
    const shown = { ...answer, displayIcon: iconOf(answer) };
    return [
      this.#show({ asked, answer: shown }),
      needsInspection && this.direction.inspect && [this.direction.inspect, tellRefusal(shown)],
      // The counts follow the backend: others are at work, too.
      !isWithoutCount && readBeside,
    ];
  }

  #ask(answer: TallyScanResult, question: Action): Action {
    return [
      setDialogValue(this.values.displayAction, undefined),
      answer.displayIcon === "ERROR" && buzz("ERROR"),
      tellRefusal(answer),
      question,
    ];
  }

  #show(verdict: TallyVerdict): Action {
    const { answer } = verdict;
    const { values, direction } = this;
    const isProblem = isProblemIcon(answer.displayIcon);
    // What stands on the page is not said again above it.
    return [
      setDialogValue(values.verdict, verdict),
      setDialogValue(values.displayAction, answer.displayAction),
      setDialogValue(values.vin, ""),
      buzz(isProblem ? "ERROR" : "SUCCESS"),
      // The user has to decide first: the next verdict would cover this one.
      isProblem ? dropWaitingScans : direction.accepted?.(verdict),
    ];
  }
}

/** To be heard: whoever scans on would miss that this vehicle does not count. */
const notCarriedOut = (failure: Failure): Action => [
  buzz("ERROR"),
  reportFailure(failure),
  dropWaitingScans,
];

/** Where another page or a question covers the verdict. */
const tellRefusal = ({ displayIcon, displayMessage: message }: TallyScanResult) =>
  displayIcon === "ERROR" && showToast({ message: message || "zib.serverError", type: "ERROR" });
const buzz = (sound: Sound) => playFeedback({ sound, vibrate: true });
