// An inspector walks along a train: he chooses it, looks at one railcar after the other, and finishes.
import {
  type Action,
  actionBar,
  type ButtonOptions,
  bound,
  callbackAction,
  type Dialog,
  type DialogValues,
  type DialogView,
  dialogView,
  type Nothing,
  observe,
  oneByOne,
  openDialog,
  requestModel,
  runRequest,
  setDialogValue,
  showToast,
  type TextSource,
  text,
  titledSection,
  whileMissing,
} from "#platform";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { Position } from "#services/master-data/positions.ts";
import { TrainInspectionApi } from "#services/trains/train-inspection-api.ts";
import type { TrainInspection } from "#services/trains/train-inspections.ts";
import { VisitApi } from "#services/visits/visit-api.ts";
import type { Visit } from "#services/visits/visits.ts";
import { type CreatingValues, creatingButton } from "../creating-button.ts";
import { formatDisplayName } from "../formatters.ts";
import { catalogueSelect } from "../selects.ts";
import { checkUnanswered, type Inspection } from "./inspection.ts";

// ---- Which train

export interface TrainInspectionLoginValues extends CreatingValues {
  /**
   * The answer wraps its positions in an object, so the select has to unwrap it; the trains come
   * as a plain list.
   */
  tracks?: { positions: Position[] };
  trains?: Visit[];
  /**
   * At most one of the two selections remains set, as the observers in the login dialog clear the
   * other one.
   */
  selectedTrack?: Position | null;
  selectedTrain?: Visit | null;
}
/** Chosen by the track that it stands on, or by its visit. */
export interface TrainInspectionParameters {
  /**
   * The answer of the server when the inspection started. Next to it, start fills selectedTrack or
   * selectedTrain, not both, and inspectionTitle builds the title from that.
   */
  traininspection: TrainInspection;
  selectedTrack?: Position;
  /** As the user knows it. */
  selectedTrain?: string;
}

/**
 * Lets the user choose a track or a train and starts the inspection for it. The button is enabled
 * once either is chosen. Its callback reads both selections when pressed, so it sends the latest
 * choice and not the one from when the dialog was built.
 */
export function trainInspectionLoginDialog(
  values: DialogValues<TrainInspectionLoginValues>,
  TrainInspectionDialog: Dialog<TrainInspectionParameters>,
): DialogView {
  const { selectedTrack, selectedTrain } = values;
  // Both requests are set before the view is built, because reads and the selects take their
  // models from values.
  values.tracks = requestModel(MasterDataApi.getPositionByType({ positionType: "Railtrack" }));
  values.trains = requestModel(VisitApi.getVisits({ transportMeans: "TRAIN" }));
  // The check for a value keeps the two observers from undoing each other. Say track T is chosen
  // and then train V: the second observer clears the track, the first one then sees undefined and
  // does nothing, and V stays. Without the check, clearing one would clear the other as well.
  observe([selectedTrack], (track) => track && setDialogValue(selectedTrain, undefined));
  observe([selectedTrain], (train) => train && setDialogValue(selectedTrack, undefined));
  return dialogView({
    id: "train-inspection-login-dialog",
    header: { title: "zib.train-inspection-login-dialog.title" },
    reads: [values.trains, whileMissing(values.tracks)],
    readonly: values.unanswered,
    content: titledSection({
      id: "train-inspection-login-content",
      content: [
        catalogueSelect({
          id: "track",
          label: "zib.train-inspection-login-dialog.track.label",
          items: bound([values.tracks], (answer) => answer?.positions),
          data: selectedTrack,
        }),
        catalogueSelect({
          id: "train",
          label: "zib.train-inspection-login-dialog.train.label",
          items: values.trains,
          data: selectedTrain,
        }),
      ],
    }),
    footer: actionBar({
      id: "start-inspection-action-bar",
      actions: [
        creatingButton(values, {
          id: "start-inspection",
          label: "zib.train-inspection-login.start-inspection.label",
          primary: true,
          isEnabled: bound([selectedTrack, selectedTrain], (track, train) => track || train),
          create: callbackAction(() =>
            start(selectedTrack.value, selectedTrain.value, TrainInspectionDialog),
          ),
        }),
      ],
    }),
  });
}

/**
 * A track goes before a train: with a track only its code is sent, otherwise the key of the train.
 * A falsy train becomes undefined, as the request takes no other empty value from here.
 */
