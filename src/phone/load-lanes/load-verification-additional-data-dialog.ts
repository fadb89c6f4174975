import {
  additionalDataControls,
  additionalValidity,
  collectFields,
  initAdditionalDataValues,
  setAdditionalDataValues,
} from "#library/additional-data.ts";
import { displayNameOf, displayVin } from "#library/formatters.ts";
import {
  type Action,
  actionBar,
  type BackendRequest,
  bound,
  callbackAction,
  closeDialog,
  commandSeries,
  type DialogValues,
  type DialogView,
  dialogView,
  globalValues,
  runRequest,
  setGlobalValues,
} from "#platform";
import type { AdditionalDataDefinition } from "#services/basics.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { LoadVerificationApi } from "#services/visits/load-verification-api.ts";

declare module "#platform/dialogs/global-values.ts" {
  interface GlobalValues {
    /** What has to be told of each vehicle on a load lane. */
    loadVerificationHuAdditionalInformation?: AdditionalDataDefinition[];
  }
}

export const loadFieldsOfVerification: Action = runRequest({
  request: LoadVerificationApi.getHandlingUnitAdditionalInfoForLoadVerification({}),
  onSuccess: (answer) =>
    setGlobalValues({ loadVerificationHuAdditionalInformation: answer?.additionalInformation }),
});

export interface VehicleDataParameters {
  selectedHandlingUnit: HandlingUnit;
  /** Follows once the vehicle's data are stored. */
  verification: BackendRequest<void>;
  onVerified: Action;
}

/** The vehicle counts as found once its data are told. */
export function LoadVerificationAdditionalDataDialog(
  values: DialogValues<object>,
  { selectedHandlingUnit: unit, verification, onVerified }: VehicleDataParameters,
): DialogView {
  const definitions = globalValues.loadVerificationHuAdditionalInformation.value ?? [];
  initAdditionalDataValues(definitions, values);
  setAdditionalDataValues(
    unit.additionalData?.filter(({ key }) => definitions.some((one) => one.key === key)),
    values,
  );
  const mandatory = definitions.filter((one) => one.mandatory);
  return dialogView({
    id: "load-verification-additional-data-dialog",
    header: {
      title: "zib.load-verification-dialog-additional-data.title",
      subTitle: displayVin(displayNameOf(unit)),
    },
    content: additionalDataControls(values, definitions),
    footer: actionBar({
      id: "aditional-data-action-bar",
      actions: [
        {
          id: "update-handling-unit",
          label: "zib.load-verification-dialog-additional-data.update-handling-unit.button.label",
          primary: true,
          isEnabled: bound(
            mandatory.map(({ key }) => additionalValidity(values, key)),
            (...areValid) => areValid.every(Boolean),
          ),
          action: callbackAction(() =>
            commandSeries([updateOf(unit, values, definitions), verification], {
              onSuccess: [onVerified, closeDialog({ closeModalSession: true })],
            }),
          ),
        },
      ],
    }),
  });
}

/** What the form does not ask for stays as it is. */
function updateOf(unit: HandlingUnit, values: object, definitions: AdditionalDataDefinition[]) {
  const others = (unit.additionalData ?? []).filter(
    ({ key }) => !definitions.some((one) => one.key === key),
  );
  return HandlingUnitApi.updateHandlingUnit({
    key: unit.key,
    request: {
      handlingUnit: { ...unit, additionalData: [...others, ...collectFields(values, definitions)] },
    },
  });
}
