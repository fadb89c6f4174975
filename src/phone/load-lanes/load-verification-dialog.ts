import {
  displayNameOf,
  displayVin,
  formatDisplayName,
  formatMakeAndModel,
} from "#library/formatters.ts";
import { getColor } from "#library/icons.ts";
import { whileListed } from "#library/one-of-a-list.ts";
import { scanHandlingUnitAction } from "#library/yard/unit-scan.ts";
import {
  type Action,
  actionBar,
  afterWork,
  badge,
  bound,
  type Control,
  callbackAction,
  card,
  column,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  does,
  featureFlagModel,
  globalValues,
  infoBox,
  list,
  listItem,
  navigationTile,
  observe,
  observeActive,
  openDialog,
  playFeedback,
  progressBar,
  type Readable,
  type RoleAccessItem,
  returnToDialog,
  roleAccessItemsModel,
  row,
  runRequest,
  scanInput,
  setDialogValue,
  text,
  textLabel,
} from "#platform";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { LoadVerificationApi } from "#services/visits/load-verification-api.ts";
import type { Trip } from "#services/visits/visits.ts";
import {
  LoadVerificationAdditionalDataDialog,
  loadFieldsOfVerification,
} from "./load-verification-additional-data-dialog.ts";
import {
  applyLoadVerificationScan,
  countFound,
  type InfoBadgeStatus,
  type LaneCheck,
  type LoadVerificationEntry,
  laneCheckOf,
  missingAtFirst,
  shownStatuses,
  tripStatusBadge,
} from "./verification.ts";

interface LoadVerificationValues extends LaneCheck {
  /** What came of the last scan. */
  infoBadgeStatus?: InfoBadgeStatus;
  scannedHandlingUnit?: string | null;
  selectedHandlingUnit?: HandlingUnit | null;
}
type Values = DialogValues<LoadVerificationValues>;

/** The checker walks the lane and scans what stands there. */
export function LoadVerificationDialog(
  values: Values,
  { trips, opened }: { trips: DataModel<Trip[] | undefined>; opened: Trip },
): DialogView {
  const { plannedHandlingUnits, unexpectedHandlingUnits, selectedHandlingUnit } = values;
  const trip = whileListed(trips, opened);
  const take = () => {
    const now = laneCheckOf(trip.value, {
      plannedHandlingUnits: plannedHandlingUnits.value,
      unexpectedHandlingUnits: unexpectedHandlingUnits.value,
    });
    plannedHandlingUnits.value = now.plannedHandlingUnits;
    unexpectedHandlingUnits.value = now.unexpectedHandlingUnits;
  };
  take();
  observe([trips], () => does(take));
  observeActive([selectedHandlingUnit], (unit) => unit && verify(values, trip.value, unit));
  return dialogView({
    id: "load-verification-dialog",
    header: {
      title: "zib.load-verification-dialog.title",
      ribbon: bound([trip], (now) => ({
        title: formatDisplayName(now.loadLane),
        description: formatDisplayName(now),
        color: getColor("TripLoadVerificationStatus", now.loadVerificationStatus),
      })),
    },
    markForGoBackAction: true,
    reads: [trips],
    content: [
      row({
        align: "end",
        content: bound([trip], ({ loadVerificationStatus }) =>
          shownStatuses(loadVerificationStatus).map((one, index) =>
            badge({
              ...tripStatusBadge(one),
              label: index ? undefined : "zib.load-verification-dialog.badge.control.label",
            }),
          ),
        ),
      }),
      progressBar({
        id: "planned-handling-units-progress",
        label: "zib.load-verification-dialog.planned-handling-units-progress.control.label",
        value: bound([plannedHandlingUnits], countFound),
        maximum: bound([plannedHandlingUnits], (planned) => planned.length),
      }),
      navigationTile({
        id: "unexpected_vins",
        title: "zib.load-verification-dialog.unexpected-vins.title",
        quantity: bound([unexpectedHandlingUnits], (unexpected) => unexpected.length),
        state: bound([unexpectedHandlingUnits], (unexpected) =>
          unexpected.length ? "UNREAD" : "READ",
        ),
        action: openDialog({
          dialog: UnexpectedHandlingUnitsDialog,
          parameter: { trips, handlingUnits: unexpectedHandlingUnits },
        }),
      }),
      scanInput({
        id: "scan-vin",
        label: "zib.load-verification-dialog.scan-vin.label",
        instruction: "zib.load-verification-dialog.scan-vin.description",
        data: values.scannedHandlingUnit,
        keepFocus: true,
        inTurn: true,
        fillsList: true,
        action: [
          // Nobody must take the answer for the vehicle before for this one's.
          setDialogValue(values.infoBadgeStatus, undefined),
          scanHandlingUnitAction(HandlingUnitApi.searchHandlingUnitsLoadVerification, values),
        ],
      }),
      infoBadge(values),
      column({ id: "missing-vins", content: missingVehicles(values, trip) }),
    ],
    footer: actionBar({
      id: "action-bar",
      actions: [
        {
          id: "complete-load-lane",
          label: "zib.load-verification-dialog.complete-load-lane.button.label",
          primary: true,
          isEnabled: bound([trip], ({ loadLane }) => !!loadLane),
          disabledDescription: text("form.missing", "zib.visit-details-dialog.load-lane.label"),
          // A vehicle that is still being looked up is not missing.
          action: afterWork(() => completeLane(values, trip.value)),
        },
      ],
    }),
  });
}