const start = (
  track: Position | Nothing,
  train: Visit | Nothing,
  dialog: Dialog<TrainInspectionParameters>,
): Action =>
  runRequest({
    request: TrainInspectionApi.startInspection({
      request: track ? { track: track.code } : { train: train ? train.key : undefined },
    }),
    // The inspection opens as the new root, so the login dialog is replaced. The track is passed
    // on as an object and formatted by inspectionTitle, while the train is formatted here already.
    onSuccess: (traininspection) =>
      openDialog({
        dialog,
        transition: "root",
        parameter: track
          ? { traininspection, selectedTrack: track }
          : { traininspection, selectedTrain: formatDisplayName(train || undefined) },
      }),
  });

// ---- The inspection

export interface TrainInspectionValues {
  /**
   * Optional, because the values of a dialog exist before an inspection has been put into them.
   */
  traininspection?: TrainInspection;
}

/**
 * A track is formatted here, a train's name is used as it comes. With neither, the falsy
 * selectedTrain itself is returned and there is no title text.
 */
export const inspectionTitle = ({
  selectedTrack,
  selectedTrain,
}: TrainInspectionParameters): TextSource =>
  selectedTrack
    ? text("zib.train-inspection.track.title", formatDisplayName(selectedTrack))
    : selectedTrain && text("zib.train-inspection.train.title", selectedTrain);

/** Both ways out lead back to the choice of a train. */
const endOfInspection = (
  traininspection: Inspection,
  LoginDialog: Dialog<object>,
  how: {
    /**
     * Typed by finishInspection, so any other command must accept the same call with a key and fit
     * its result. The key is read when the callback runs, and an inspection must be there by then.
     */
    command: typeof TrainInspectionApi.finishInspection;
    /**
     * A prefix that must end with a dot: title, message, ok and cancel are appended to it, and all
     * four texts have to exist.
     */
    question: string;
    /**
     * The message shown after the command succeeded, once the choice of a train has been opened.
     */
    done: string;
    /**
     * Changes three things: unanswered units are not checked before the command, the confirmation
     * is marked as destructive, and no message about unsaved findings is set for a failure.
     */
    destructive?: boolean;
  },
): Action =>
  oneByOne(
    traininspection,
    callbackAction(() => [
      !how.destructive && checkUnanswered(traininspection),
      runRequest({
        request: how.command({ key: traininspection.value!.key }),
        onSuccess: [
          openDialog({ dialog: LoginDialog, transition: "root" }),
          showToast({ message: how.done }),
        ],
      }),
    ]),
    {
      confirmation: {
        title: `${how.question}title`,
        message: `${how.question}message`,
        confirmLabel: `${how.question}ok`,
        cancelLabel: `${how.question}cancel`,
        destructive: how.destructive,
      },
      // What could not be saved can't be added afterwards. Who cancels wants none of it.
      whenFailed: how.destructive
        ? undefined
        : showToast({ message: "zib.train-inspection.not-all-saved", type: "ERROR" }),
    },
  );

/**
 * Leaves destructive out, so checkUnanswered comes first in the list of actions, ahead of the
 * request that finishes the inspection. If saving failed, the user is told that not everything was
 * saved.
 */
export const finishInspection = (
  traininspection: Inspection,
  LoginDialog: Dialog<object>,
): ButtonOptions => ({
  id: "finish-inspection",
  label: "zib.train-inspection-login.finish-inspection.label",
  primary: true,
  action: endOfInspection(traininspection, LoginDialog, {
    command: TrainInspectionApi.finishInspection,
    question: "zib.train-inspection.confirm-inspection.",
    done: "zib.train-inspection-finish.success.label",
  }),
});

/**
 * Takes the same way as finishing, with destructive set both on the button and for
 * endOfInspection. The second is the one that skips the check, so it must not be dropped as a mere
 * matter of looks.
 */
export const cancelInspection = (
  traininspection: Inspection,
  LoginDialog: Dialog<object>,
): ButtonOptions => ({
  id: "cancel-inspection",
  label: "zib.train-inspection.cancel-inspection.label",
  destructive: true,
  action: endOfInspection(traininspection, LoginDialog, {
    command: TrainInspectionApi.cancelInspection,
    question: "zib.train-inspection.cancel-inspection.",
    done: "zib.train-inspection-cancel.success.label",
    destructive: true,
  }),
});
