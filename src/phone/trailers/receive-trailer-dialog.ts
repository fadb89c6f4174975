/*
 * Takes trailers over in a form that stays open for the next one. A scan runs a search, and the
 * trailer found, or a bare key if there is none, decides whether the entries are emptied and
 * filled anew. The catalogues and the additional fields come from four requests made when the
 * dialog is built. Receiving sends the entries without force first; a popover can repeat the
 * command with force. After success the entries, the scan and the remembered key are cleared
 * together, so that the next scan starts from nothing.
 */
import {
  additionalDataControls,
  collectFields,
  resetFormAction,
  setAdditionalDataValues,
} from "#library/additional-data.ts";
import { repeatWithForce, runCommand, type WarningParameters } from "#library/commands.ts";
import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import { catalogueSelect, positionSelect } from "#library/selects.ts";
import {
  type Action,
  actionBar,
  bound,
  type Control,
  callbackAction,
  cancelPopover,
  column,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  does,
  type PopoverView,
  popoverView,
  requestModel,
  returnToDialog,
  scanInput,
  setDialogValue,
  showToast,
  textLabel,
  whileMissing,
} from "#platform";
import type { CodeAndName } from "#services/basics.ts";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { Location, Position } from "#services/master-data/positions.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type { AdditionalDataAnswer } from "#services/units/unit-requests.ts";

/**
 * The first four members are answers of requests, put in by the dialog itself; the others hold
 * what the user scans or selects. The flag that locks the form, unanswered, comes from
 * CreatingValues.
 */
interface ReceiveTrailerValues extends CreatingValues {
  trailerTypes?: CodeAndName[];
  positions?: Position[];
  trailerLocations?: { locations?: Location[] };
  huAdditionalData?: AdditionalDataAnswer;

  /**
   * Holds the raw scan at first. Once the search has answered, the key of the trailer found
   * replaces it, and that is what gets received.
   */
  scannedTrailer?: string | null;
  /** Key of the trailer that the entries are about. */
  enteredFor?: string;
  selectedTrailerType?: CodeAndName | null;
  selectedPosition?: Position | null;
  selectedNextLocation?: Location | null;
}
type Values = DialogValues<ReceiveTrailerValues>;

/** Takes trailers over, one after the other, whether anybody knows them or not. */
export function ReceiveTrailerDialog(values: Values): DialogView {
  const { scannedTrailer } = values;
  // These four must be set before the view is built, because the fields and the reads below take
  // the models from values.
  values.trailerTypes = requestModel(MasterDataApi.getTrailerTypes({}));
  values.positions = requestModel(MasterDataApi.getTrailerPositions({}));
  values.trailerLocations = requestModel(MasterDataApi.getLocations({}));
  values.huAdditionalData = requestModel(
    HandlingUnitApi.getAdditionalData({ key: "", useCase: "RECEIVETRAILER" }),
  );
  return dialogView({
    id: "receive-trailer-dialog",
    reads: [
      whileMissing(values.trailerTypes),
      whileMissing(values.positions),
      whileMissing(values.trailerLocations),
      whileMissing(values.huAdditionalData),
    ],
    header: { title: "zib.receive-trailer.dialog.title" },
    readonly: values.unanswered,
    content: [
      scanInput({
        id: "trailersearch-single-scan",
        label: "zib.receive-trailer.dialog.singlescan.label",
        instruction: "bxl.contentScan.defaultDescription",
        data: scannedTrailer,
        keepFocus: true,
        keepScannedValue: true,
        required: true,
        action: findTrailer(values),
      }),
      trailerData(values),
    ],
    footer: actionBar({
      id: "actions",
      actions: [
        creatingButton(values, {
          id: "finish-reception",
          label: "zib.trailer-receive.dialog.receive.button.label",
          primary: true,
          isEnabled: bound(
            [scannedTrailer, values.selectedPosition, values.selectedTrailerType],
            (code, position, type) => code && position?.code && type?.code,
          ),
          useDialogValidation: true,
          create: receiveTrailer(values),
        }),
      ],
    }),
  });
}

/**
 * Bound to the additional data, so the column is built again when that answer comes. Until then
 * the three selects stand without extra fields. The next location is the one select that is not
 * required.
 */
const trailerData = (values: Values): Control =>
  column({
    content: bound([values.huAdditionalData], (answer) => [
      textLabel({ id: "vehicle-data", text: "zib.receive-trailer.dialog.vehicle-data.header" }),
      catalogueSelect<CodeAndName>({
        id: "trailer-type",
        label: "zib.receive-trailer.dialog.trailerType.label",
        items: values.trailerTypes,
        description: "code",
        data: values.selectedTrailerType,
        required: true,
      }),
      positionSelect({
        id: "position",
        label: "zib.receive-trailer.dialog.position.label",
        sheetTitle: "zib.receive-trailer.dialog.positions.label",
        items: values.positions,
        data: values.selectedPosition,
        required: true,
      }),
      catalogueSelect<Location>({
        id: "next-location",
        label: "zib.receive-trailer.dialog.nextLocation.label",
        items: bound([values.trailerLocations], (places) => places?.locations),
        description: "code",
        data: values.selectedNextLocation,
      }),
      ...additionalDataControls(values, answer?.additionalData),
    ]),
  });

