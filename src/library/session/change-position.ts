import {
  type Action,
  actionBar,
  bound,
  type DataModel,
  type Dialog,
  type DialogValues,
  dialogView,
  outputField,
  requestModel,
  runRequest,
  whileMissing,
} from "#platform";
import type { Position } from "#services/master-data/positions.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { ResourceInformation } from "#services/resources/resources.ts";
import { formatDisplayName } from "../formatters.ts";
import { positionSelect } from "../selects.ts";

interface ChangePositionValues {
  resourceInformation?: ResourceInformation | null;
  positions?: Position[];
  selectedNewPosition?: Position;
}

/** Tells the backend that the resource stands somewhere else. `next` follows when it has taken that. */
export const changePositionDialog =
  (next: (position: DataModel<Position | undefined>) => Action): Dialog<object> =>
  (values: DialogValues<ChangePositionValues>) => {
    values.resourceInformation = requestModel(ResourceApi.getResourceInformation({}));
    values.positions = requestModel(ResourceApi.getLoginPositions({}));
    const { selectedNewPosition } = values;

    return dialogView({
      id: "change-position-dialog",
      header: { title: "zib.dialog.changePosition.title" },
      reads: [values.resourceInformation, whileMissing(values.positions)],
      content: [
        outputField({
          id: "current-position",
          label: "zib.yourPosition",
          value: bound([values.resourceInformation], (information) =>
            formatDisplayName(information?.lastPosition),
          ),
        }),
        positionSelect({
          id: "new-position",
          label: "zib.newPosition",
          items: values.positions,
          data: selectedNewPosition,
          required: true,
        }),
      ],
      footer: actionBar({
        id: "change-position-actionbar",
        actions: [
          {
            id: "change-position-button",
            label: "zib.dialog.changePosition.button",
            primary: true,
            isEnabled: selectedNewPosition,
            action: runRequest({
              request: ResourceApi.setContext({
                contextRequest: { position: selectedNewPosition.member("code") },
              }),
              onSuccess: next(selectedNewPosition),
            }),
          },
        ],
      }),
    });
  };
