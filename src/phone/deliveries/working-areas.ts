import {
  bound,
  button,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  groupedSelect,
  observe,
  openStartDialog,
  requestModel,
  runRequest,
  setDialogValue,
  userValue,
} from "#platform";
import type { WorkingArea } from "#services/deliveries/deliveries.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";

/** Those that the user has chosen on this device: of another one the backend knows others. */
export const selectedWorkingAreas = (): DataModel<WorkingArea[]> =>
  userValue<WorkingArea[]>("selectedWorkingAreas", []);

/** Which loading sites the user looks after: their deliveries come first. */
export function SelectWorkingAreasDialog(
  values: DialogValues<{ workingAreas?: WorkingArea[]; selectedWorkingAreas: WorkingArea[] }>,
): DialogView {
  const { workingAreas } = values;
  const selected = selectedWorkingAreas();
  values.workingAreas = requestModel(DeliveryApi.getWorkingAreas({}));
  values.selectedWorkingAreas = selected;
  // One that the office has closed meanwhile is not offered here, so that nobody could give it up.
  observe([workingAreas], (areas) =>
    setDialogValue(
      selected,
      selected.value.filter(({ code }) => !areas || areas.some((area) => area.code === code)),
    ),
  );
  return dialogView({
    id: "select-working-areas-dialog",
    header: {
      title: "zib.workingAreas",
      right: button({
        id: "select-working-areas",
        label: "zib.save",
        action: runRequest({
          request: DeliveryApi.selectWorkingAreas({
            workingAreas: {
              areas: bound([selected], (chosen) => chosen.map(({ code }) => code)),
            },
          }),
          onSuccess: openStartDialog(),
        }),
      }),
    },
    reads: [workingAreas],
    content: groupedSelect<WorkingArea>({
      id: "working-areas",
      items: workingAreas,
      title: "name",
      group: ({ group }) => group,
      data: selected,
    }),
  });
}