const findTrailer = (values: Values): Action =>
  callbackAction(() => {
    // Read when the action runs, so it is the code just scanned. It is also the fallback: if the
    // answer names no trailer, { key } stands in for one, and an unknown trailer can be received
    // like a known one.
    const key = values.scannedTrailer.value ?? "";
    return runCommand({
      request: HandlingUnitApi.searchHandlingUnitTrailer({ key }),
      refused: { codeAbove: 299 },
      steps: (answer) => enterFor(values, answer?.trailers?.[0] ?? { key }),
    });
  });

// ---- What is known of it

/** What was entered stays until another trailer comes. */
const enterFor = (values: Values, trailer: HandlingUnit): Action => {
  // The old key has to be read before the steps replace it. Scanning TRL-1 twice gives the same
  // key, so the entries stay. NEW-1 after TRL-1 differs: the form is emptied first and filled
  // second, since the other way round would wipe the new data. On the first scan there is no old
  // key and nothing is emptied.
  const { scannedTrailer, enteredFor } = values;
  const before = enteredFor.value;
  return [
    setDialogValue(scannedTrailer, trailer.key),
    setDialogValue(enteredFor, trailer.key),
    before !== trailer.key && [before && emptyTrailerData(values), fillIn(values, trailer)],
  ];
};
/**
 * Fields that the trailer lacks are skipped and keep what they hold, which is why enterFor empties
 * the form beforehand. Type and next location come as codes, but the selects need whole catalogue
 * entries: "BOX" is looked up in trailerTypes and the entry found is set. A code that the
 * catalogue does not have sets undefined.
 */
const fillIn = (values: Values, trailer: HandlingUnit): Action => [
  trailer.position && setDialogValue(values.selectedPosition, trailer.position),
  trailer.trailerType &&
    conditionalAction([values.trailerTypes], (types) =>
      setDialogValue(
        values.selectedTrailerType,
        types?.find(({ code }) => code === trailer.trailerType),
      ),
    ),
  trailer.nextLocation &&
    conditionalAction([values.trailerLocations], (places) =>
      setDialogValue(
        values.selectedNextLocation,
        places?.locations?.find(({ code }) => code === trailer.nextLocation),
      ),
    ),
  conditionalAction([values.huAdditionalData], () =>
    does(() => setAdditionalDataValues(trailer.additionalData, values)),
  ),
];

/**
 * The definitions are read inside the callback, so they are those at the time of emptying, not
 * those at the time this list was built. The scanned code and enteredFor are left alone; the
 * callers see to them.
 */
const emptyTrailerData = (values: Values): Action => [
  setDialogValue(values.selectedNextLocation, undefined),
  setDialogValue(values.selectedPosition, undefined),
  setDialogValue(values.selectedTrailerType, undefined),
  callbackAction(() => resetFormAction(values, values.huAdditionalData.value?.additionalData)),
];

// ---- Taking it over

const receiveTrailer = (values: Values): Action =>
  callbackAction(() => {
    // Without definitions no additional data is sent at all, instead of an empty collection.
    const definitions = values.huAdditionalData.value?.additionalData;
    // The first attempt goes out with forceSetOnTerminal false, and "force" names the field that
    // the repeat turns to true. Cancelling the popover keeps the entries. Clearing enteredFor
    // among the steps matters: if it stayed, scanning the same trailer again would count as no
    // change, and the emptied form would not be filled.
    return repeatWithForce({
      request: HandlingUnitApi.receiveTrailer({
        key: values.scannedTrailer.value ?? "",
        request: {
          nextLocation: values.selectedNextLocation.value?.code,
          position: values.selectedPosition.value?.code ?? "",
          trailerType: values.selectedTrailerType.value?.code ?? "",
          additionalData: definitions && collectFields(values, definitions),
          forceSetOnTerminal: false,
        },
      }),
      force: "forceSetOnTerminal",
      popover: FinishTrailerReceivePopover,
      steps: [
        emptyTrailerData(values),
        setDialogValue(values.scannedTrailer, undefined),
        setDialogValue(values.enteredFor, undefined),
        showToast({ message: "zib.receive-trailer.dialog.success.message" }),
        returnToDialog(),
      ],
    });
  });

/**
 * Both the message and the action to repeat come from repeatWithForce. Cancelling sends nothing,
 * so the user can correct the entries and try again.
 */
const FinishTrailerReceivePopover = (
  _: DialogValues<object>,
  { message, repeat }: WarningParameters,
): PopoverView =>
  popoverView({
    id: "finish-trailer-receive-popover",
    resizable: false,
    header: { title: "zib.trailer-receive.dialog.finish-job-popover", description: message },
    footer: actionBar({
      id: "action-bar",
      actions: [
        {
          id: "cancel-trailer-receive",
          label: "zib.trailer-receive.dialog.cancel.button.label",
          action: cancelPopover(),
        },
        {
          id: "trailer-receive",
          label: "zib.trailer-receive.dialog.receive.button.label",
          primary: true,
          action: repeat,
        },
      ],
    }),
  });
