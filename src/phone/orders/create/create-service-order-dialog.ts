import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import { catalogueSelect } from "#library/selects.ts";
import {
  type Action,
  actionBar,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  observe,
  openDialog,
  requestModel,
  runRequest,
  setDialogValue,
  showToast,
  whileMissing,
} from "#platform";
import type { CodeAndName } from "#services/basics.ts";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import { type AssignmentKey, ServiceOrderApi } from "#services/orders/service-order-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { OrderDetailDialog } from "../../openers.ts";
import { goToWorkHome } from "../../routing.ts";
import { backToUnit } from "./save-bar.ts";

/** A service that the user has found necessary on the spot, and does himself. */
export type ServiceUseCase = "ADHOC_SERVICE_ORDER_HANDLING";

interface ServiceOrderValues extends CreatingValues {
  services?: CodeAndName[];
  selectedService?: CodeAndName | null;
}

export function CreateServiceOrderDialog(
  values: DialogValues<ServiceOrderValues>,
  {
    selectedHandlingUnit,
    usecase,
  }: { selectedHandlingUnit?: HandlingUnit | null; usecase?: ServiceUseCase },
): DialogView {
  const { services, selectedService } = values;
  const vin = selectedHandlingUnit?.key;
  values.services = requestModel(MasterDataApi.getServices({ useCase: usecase }));
  observe([services], (all) => all?.length === 1 && setDialogValue(selectedService, all[0]));
  return dialogView({
    id: "create-service-order-dialog",
    header: { title: "zib.create-service-order-dialog.title", subTitle: vin },
    readonly: values.unanswered,
    reads: [whileMissing(services)],
    content: catalogueSelect<CodeAndName>({
      id: "service-type",
      label: "zib.create-service-order-dialog.service-type.label",
      items: services,
      data: selectedService,
      required: true,
    }),
    footer: actionBar({
      id: "create-service-order-actions",
      actions: [
        creatingButton(values, {
          id: "create",
          label: "zib.create-service-order-dialog.create.button",
          primary: true,
          isEnabled: selectedService,
          create: conditionalAction(
            [selectedService],
            (service) =>
              service &&
              runRequest({
                request: ServiceOrderApi.createServiceOrder({
                  useCase: usecase,
                  serviceOrderCreateRequest: { service, handlingUnit: vin },
                }),
                onSuccess: (answer) => (usecase ? begin(answer?.assignmentKeys) : created),
              }),
          ),
        }),
      ],
    }),
  });
}

const tellCreated = showToast({
  message: "zib.create-service-order-dialog.create.toast.success.message",
});
const created: Action = [backToUnit, tellCreated];
const begin = ([first]: readonly AssignmentKey[] = []): Action =>
  first?.assignmentKey
    ? openDialog({
        dialog: OrderDetailDialog,
        transition: "root",
        parameter: { orderKey: first.assignmentKey },
      })
    : [goToWorkHome, tellCreated]; // for somebody else
