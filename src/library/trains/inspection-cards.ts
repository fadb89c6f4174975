// One card for each railcar, and for each container that it carries: how it was found, and what can be said of it.
import {
  type Action,
  actionSheet,
  type ButtonOptions,
  badge,
  bound,
  button,
  type Control,
  confirmation,
  type Glyph,
  hasAccessRight,
  type Nothing,
  panel,
  roleAccessItemsModel,
  row,
  type TextSource,
} from "#platform";
import type { InspectionDamage, InspectionRailcar } from "#services/trains/train-inspections.ts";
import {
  findRailcar,
  formatInspected,
  type Inspected,
  type InspectedUnit,
  type Inspection,
  inspectionColor,
  removeRailcar,
  saveCheck,
} from "./inspection.ts";

/** How a build opens what has to be filled in. */
export interface InspectionSteps {
  /** Without a railcar, one is added. */
  changePosition(railcar?: InspectionRailcar): Action;
  /**
   * The inspected pair tells what is meant: the container if it names one, otherwise the railcar
   * itself.
   */
  editDamages(inspected: Inspected): Action;
  /**
   * Without a damage, a new one is entered; damageEntries calls it that way.
   */
  createDamage(inspected: Inspected, damage?: InspectionDamage): Action;
}

export interface InspectionCardOptions {
  inspected: Inspected;
  /**
   * A unit without the removed flag counts as present. The flag makes the card inactive and also
   * goes into its colour.
   */
  unit: InspectedUnit & { removed?: boolean };
  title: TextSource;
  icon?: Glyph;
  /** Without one it takes the whole line. */
  width?: string;
  content: Control[];
  /**
   * A caller can leave out a button by putting a falsy entry in its place; it is handed to the row
   * as it is, without a button being built.
   */
  buttons: (ButtonOptions | Nothing)[];
}
/**
 * The container falls back to the railcar, so the id is the container if there is one. A railcar
 * "A" gets the card "A", its container "B" the card "B", and the two stay apart although both name
 * railcar "A".
 */
export const inspectionCard = ({
  inspected: { railcar, container = railcar },
  unit,
  title,
  icon,
  width,
  content,
  buttons,
}: InspectionCardOptions): Control => {
  // Without a colour there is no badge either, so the number of damages and the sign disappear
  // with it.
  const color = inspectionColor(unit.inspectionStatus, unit.removed);
  // In the badge, two damages show as 2, while none show as an empty text instead of 0.
  return panel({
    id: container,
    width,
    inactive: unit.removed,
    header: {
      title,
      color,
      icon,
      badge:
        color &&
        badge({
          id: "badge",
          color,
          value: unit.damages?.length || "",
          icon: signOf(unit),
        }),
    },
    content,
    footer: row({ content: buttons.map((one) => one && button(one)) }),
  });
};
/**
 * Photos come before the status: a single picture on any of the damages gives "photo", even if the
 * unit is "checked" or "damaged". Any other status without pictures has no sign.
 */
function signOf({ damages, inspectionStatus }: InspectedUnit): Glyph | undefined {
  if (damages?.some(({ pictures }) => pictures?.length)) return "photo";
  return inspectionStatus === "checked"
    ? "check"
    : inspectionStatus === "damaged"
      ? "damage"
      : undefined;
}

// ---- What can be said of it

export const checkButton = (traininspection: Inspection, inspected: Inspected): ButtonOptions => ({
  label: "zib.ok",
  icon: "check",
  action: saveCheck(traininspection, inspected),
});

/**
 * A container offers only the two damage entries. A railcar can also be removed or given another
 * position, which needs the inspection as well.
 */
export const problemButton = (
  traininspection: Inspection,
  inspected: Inspected,
  steps: InspectionSteps,
): ButtonOptions => ({
  label: "zib.train-inspection.options.label",
  icon: "warning",
  action: actionSheet({
    title: formatInspected(inspected),
    entries: inspected.container
      ? damageEntries("zib.train-inspection-container-options.", inspected, steps)
      : railcarEntries(traininspection, inspected, steps),
  }),
});

/**
 * Bound to the rights and to the inspection, so the entries follow both. The railcar for
 * change-position is looked up in the current train, which gives the step its present slot and not
 * the one it had when the card was built.
 */
const railcarEntries = (
  traininspection: Inspection,
  inspected: Inspected,
  steps: InspectionSteps,
) => {
  const options = "zib.train-inspection-railcar-options.";
  // Without the right to remove, the first entry is a falsy value and the others stay as they are.
  return bound([roleAccessItemsModel(), traininspection], (rights, train) => [
    hasAccessRight(rights, "ZIB.TRAIN_INSPECTION.REMOVE_RAILCAR") && {
      id: "remove",
      label: `${options}remove.label`,
      destructive: true,
      action: confirmation({
        title: `${options}remove.title`,
        message: formatInspected(inspected),
        confirmLabel: `${options}remove.ok`,
        cancelLabel: `${options}remove.cancel`,
        destructive: true,
        onSuccess: removeRailcar(traininspection, inspected.railcar),
      }),
    },
    {
      id: "change-position",
      label: `${options}change-position.label`,
      action: steps.changePosition(findRailcar(train, inspected.railcar)),
    },
    ...damageEntries(options, inspected, steps),
  ]);
};
/**
 * The options prefix must end with a dot, and both labels must exist below each prefix in use. For
 * a container the first one is "zib.train-inspection-container-options.edit-damage.label".
 */
const damageEntries = (
  options: string,
  inspected: Inspected,
  steps: InspectionSteps,
): ButtonOptions[] => [
  {
    id: "edit-damage",
    label: `${options}edit-damage.label`,
    action: steps.editDamages(inspected),
  },
  {
    id: "create-damage",
    label: `${options}create-damage.label`,
    primary: true,
    action: steps.createDamage(inspected),
  },
];

/**
 * Uses the same step as a change of position. The railcar has to be passed, because the step takes
 * a call without one as adding a new railcar.
 */
export const putBackButton = (
  railcar: InspectionRailcar,
  { changePosition }: InspectionSteps,
): ButtonOptions => ({
  label: "zib.train-inspection.put-back.label",
  action: changePosition(railcar),
});

/**
 * Calls the step without a railcar, which is what makes it add one.
 */
export const addRailcarEntry = (steps: InspectionSteps): ButtonOptions => ({
  id: "add-railcar",
  label: "zib.train-inspection.add-railcar.label",
  action: steps.changePosition(),
});