const infoBadge = ({ infoBadgeStatus, selectedHandlingUnit }: Values): Control =>
  infoBox({
    id: "info-badge",
    hidden: bound([infoBadgeStatus], (status) => !status),
    color: bound([infoBadgeStatus], (status) => (status === "VERIFIED" ? "success" : "error")),
    title: bound([infoBadgeStatus], (status) =>
      status === "VERIFIED"
        ? "zib.load-verification-dialog.info-badge.verified.title"
        : "zib.load-verification-dialog.info-badge.unexpected-vin.title",
    ),
    description: bound([selectedHandlingUnit], (unit) => displayVin(displayNameOf(unit))),
  });

// ---- Scans

/** With the flag, something has to be told of each vehicle before it counts. */
function verify(values: Values, trip: Trip, unit: HandlingUnit): Action {
  const verification = LoadVerificationApi.loadVerification({
    tripkey: trip.key,
    request: { handlingUnit: { key: unit.key }, loadLane: trip.loadLane },
  });
  const onVerified = callbackAction(() => {
    const { plannedHandlingUnits, unexpectedHandlingUnits, infoBadgeStatus } = values;
    const found = applyLoadVerificationScan(
      {
        plannedHandlingUnits: plannedHandlingUnits.value,
        unexpectedHandlingUnits: unexpectedHandlingUnits.value,
      },
      unit,
    );
    const isPlanned = found.infoBadgeStatus === "VERIFIED";
    return [
      setDialogValue(plannedHandlingUnits, found.plannedHandlingUnits),
      setDialogValue(unexpectedHandlingUnits, found.unexpectedHandlingUnits),
      setDialogValue(infoBadgeStatus, found.infoBadgeStatus),
      playFeedback({ sound: isPlanned ? "SUCCESS" : "ERROR", vibrate: true }),
    ];
  });
  if (!featureFlagModel("LOADVERIFICATIONADDITIONALDATA").value)
    return runRequest({ request: verification, once: unit.key, onSuccess: onVerified });
  return [
    !globalValues.loadVerificationHuAdditionalInformation.value && loadFieldsOfVerification,
    openDialog({
      dialog: LoadVerificationAdditionalDataDialog,
      transition: "modal",
      parameter: { selectedHandlingUnit: unit, verification, onVerified },
    }),
  ];
}

const completeLane = ({ plannedHandlingUnits }: Values, { key, loadLane }: Trip): Action =>
  runRequest({
    request: LoadVerificationApi.completeLoadVerification({
      tripkey: key,
      request: { loadLane },
    }),
    confirmation: plannedHandlingUnits.value.every(({ scanned }) => scanned)
      ? undefined
      : {
          title: "zib.load-verification-dialog.confirm-complete-load-lane.title",
          message: "zib.load-verification-dialog.confirm-complete-load-lane.message",
          confirmLabel: "zib.load-verification-dialog.confirm-complete-load-lane.button.ok",
          cancelLabel: "zib.load-verification-dialog.confirm-complete-load-lane.button.cancel",
        },
    onSuccess: returnToDialog(),
  });

// ---- Lists

/** The office has missed them at the last count. */
const missingVehicles = ({ plannedHandlingUnits }: Values, trip: Readable<Trip>) =>
  bound(
    [plannedHandlingUnits, trip, roleAccessItemsModel()],
    (planned, { loadVerificationStatus }, rights) =>
      loadVerificationStatus === "MISSING_VIN"
        ? [
            textLabel({
              id: "missing-vin-label",
              text: "zib.load-verification-dialog.missing-vin-label.label",
            }),
            ...missingAtFirst(planned).map((entry) => missingCard(entry, rights)),
          ]
        : [],
  );

const missingCard = (
  { handlingUnit: unit, scanned }: LoadVerificationEntry,
  rights: readonly RoleAccessItem[],
) =>
  card({
    id: `missing-vin-${unit.key}`,
    identifier: formatMakeAndModel(unit, rights),
    title: displayVin(displayNameOf(unit)),
    icon: scanned && { id: `missing-vin-icon-${unit.key}`, glyph: "check", color: "green" },
  });

function UnexpectedHandlingUnitsDialog(
  _: DialogValues<object>,
  {
    trips,
    handlingUnits,
  }: { trips: DataModel<Trip[] | undefined>; handlingUnits: DataModel<HandlingUnit[]> },
): DialogView {
  return dialogView({
    id: "unexpected-handling-units-dialog",
    header: { title: "zib.unexpected-handling-units-dialog.title" },
    reads: [trips],
    content: bound([roleAccessItemsModel()], (rights) =>
      list<HandlingUnit>({
        id: "unexpected-handling-units",
        data: handlingUnits,
        listItem: (unit) =>
          listItem({
            id: "vehicle",
            title: displayVin(displayNameOf(unit)),
            identifier: formatMakeAndModel(unit, rights),
          }),
      }),
    ),
  });
}
