import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import { displayVin } from "#library/formatters.ts";
import { catalogueSelect } from "#library/selects.ts";
import {
  actionBar,
  bound,
  closeDialog,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  requestModel,
  runRequest,
  showToast,
  textInput,
  whileMissing,
} from "#platform";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit, HoldType } from "#services/units/handling-units.ts";

interface CreateHoldValues extends CreatingValues {
  holdTypesResponse?: { holdTypes: HoldType[] };
  selectedHoldType?: HoldType;
  isHoldTypeValid?: boolean;
  remark?: string;
}

/** Keeps a vehicle from going on. */
export function CreateHoldDialog(
  values: DialogValues<CreateHoldValues>,
  { handlingUnit }: { handlingUnit: HandlingUnit },
): DialogView {
  const { selectedHoldType, isHoldTypeValid, remark } = values;
  values.holdTypesResponse = requestModel(MasterDataApi.getHoldTypes({}));
  return dialogView({
    id: "create-hold-dialog",
    header: { title: "zib.create-hold-dialog.title", subTitle: displayVin(handlingUnit) },
    readonly: values.unanswered,
    reads: [whileMissing(values.holdTypesResponse)],
    content: [
      catalogueSelect<HoldType>({
        id: "hold-type",
        label: "zib.create-hold-dialog.hold-type.label",
        items: bound([values.holdTypesResponse], (answer) => answer?.holdTypes),
        data: selectedHoldType,
        required: true,
        isValid: isHoldTypeValid,
      }),
      textInput({ id: "remark", label: "zib.create-hold-dialog.remark.label", data: remark }),
    ],
    footer: actionBar({
      id: "create-hold-action-bar",
      actions: [
        creatingButton(values, {
          id: "create-hold-create",
          label: "zib.create-hold-dialog.create-hold.button.label",
          primary: true,
          isEnabled: isHoldTypeValid,
          create: conditionalAction(
            [selectedHoldType],
            (type) =>
              type &&
              runRequest({
                request: HandlingUnitApi.createHold({
                  hukey: handlingUnit.key,
                  request: { hold: { key: "", type, remark } },
                }),
                onSuccess: [
                  closeDialog(),
                  showToast({ message: "zib.create-hold-dialog.create-hold.toast.success" }),
                ],
              }),
          ),
        }),
      ],
    }),
  });
}
