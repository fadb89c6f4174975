import {
  additionalDataControls,
  collectFields,
  resetFormAction,
} from "#library/additional-data.ts";
import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import { formatDisplayName } from "#library/formatters.ts";
import { isBlankText } from "#library/search.ts";
import {
  type Action,
  actionBar,
  bound,
  type Control,
  callbackAction,
  column,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  outputField,
  requestModel,
  runRequest,
  scanInput,
  select,
  setDialogValue,
  showToast,
  tabView,
  textInput,
  textLabel,
  whileMissing,
} from "#platform";
import type { Organization } from "#services/basics.ts";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { Position } from "#services/master-data/positions.ts";
import { type AdditionalDataForCaptureTruckAnswer, TruckApi } from "#services/visits/truck-api.ts";

interface CaptureTruckValues extends CreatingValues {
  carriersResponse?: { organizations: Organization[] };
  loadLanesResponse?: { positions: Position[] };
  additionalDataResponse: AdditionalDataForCaptureTruckAnswer;
  selectedSegment?: string;
  /** As it was read. */
  scannedLoadLaneOrVin?: string | null;
  loadLane?: Position | null;
  carrier?: Organization | null;
  licensePlate?: string | null;
  driverName?: string | null;
}
type Values = DialogValues<CaptureTruckValues>;

const texts = "zib.capture-truck.capture-truck-dialog.";

/** Trucks that stand at a load lane are written down, one after the other. */
export function CaptureTruckDialog(values: Values): DialogView {
  values.carriersResponse = requestModel(MasterDataApi.getOrganizationByType({ type: "CARRIER" }));
  values.loadLanesResponse = requestModel(
    MasterDataApi.getPositionByType({ positionType: "Truckposition" }),
  );
  values.additionalDataResponse = requestModel(TruckApi.getAdditionalDataForCaptureTruck({}), {
    fallbackValue: { additionalData: [], displayOptions: [] },
  });
  return dialogView({
    id: "capture-truck",
    header: { title: `${texts}header.title` },
    readonly: values.unanswered,
    reads: [values.carriersResponse, values.loadLanesResponse, values.additionalDataResponse].map(
      whileMissing,
    ),
    content: [loadLaneTabs(values), truckFields(values)],
    footer: actionBar({ id: "action-bar", actions: [saveTruckButton(values)] }),
  });
}

const loadLaneTabs = (values: Values): Control =>
  tabView({
    selectedTab: values.selectedSegment,
    tabs: [
      {
        id: "scan",
        title: `${texts}scan-segment.title`,
        content: [
          scanInput({
            id: "load-lane-or-vin-scan",
            label: `${texts}scan-load-lane-or-vin.label`,
            instruction: `${texts}scan-load-lane-or-vin.instruction`,
            data: values.scannedLoadLaneOrVin,
            action: searchTruck(values),
          }),
          outputField({
            id: "load-lane",
            label: `${texts}load-lane.label`,
            value: bound([values.loadLane], formatDisplayName),
          }),
        ],
      },
      {
        id: "selection",
        title: `${texts}selection-segment.title`,
        content: select<Position>({
          id: "load-lane-select",
          label: `${texts}load-lane-select.label`,
          items: values.loadLanesResponse.member("positions"),
          title: formatDisplayName,
          search: true,
          data: values.loadLane,
        }),
      },
    ],
  });

/** What the backend does not know of this truck must not stay from the one before. */
const searchTruck = (values: Values): Action =>
  callbackAction(() =>
    runRequest({
      request: TruckApi.searchForTruckInfoForCaptureTruck({
        search: values.scannedLoadLaneOrVin.value ?? "",
      }),
      onSuccess: (found) => [
        setDialogValue(values.loadLane, found?.loadLane),
        setDialogValue(values.driverName, found?.driverName),
        setDialogValue(values.licensePlate, found?.licensePlate),
        setDialogValue(values.carrier, found?.carrier),
      ],
    }),
  );

const truckFields = (values: Values): Control =>
  column({
    content: bound([values.additionalDataResponse], ({ additionalData }) => [
      textLabel({ id: "additional-truck-info-haeder", text: `${texts}truck-info-header.label` }),
      select<Organization>({
        id: "carrier-select",
        label: `${texts}carrier-select.label`,
        items: values.carriersResponse.member("organizations"),
        title: formatDisplayName,
        search: true,
        data: values.carrier,
      }),
      textInput({
        id: "license-plate",
        label: `${texts}license-plate.label`,
        data: values.licensePlate,
      }),
      textInput({ id: "driver-name", label: `${texts}driver-name.label`, data: values.driverName }),
      ...additionalDataControls(values, additionalData),
    ]),
  });

const saveTruckButton = (values: Values) => {
  const { loadLane, carrier, licensePlate, driverName } = values;
  return creatingButton(values, {
    id: "save-truck",
    label: `${texts}save-truck.label`,
    primary: true,
    useDialogValidation: true,
    isEnabled: bound(
      [loadLane, carrier, licensePlate, driverName],
      (lane, company, plate, driver) =>
        !!lane && !!company && !isBlankText(plate) && !isBlankText(driver),
    ),
    create: callbackAction(() =>
      runRequest({
        request: TruckApi.captureTruck({
          request: {
            loadLane: loadLane.value!,
            carrier: carrier.value!,
            driver: driverName.value ?? "",
            licensePlate: licensePlate.value ?? "",
            additionalData: collectFields(
              values,
              values.additionalDataResponse.value.additionalData,
            ),
          },
        }),
        // What was entered meanwhile would go with the form.
        blocking: true,
        onSuccess: [
          resetCaptureTruckForm(values),
          showToast({ message: `${texts}success-toast.message` }),
        ],
      }),
    ),
  });
};

const resetCaptureTruckForm = (values: Values): Action => [
  ...[
    values.loadLane,
    values.driverName,
    values.carrier,
    values.licensePlate,
    values.scannedLoadLaneOrVin,
    values.unanswered,
  ].map((model) => setDialogValue(model as DataModel<unknown>, undefined)),
  callbackAction(() => resetFormAction(values, values.additionalDataResponse.value.additionalData)),
];
