import {
  accelerationModel,
  bound,
  type DialogValues,
  type DialogView,
  dialogView,
  emptyState,
  outputField,
} from "#platform";

const axes = ["x", "y", "z"] as const;

/** Shows a technician what the device's acceleration sensor feels, or that there is none. */
export const MotionDetectionTestDialog = (_values: DialogValues<object>): DialogView => {
  const acceleration = accelerationModel();
  return dialogView({
    id: "motion-detection-test-dialog",
    header: { title: "Motion Detection Test" },
    content: bound([acceleration], (felt) =>
      felt
        ? axes.map((axis) =>
            outputField({ id: axis, label: axis, value: `${felt[axis].toFixed(1)} m/s²` }),
          )
        : emptyState({ id: "no-motion", icon: "unknown", title: "bxl.motion.nothing" }),
    ),
  });
};
