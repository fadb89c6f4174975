// The phone's train inspection: a card for each railcar, followed by those of its containers.
import { formatContainerCode, formatRailcarCode } from "#library/formatters.ts";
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
  closeDialog,
  type DialogValues,
  type DialogView,
  dialogView,
  hasAccessRight,
  list,
  openDialog,
  paragraph,
  roleAccessItemsModel,
  text,
} from "#platform";
import type { InspectionContainer, InspectionRailcar } from "#services/trains/train-inspections.ts";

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
    header: {
      title: inspectionTitle(parameters),
      contextMenu: bound([roleAccessItemsModel()], (rights) => ({
        actions: [
          cancelInspection(traininspection, TrainInspectionLoginDialog),
          hasAccessRight(rights, "ZIB.TRAIN_INSPECTION.ADD_RAILCAR") && addRailcarEntry(steps),
        ],
      })),
    },
    content: list({
      id: "railcars",
      boxes: true,
      data: bound([traininspection], (train) => train && (train.railcars ?? []).flatMap(cardsOf)),
      listItem: ({ railcar, container }) =>
        container
          ? makeContainerCard(traininspection, railcar, container, steps)
          : makeRailcarCard(traininspection, railcar, steps),
    }),
    footer: actionBar({
      id: "start-inspection-action-bar",
      actions: [finishInspection(traininspection, TrainInspectionLoginDialog)],
    }),
  });
}

interface InspectionCard {
  code: string;
  railcar: InspectionRailcar;
  container?: InspectionContainer;
}
/** What a removed railcar carries is gone with it. */
const cardsOf = (railcar: InspectionRailcar): InspectionCard[] => [
  { code: railcar.code, railcar },
  ...(railcar.removed ? [] : (railcar.containers ?? [])).map((container) => ({
    code: container.code,
    railcar,
    container,
  })),
];

function makeRailcarCard(
  traininspection: Inspection,
  railcar: InspectionRailcar,
  steps: InspectionSteps,
): Control {
  const { code, slot, unNumber, removed, containers } = railcar;
  const inspected: Inspected = { railcar: code };
  return inspectionCard({
    inspected,
    unit: railcar,
    title: formatRailcarCode(code),
    content: [
      paragraph({
        id: "railcar-number",
        text: removed ? "-" : text("zib.train-inspection.card.title", slot),
      }),
      captionText({ id: "un-number", text: unNumber || "-" }),
      captionText({
        id: "container-count",
        hidden: !removed || !containers?.length,
        text: text("zib.train-inspection.container-count", containers?.length),
      }),
    ],
    buttons: removed
      ? [{ ...putBackButton(railcar, steps), id: `${code}-undo` }]
      : [
          { ...checkButton(traininspection, inspected), id: `${code}-check` },
          { ...problemButton(traininspection, inspected, steps), id: `${code}-error` },
        ],
  });
}

function makeContainerCard(
  traininspection: Inspection,
  { code: railcar, slot }: InspectionRailcar,
  container: InspectionContainer,
  steps: InspectionSteps,
): Control {
  const { code, unNumber } = container;
  const inspected: Inspected = { railcar, container: code };
  return inspectionCard({
    inspected,
    unit: container,
    title: formatContainerCode(code),
    icon: "container",
    content: [
      paragraph({ id: "container", text: text("zib.train-inspection.card.container", slot) }),
      captionText({ id: "un-number", text: unNumber || "-" }),
    ],
    buttons: [
      { ...checkButton(traininspection, inspected), id: `${code}-check` },
      { ...problemButton(traininspection, inspected, steps), id: `${code}-error` },
    ],
  });
}

// ---- What has to be filled in

const stepsOf = (traininspection: Inspection): InspectionSteps => ({
  changePosition: (railcar) =>
    openDialog({
      dialog: ChangeRailcarPositionDialog,
      transition: "modal",
      parameter: { traininspection, railcar },
    }),
  editDamages: (inspected) =>
    openDialog({
      dialog: EditDamagesDialog,
      transition: "modal",
      parameter: { traininspection, inspected },
    }),
  createDamage: (inspected, damage) =>
    openDialog({
      dialog: CreateDamageDialog,
      transition: "modal",
      parameter: { traininspection, inspected, damage },
    }),
});

const close = closeDialog({ closeModalSession: true });
const pageView = (
  id: string,
  { title, about, reads, content, action }: InspectionPage,
  actionBarId?: string,
): DialogView =>
  dialogView({
    id,
    header: { title, subTitle: about },
    reads,
    content,
    footer: action && actionBar({ id: actionBarId, actions: [action] }),
  });

function ChangeRailcarPositionDialog(
  values: DialogValues<RailcarPlaceValues>,
  parameters: RailcarPlaceParameters,
): DialogView {
  return pageView(
    "change-railcar-position-dialog",
    railcarPlacePage(values, parameters, close),
    "change-railcar-position-actionbar",
  );
}

function CreateDamageDialog(
  values: DialogValues<InspectionDamageValues>,
  parameters: InspectionDamageParameters,
): DialogView {
  const isContainer = parameters.inspected.container;
  return pageView(
    isContainer ? "create-container-damage-dialog" : "change-railcar-position-dialog",
    inspectionDamagePage(values, parameters, close),
    isContainer ? "create-container-damage-actionbar" : "change-railcar-position-actionbar",
  );
}

function EditDamagesDialog(_: object, parameters: InspectedParameters): DialogView {
  const { traininspection, inspected } = parameters;
  return pageView(
    inspected.container ? "edit-container-damages-dialog" : "edit-railcar-damages-dialog",
    inspectionDamagesPage(parameters, (damage) => [
      close,
      stepsOf(traininspection).createDamage(inspected, damage),
    ]),
  );
}
