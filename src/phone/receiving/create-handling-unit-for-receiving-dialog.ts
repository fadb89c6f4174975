import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import { compareStrings } from "#library/search.ts";
import {
  bound,
  button,
  callbackAction,
  closeDialog,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  observe,
  requestModel,
  runRequest,
  select,
  setDialogValue,
  textInput,
  whileMissing,
} from "#platform";
import { textOf } from "#platform/models/bound.ts";
import {
  type HandlingUnitTypesAnswer,
  MasterDataApi,
} from "#services/master-data/master-data-api.ts";
import type { Position } from "#services/master-data/positions.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit, HandlingUnitType } from "#services/units/handling-units.ts";

interface CreateHandlingUnitValues extends CreatingValues {
  handlingUnitTypesResponse?: HandlingUnitTypesAnswer;
  selectedCargoType?: HandlingUnitType | null;
  validCargoType?: boolean;
}

/** Nobody has announced it. Once it is created, its receiver goes on with it. */
export function CreateHandlingUnitForReceivingDialog(
  values: DialogValues<CreateHandlingUnitValues>,
  {
    position,
    scannedVin,
    selectedVin,
  }: {
    position?: Position;
    scannedVin: string;
    selectedVin: DataModel<HandlingUnit | null | undefined>;
  },
): DialogView {
  const { handlingUnitTypesResponse: types, selectedCargoType, validCargoType } = values;
  values.handlingUnitTypesResponse = requestModel(MasterDataApi.getHandlingUnitTypes({}));
  observe(
    [types],
    (answer) =>
      !selectedCargoType.value &&
      setDialogValue(selectedCargoType, answer?.defaultHandlingUnitType),
  );
  const typeText = (type: HandlingUnitType) => `zib.handlingUnitType.${type}`;
  return dialogView({
    id: "create-handlingunit-for-receiving-dialog",
    header: {
      title: "zib.dialog.createHandlingUnitForReceiving.title",
      right: button(
        creatingButton(values, {
          id: "create-handling-unit-action",
          label: "zib.finish",
          primary: true,
          isEnabled: bound([validCargoType], (isValid) => isValid !== false),
          create: callbackAction(
            () =>
              selectedCargoType.value &&
              runRequest({
                request: HandlingUnitApi.createHandlingUnit({
                  key: scannedVin,
                  request: { type: selectedCargoType.value, positionKey: position?.code ?? "" },
                }),
                onSuccess: (answer) => [
                  closeDialog({ closeModalSession: true }),
                  // Wherever the backend has put it: nobody has received it before.
                  setDialogValue(selectedVin, {
                    key: scannedVin,
                    ...answer?.handlingUnit,
                    handlingUnitStatus: "ANNOUNCED",
                  }),
                ],
              }),
          ),
        }),
      ),
    },
    reads: [whileMissing(types)],
    readonly: values.unanswered,
    content: [
      textInput({
        id: "handling-unit",
        label: "zib.cargoCode",
        preset: scannedVin,
        readonly: true,
      }),
      textInput({
        id: "receiving-position",
        label: "zib.currentReceivingPosition",
        preset: position?.name,
        readonly: true,
      }),
      select<HandlingUnitType>({
        id: "cargo-type",
        label: "zib.cargoType",
        items: bound([types], (answer) => answer?.handlingUnitTypes),
        title: typeText,
        sort: (one, other) => compareStrings(textOf(typeText(one)), textOf(typeText(other))),
        data: selectedCargoType,
        required: true,
        isValid: validCargoType,
      }),
    ],
  });
}
