// The tablet's train inspection: the railcars side by side, in the order of the train.
import { formatRailcarCode } from "#library/formatters.ts";
import type { Inspected, Inspection } from "#library/trains/inspection.ts";
import {
  addRailcarEntry,
  checkButton,
  type InspectionSteps,
  inspectionCard,
  problemButton,
  putBackButton,
} from "#library/trains/inspection-cards.ts";
import {
  cancelInspection,
  finishInspection,
  inspectionTitle,
  type TrainInspectionLoginValues,
  type TrainInspectionParameters,
  type TrainInspectionValues,
  trainInspectionLoginDialog,
} from "#library/trains/inspection-dialogs.ts";
import {
  type InspectedParameters,
  type InspectionDamageParameters,
  type InspectionDamageValues,
  type InspectionPage,
  inspectionDamagePage,
  inspectionDamagesPage,
  type RailcarPlaceParameters,
  type RailcarPlaceValues,
  railcarPlacePage,
} from "#library/trains/inspection-pages.ts";
import {
  actionBar,
  bound,
  type Control,
  captionText,
  closePopover,
  type DialogValues,
  type DialogView,
  dialogView,
  hasAccessRight,
  list,
  openPopover,
  type PopoverView,
  paragraph,
  popoverView,
  roleAccessItemsModel,
  text,
  titledSection,
} from "#platform";
import type { InspectionRailcar } from "#services/trains/train-inspections.ts";

export function TrainInspectionLoginDialog(
  values: DialogValues<TrainInspectionLoginValues>,
): DialogView {
  return trainInspectionLoginDialog(values, TrainInspectionDialog);
}

function TrainInspectionDialog(
  { traininspection }: DialogValues<TrainInspectionValues>,
  parameters: TrainInspectionParameters,
): DialogView {
  traininspection.value = parameters.traininspection;
  const steps = stepsOf(traininspection);
  return dialogView({
    id: "train-inspection-dialog",
    header: { title: inspectionTitle(parameters) },
    content: list({
      id: "railcars",
      boxes: true,
      data: traininspection.member("railcars"),
      listItem: (railcar) => makeCard(traininspection, railcar, steps),
    }),
    footer: actionBar({
      id: "start-inspection-action-bar",
      actions: bound([roleAccessItemsModel()], (rights) => [
        cancelInspection(traininspection, TrainInspectionLoginDialog),
        hasAccessRight(rights, "ZIB.TRAIN_INSPECTION.ADD_RAILCAR") && addRailcarEntry(steps),
        finishInspection(traininspection, TrainInspectionLoginDialog),
      ]),
    }),
  });
}

function makeCard(
  traininspection: Inspection,
  railcar: InspectionRailcar,
  steps: InspectionSteps,
): Control {
  const { code, slot, unNumber, removed } = railcar;
  const inspected: Inspected = { railcar: code };
  return inspectionCard({
    inspected,
    unit: railcar,
    title: removed ? "-" : text("zib.train-inspection.card.title", slot),
    width: "236px",
    content: [
      paragraph({ id: "railcar-number", text: formatRailcarCode(code) }),
      captionText({ id: "un-number", text: unNumber || "-" }),
    ],
    buttons: removed
      ? [{ ...putBackButton(railcar, steps), id: "undo" }]
      : // Two words would not fit side by side.
        [
          { ...checkButton(traininspection, inspected), id: "check", iconOnly: true },
          { ...problemButton(traininspection, inspected, steps), id: "error", iconOnly: true },
        ],
  });
}

// ---- What has to be filled in

const stepsOf = (traininspection: Inspection): InspectionSteps => ({
  changePosition: (railcar) =>
    openPopover({
      popover: ChangeRailcarPositionPopover,
      parameters: { traininspection, railcar },
    }),
  editDamages: (inspected) =>
    openPopover({
      popover: RailcarDamageListPopover,
      parameters: { traininspection, inspected },
    }),
  createDamage: (inspected, damage) =>
    openPopover({
      popover: CreateRailcarDamagePopover,
      parameters: { traininspection, inspected, damage },
    }),
});

const pageView = (
  id: string,
  contentId: string,
  { title, about, content, action }: InspectionPage,
): PopoverView =>
  popoverView({
    id,
    header: { title, description: about },
    content: titledSection({ id: contentId, content }),
    footer: action && actionBar({ id: "popover-action", actions: [action] }),
  });

function ChangeRailcarPositionPopover(
  values: DialogValues<RailcarPlaceValues>,
  parameters: RailcarPlaceParameters,
): PopoverView {
  return pageView(
    "railcar-options",
    "train-inspection-railcar-options-content",
    railcarPlacePage(values, parameters, closePopover()),
  );
}

function CreateRailcarDamagePopover(
  values: DialogValues<InspectionDamageValues>,
  parameters: InspectionDamageParameters,
): PopoverView {
  return pageView(
    "create-damage",
    "train-inspection-create-damage-content",
    inspectionDamagePage(values, parameters, closePopover()),
  );
}

function RailcarDamageListPopover(_: object, parameters: InspectedParameters): PopoverView {
  const { traininspection, inspected } = parameters;
  return pageView(
    "damage-list",
    "train-inspection-damage-list-content",
    inspectionDamagesPage(parameters, (damage) => [
      closePopover(),
      stepsOf(traininspection).createDamage(inspected, damage),
    ]),
  );
}
