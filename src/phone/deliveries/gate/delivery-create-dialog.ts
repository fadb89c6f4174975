import {
  additionalDataControls,
  additionalValidity,
  collectFields,
} from "#library/additional-data.ts";
import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import { catalogueSelect } from "#library/selects.ts";
import {
  actionBar,
  bound,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  heading,
  observe,
  observeActive,
  openDialog,
  reloadDialogValue,
  requestModel,
  runRequest,
  setDialogValue,
  whileMissing,
} from "#platform";
import type { AdditionalDataDefinition, CodeAndName, Organization } from "#services/basics.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import { EntryExitDeliveriesDialog } from "../../openers.ts";

interface DeliveryCreateValues extends CreatingValues {
  relations?: CodeAndName[];
  carriers?: Organization[];
  additionalData?: AdditionalDataDefinition[];
  relation?: CodeAndName | null;
  carrier?: Organization | null;
  relationValid?: boolean;
  carrierValid?: boolean;
}

const offers = (carriers: readonly Organization[] | undefined, chosen: Organization) =>
  !!carriers?.some(({ code }) => code === chosen.code);

/** For a truck that nobody has planned. */
export function DeliveryCreateDialog(values: DialogValues<DeliveryCreateValues>): DialogView {
  const { relations, carriers, additionalData, relation, carrier } = values;
  const { relationValid, carrierValid } = values;
  values.relations = requestModel(DeliveryApi.getRelations({}));
  values.carriers = requestModel(
    DeliveryApi.getCarriers({ relation: bound([relation], (chosen) => chosen?.code ?? null) }),
    { dependsOn: [relation] },
  );
  values.additionalData = requestModel(DeliveryApi.getDeliveryCreateAdditionalData({}));
  observeActive([relation], () => reloadDialogValue(additionalData));
  observe([carriers], (offered) => {
    const chosen = carrier.value;
    return offered && chosen && !offers(offered, chosen) && setDialogValue(carrier, null);
  });

  const create = creatingButton(values, {
    id: "create",
    label: "zib.delivery-create.create.button.label",
    primary: true,
    isEnabled: bound([additionalData], (definitions) =>
      bound(
        [
          carriers,
          carrier,
          relationValid,
          carrierValid,
          ...(definitions ?? [])
            .filter(({ mandatory }) => mandatory)
            .map(({ key }) => additionalValidity(values, key)),
        ],
        // A carrier of the relation before stays chosen until the new ones have come.
        (offered, chosen, ...valid) =>
          !!definitions && !!chosen && offers(offered, chosen) && valid.every(Boolean),
      ),
    ),
    create: conditionalAction(
      [relation, carrier, additionalData],
      (from, by, definitions) =>
        from &&
        by &&
        runRequest({
          request: DeliveryApi.deliveryCreate({
            createDeliveryRequest: {
              relation: from.code,
              carrier: by.code,
              additionalDataValues: collectFields(values, definitions),
            },
          }),
          onSuccess: openDialog({
            dialog: EntryExitDeliveriesDialog,
            transition: "root",
            userFeedback: {
              message: "zib.delivery-create.create-action.button.toast.success",
            },
          }),
        }),
    ),
  });

  return dialogView({
    id: "delivery-create-dialog",
    readonly: values.unanswered,
    reads: [relations, carriers, additionalData].map(whileMissing),
    header: { title: "zib.delivery-create.header.title" },
    content: bound([additionalData], (definitions) => [
      heading({
        id: "delivery-create-label",
        text: "zib.delivery-create.create-label.value",
        style: "form-header",
      }),
      catalogueSelect<CodeAndName>({
        id: "relation",
        label: "zib.delivery-create.relation.select.label",
        items: relations,
        data: relation,
        required: true,
        isValid: relationValid,
      }),
      catalogueSelect<Organization>({
        id: "carrier",
        label: "zib.delivery-create.carrier.select.label",
        items: carriers,
        data: carrier,
        required: true,
        isValid: carrierValid,
      }),
      ...additionalDataControls(values, definitions),
    ]),
    footer: actionBar({ id: "create-delivery-action-bar", actions: [create] }),
  });
}
