import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import { positionSelect } from "#library/selects.ts";
import {
  actionBar,
  bound,
  type DialogValues,
  type DialogView,
  dialogView,
  openDialog,
  requestModel,
  runRequest,
  showToast,
  textInput,
  whileMissing,
} from "#platform";
import type { Position } from "#services/master-data/positions.ts";
import { ShuttleApi } from "#services/shuttle-api.ts";
import { ShuttleMenuDialog } from "../openers.ts";

interface StartShuttleValues extends CreatingValues {
  shuttleName?: string | null;
  hasName?: boolean;
  startPositions?: { positions: Position[] };
  startPosition?: Position | null;
  hasPosition?: boolean;
}

/** The user names the shuttle himself. */
export function StartShuttleDialog(values: DialogValues<StartShuttleValues>): DialogView {
  const { shuttleName, startPosition, hasName, hasPosition } = values;
  values.startPositions = requestModel(ShuttleApi.getShuttleStartPositions({}));
  const name = bound([shuttleName], (typed) => typed?.trim() ?? "");
  return dialogView({
    id: "start-shuttle-dialog",
    header: { title: "zib.dialog.start-shuttle.title" },
    reads: [whileMissing(values.startPositions)],
    readonly: values.unanswered,
    content: [
      textInput({
        id: "shuttle-name",
        label: "zib.shuttle.shuttle-name",
        data: shuttleName,
        required: true,
        validate: (typed) => !!typed?.trim(),
        isValid: hasName,
      }),
      positionSelect({
        id: "start-position",
        label: "zib.shuttle.start-position",
        items: values.startPositions.member("positions"),
        data: startPosition,
        required: true,
        isValid: hasPosition,
      }),
    ],
    footer: actionBar({
      actions: [
        creatingButton(values, {
          id: "start-shuttle",
          label: "zib.shuttle.start-shuttle",
          primary: true,
          isEnabled: bound([hasName, hasPosition], (named, placed) => named && placed),
          create: runRequest({
            request: ShuttleApi.startShuttle({
              shuttleRequest: { position: startPosition.member("code"), shuttle: name },
            }),
            onSuccess: [
              openDialog({ dialog: ShuttleMenuDialog, transition: "root" }),
              showToast({ message: "zib.shuttle.created" }),
            ],
          }),
        }),
      ],
    }),
  });
}
