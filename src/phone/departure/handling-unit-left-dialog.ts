import { additionalDataControls, collectFields } from "#library/additional-data.ts";
import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import { attachPhotos } from "#library/damages/damage-photos.ts";
import {
  displayCodeOf,
  displayVin,
  formatDisplayName,
  formatMakeAndModel,
} from "#library/formatters.ts";
import { asListed } from "#library/one-of-a-list.ts";
import { openHolds } from "#library/yard/holds.ts";
import {
  type Action,
  actionBar,
  bound,
  type Control,
  callbackAction,
  card,
  closeDialog,
  type DialogValues,
  type DialogView,
  dialogView,
  hasAccessRight,
  observe,
  outputField,
  photoCapture,
  type Readable,
  requestModel,
  roleAccessItemsModel,
  row,
  runRequest,
  setDialogValue,
  showToast,
  signaturePad,
  type TakenPhoto,
  type Tone,
  text,
  textLabel,
  whileMissing,
} from "#platform";
import type { AccessRight } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit, HandlingUnitSearchResult } from "#services/units/handling-units.ts";
import type { AdditionalDataAnswer } from "#services/units/unit-requests.ts";

interface HoldsAtTheGate {
  unreleased: number;
  /** One of them keeps the vehicle here. */
  forbid: boolean;
}
const holdsAtTheGate = ({ holds }: HandlingUnit): HoldsAtTheGate => ({
  unreleased: openHolds(holds).length,
  forbid: !!holds?.some(({ handlingUnitLeftAllowed }) => handlingUnitLeftAllowed === false),
});
/** Stands as long as it is so, and the vehicle is on the screen. */
function warningOf(holds: Readable<HoldsAtTheGate>): Action {
  const warn = (message: string, type: Tone, isSo: (holds: HoldsAtTheGate) => boolean) =>
    isSo(holds.value) && showToast({ message, type, sticky: bound([holds], isSo) });
  return [
    warn("zib.setLeftNotPossibleUnreleasedHolds", "ERROR", ({ forbid }) => forbid),
    warn(
      "zib.setLeftPossibleUnreleasedHolds",
      "WARNING",
      ({ forbid, unreleased }) => !forbid && unreleased > 0,
    ),
  ];
}

interface HandlingUnitLeftValues extends CreatingValues {
  /** The search that has found the vehicle: it tells of its holds. */
  found: HandlingUnitSearchResult;
  huAdditionalData?: AdditionalDataAnswer;
  instructionPhotos?: TakenPhoto[];
  optionalPhotos?: TakenPhoto[];
  signature?: string | null;
  /** All fields are on the screen: the vehicle must not slip out before the mandatory ones have come. */
  isComplete?: boolean;
}
type Values = DialogValues<HandlingUnitLeftValues>;

/** The last look at a vehicle that leaves the yard. */
export function HandlingUnitLeftDialog(
  values: Values,
  { handlingUnit: scanned }: { handlingUnit: HandlingUnit },
): DialogView {
  values.found = requestModel(HandlingUnitApi.searchHandlingUnitsLeft({ search: scanned.key }), {
    fallbackValue: { handlingUnits: [scanned] },
    isKnown: true,
  });
  const units = values.found.member("handlingUnits");
  const vehicle = asListed(units, scanned);
  const holds = bound([vehicle], holdsAtTheGate);
  observe([units], () => warningOf(holds), { atStart: true });
  values.huAdditionalData = requestModel(
    HandlingUnitApi.getAdditionalData({ key: scanned.key, useCase: "TRUCK_INFORMATION" }),
    { fallbackValue: { additionalData: [] } },
  );
  observe([values.huAdditionalData], () => setDialogValue(values.isComplete, true));
  return dialogView({
    id: "handlingunit-left-dialog",
    header: {
      title: "zib.dialog.handlingUnitLeftDialog.title",
      ribbon: bound([vehicle, roleAccessItemsModel()], (unit, rights) => ({
        title: formatDisplayName(unit),
        description: formatMakeAndModel(unit, rights),
        color: "dark-turquoise" as const,
      })),
    },
    reads: [units, whileMissing(values.huAdditionalData)],
    readonly: values.unanswered,
    content: bound([vehicle, values.huAdditionalData], (unit, answer) => [
      ...whatLeaves(unit),
      textLabel({ id: "process-detail", text: "zib.processDetail" }),
      holdsCard(holds.value),
      ...proofOfDeparture(values),
      ...(answer?.additionalData?.length
        ? [
            textLabel({ id: "photo-header", text: "zib.handlingunit-left.additionalData" }),
            ...additionalDataControls(values, answer.additionalData),
          ]
        : []),
    ]),
    footer: actionBar({
      id: "handlingunt-left-actions",
      actions: bound(
        [holds, values.unanswered],
        // What may have left already still has to be sent again.
        ({ forbid }, isSent) => [
          (!forbid || isSent) &&
            creatingButton(values, {
              id: "hu-left",
              label: "zib.vehicleLeft",
              primary: true,
              isEnabled: values.isComplete,
              useDialogValidation: true,
              create: leave(values, scanned),
            }),
        ],
      ),
    }),
  });
}

function whatLeaves(unit: HandlingUnit): Control[] {
  const field = (id: string, label: string, value: string) => outputField({ id, label, value });
  return [
    field("hu-key", "zib.vin", displayVin(unit)),
    row({
      content: [
        field("colour", "zib.color", formatDisplayName(unit.color)),
        field("next-location", "zib.nextLocation", formatDisplayName(unit.nextLocation)),
      ],
    }),
  ];
}

const holdsCard = ({ unreleased, forbid }: HoldsAtTheGate): Control =>
  card({
    id: "holds",
    identifier: "zib.holds",
    title: text("zib.holdUnreleasedCount", unreleased),
    highlightColor: forbid ? "error" : unreleased > 0 ? "warning" : "success",
  });

const without = (right: AccessRight) =>
  bound([roleAccessItemsModel()], (rights) => !hasAccessRight(rights, right));

function proofOfDeparture({ instructionPhotos, optionalPhotos, signature }: Values): Control[] {
  const hidden = without("ZIB.YMT.HANDLINGUNIT_LEFT.PHOTOS");
  return [
    textLabel({ id: "photo-header", text: "zib.handlingunit-left.photos", hidden }),
    photoCapture({
      id: "photos",
      hidden,
      sequenceData: instructionPhotos,
      allowsOptional: true,
      optionalData: optionalPhotos,
    }),
    signaturePad({
      id: "signature",
      label: "zib.dialog.handlingUnitLeftDialog.signature",
      hidden: without("ZIB.YMT.HANDLINGUNIT_LEFT.SIGNATURE"),
      data: signature,
    }),
  ];
}

const leave = (values: Values, unit: HandlingUnit): Action =>
  callbackAction(() =>
    runRequest({
      request: HandlingUnitApi.setHandlingUnitLeft({
        key: unit.key,
        request: {
          signature: values.signature.value ?? "",
          additionalDataValues: collectFields(
            values,
            values.huAdditionalData.value?.additionalData,
          ),
        },
      }),
      onSuccess: [
        attachPhotos(values, unit, "HANDLINGUNITLEFT"),
        closeDialog(),
        showToast({ message: text("zib.handlingUnitSetLeftSuccessfully", displayCodeOf(unit)) }),
      ],
    }),
  );
