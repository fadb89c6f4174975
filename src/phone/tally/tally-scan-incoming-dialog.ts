import { formatMakeAndModel } from "#library/formatters.ts";
import {
  buildAdditionalServiceChoices,
  servicesHidden,
} from "#library/visits/additional-services.ts";
import { isProblemIcon } from "#library/visits/scanned-vehicle.ts";
import {
  knownUnitOf,
  TallyScan,
  type TallyScanValues,
  type TallyVerdict,
} from "#library/visits/tally-scan.ts";
import { verdictView } from "#library/visits/verdict-view.ts";
import { visitCount } from "#library/visits/visit-count.ts";
import {
  type Action,
  actionBar,
  type ButtonOptions,
  bound,
  type Control,
  conditionalAction,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  hiddenUnlessRight,
  openDialog,
  outputField,
  playFeedback,
  requestModel,
  roleAccessItemsModel,
  setDialogValue,
  textLabel,
  whileMissing,
} from "#platform";
import { FeatureFlag } from "#services/session/session.ts";
import { type AdditionalService, VisitApi } from "#services/visits/visit-api.ts";
import type { Visit } from "#services/visits/visits.ts";
import { VinDetailsDialog } from "../openers.ts";
import { inspectUnit, resumeAfterInspection } from "./inspection.ts";
import { nextVin, offlineWork, readVisit } from "./tally-page.ts";
import { TallyReloadHint, WaggonArriveDialog } from "./waggon-arrive-dialog.ts";

const id = "tally-scan-incoming-dialog";

interface IncomingValues extends TallyScanValues {
  additionalServices?: AdditionalService[];
  /** For the next vehicle; afterwards those of the set-up hold again. */
  servicesTypes?: string[];
}
interface IncomingParameters {
  currentVisit: Visit;
  selectedServices?: DataModel<string[] | undefined>;
}

/** Vehicle after vehicle comes off a truck, a train or a vessel. */
export function TallyScanIncomingDialog(
  values: DialogValues<IncomingValues>,
  { currentVisit: visit, selectedServices }: IncomingParameters,
): DialogView {
  const { selectedVin, verdict, displayAction, servicesTypes, currentVisit } = values;
  values.currentVisit = readVisit(visit);
  const configured = selectedServices?.value ?? [];
  servicesTypes.value = configured;
  values.additionalServices = requestModel(VisitApi.getAddtionalServices({}));
  const offline = offlineWork(FeatureFlag.OFFLINETALLYINCOMING);

  const scan = new TallyScan(values, {
    command: VisitApi.handleIncomingTallyScan,
    unanswered: { position: "" },
    form: () => ({ services: servicesTypes.value ?? [] }),
    // What has been ticked since is for the next one.
    accepted: ({ asked }) =>
      asked.services === servicesTypes.value && setDialogValue(servicesTypes, configured),
    inspect: inspectUnit(selectedVin, id),
    searchFailed: (handlingunit, displayMessage) => [
      playFeedback({ sound: "ERROR", vibrate: true }),
      setDialogValue(verdict, {
        asked: { handlingunit, visit: visit.key },
        answer: { displayIcon: "ERROR", displayMessage },
      }),
    ],
  });
  resumeAfterInspection(scan);

  const hasProblem = bound([verdict], (last) => isProblemIcon(last?.answer.displayIcon));
  return dialogView({
    id,
    header: { title: visit.code, subTitle: "zib.UNLOADING" },
    onClosed: offline.end,
    reads: [currentVisit, whileMissing(values.additionalServices)],
    onShow: (_, hint) => hint === TallyReloadHint.RELOAD_DISPLAY_MESSAGE && askToScanAgain(values),
    content: [
      offline.choice,
      ...visitCount(currentVisit, "unload"),
      nextVin(scan),
      verdictView(verdict, {
        infoId: "additionalInfo",
        shortestDriver: 2,
        more: moreFields,
      }),
      textLabel({
        id: "select-services",
        text: "zib.selectAddtionalServices",
        hidden: bound(
          [servicesHidden("UNLOADING"), hasProblem],
          (isHidden, isProblem) => isHidden || isProblem,
        ),
      }),
      buildAdditionalServiceChoices({
        servicesTypes,
        additionalServices: values.additionalServices,
        loadingDirection: "UNLOADING",
      }),
    ],
    footer: actionBar({
      actions: bound(
        [verdict, displayAction],
        (last, offered) =>
          last && [
            vehicleDetails(last),
            offered === "ALLOW" && {
              id: "allow",
              label: "zib.tally-incoming.allow",
              primary: true,
              action: scan.sendAgain(last, () => ({ allow: true })),
            },
            offered === "ADD" && {
              id: "add-vin",
              label: "zib.tally-incoming.addVin",
              primary: true,
              action: scan.sendAgain(last, () => ({ addVin: true })),
            },
            offered === "TRIPARRIVE" && receiveRailcar(last, currentVisit),
          ],
      ),
    }),
  });
}

const moreFields = (last: TallyVerdict): Control[] => [
  outputField({
    id: "make-model",
    label: "zib.makeModel",
    value: bound([roleAccessItemsModel()], (rights) =>
      formatMakeAndModel(knownUnitOf(last), rights),
    ),
    hidden: hiddenUnlessRight("ZIB.YMT.TALLY.DISPLAY.MAKEMODEL"),
  }),
  outputField({
    id: "position",
    label: "zib.tally-incoming.position",
    value: last.asked.position,
    hidden: bound(
      [hiddenUnlessRight("ZIB.TRAINUNLOADER.POSITION")],
      (isHidden) => isHidden || !last.asked.position,
    ),
  }),
];

const vehicleDetails = (last: TallyVerdict): ButtonOptions | undefined => {
  const handlingUnit = knownUnitOf(last);
  return (
    handlingUnit && {
      id: "vin-info",
      label: "zib.tally-incoming.vininfo",
      hidden: hiddenUnlessRight("ZIB.VIN_INFO_BUTTON"),
      action: openDialog({ dialog: VinDetailsDialog, parameter: { handlingUnit } }),
    }
  );
};

function receiveRailcar(last: TallyVerdict, visit: DataModel<Visit>): ButtonOptions {
  const { key } = knownUnitOf(last) ?? {};
  const waggon = bound([visit], ({ trips }) =>
    trips?.findLast(({ handlingUnits }) => handlingUnits?.some((unit) => unit.key === key)),
  );
  return {
    id: "receive-waggon",
    label: "zib.tally-incoming.receive-waggon.button.label",
    primary: true,
    isEnabled: waggon,
    action: conditionalAction(
      [waggon],
      (found) =>
        found && openDialog({ dialog: WaggonArriveDialog, parameter: { waggon: found, visit } }),
    ),
  };
}

/** Its railcar is there: the vehicle itself is still on it. */
const askToScanAgain = ({ verdict, displayAction }: DialogValues<IncomingValues>): Action =>
  conditionalAction([verdict], (last) => [
    setDialogValue(displayAction, undefined),
    last &&
      setDialogValue(verdict, {
        ...last,
        answer: {
          handlingunit: last.answer.handlingunit,
          displayIcon: "WARNING",
          displayMessage: "zib.tally-scan-incoming.rescan.message",
        },
      }),
  ]);
