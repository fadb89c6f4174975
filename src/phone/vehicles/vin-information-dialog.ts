import { scanHandlingUnitAction, type UnitScanValues } from "#library/yard/unit-scan.ts";
import {
  actionBar,
  bound,
  type Control,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  observe,
  observeActive,
  openDialog,
  requestModel,
  runRequest,
  scanInput,
  select,
  setDialogValue,
  type Tab,
  tabView,
  textLabel,
  whileMissing,
} from "#platform";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type { HandlingUnitAdditionalInformationAnswer } from "#services/units/unit-requests.ts";
import { VisitApi } from "#services/visits/visit-api.ts";
import type { LoadingDirection, Visit } from "#services/visits/visits.ts";
import { OfflineVinSearchDialog } from "./offline-vin-dialogs.ts";
import { VinDetailsDialog } from "./vin-details-dialog.ts";

interface VinInformationValues {
  scannedHandlingUnit?: string | null;
  selectedHandlingUnit?: HandlingUnit | null;
  selectedTab?: string;
  incomingVesselVisits?: Visit[];
  outgoingVesselVisits?: Visit[];
  additionalInformation?: HandlingUnitAdditionalInformationAnswer;
  selectedVisit?: Visit;
}
type Values = DialogValues<VinInformationValues>;

const VinInformationTab = {
  ONLINE_MODE_TAB: "ONLINE_MODE_TAB",
  OFFLINE_MODE_TAB: "OFFLINE_MODE_TAB",
} as const;

/** What is known of a vehicle? On a vessel there is no connection: its vehicles can be fetched before. */
export function VinInformationDialog(values: Values): DialogView {
  const { selectedHandlingUnit, selectedTab } = values;
  observe(
    [selectedHandlingUnit],
    (handlingUnit) =>
      handlingUnit && openDialog({ dialog: VinDetailsDialog, parameter: { handlingUnit } }),
  );
  const information = requestModel(HandlingUnitApi.getHandlingUnitAdditionalInformation({}));
  const vessels = (direction: LoadingDirection) =>
    VisitApi.getVisits({ transportMeans: "VESSEL", direction });
  observeActive(
    [selectedTab],
    (tab) =>
      tab === VinInformationTab.OFFLINE_MODE_TAB && [
        setDialogValue(values.incomingVesselVisits, vessels("UNLOADING")),
        setDialogValue(values.outgoingVesselVisits, vessels("LOADING")),
        setDialogValue(values.additionalInformation, information),
      ],
  );
  return dialogView({
    id: "vin-information",
    reads: [
      values.incomingVesselVisits,
      values.outgoingVesselVisits,
      whileMissing(values.additionalInformation),
    ],
    header: { title: "zib.vin-information.title" },
    content: bound([featureFlagModel("OFFLINEVININFORMATION")], (hasOfflineMode) =>
      hasOfflineMode
        ? tabView({ selectedTab, tabs: [onlineTab(values), offlineTab(values)] })
        : vinInformationScanInput(values),
    ),
  });
}

const vinInformationScanInput = (values: UnitScanValues): Control =>
  scanInput({
    id: "scan-vin",
    label: "zib.vin-information.scan.label",
    instruction: "zib.vin-information.scan.instruction",
    data: values.scannedHandlingUnit,
    keepFocus: true,
    action: scanHandlingUnitAction(HandlingUnitApi.searchHandlingUnitsVinInformation, values),
  });

const onlineTab = (values: Values): Tab => ({
  id: VinInformationTab.ONLINE_MODE_TAB,
  title: "zib.vin-information.online_mode_tab.label",
  content: vinInformationScanInput(values),
});

/** A vessel that brings vehicles and takes others is one visit. */
const isFirstOfKey = ({ key }: Visit, index: number, visits: readonly Visit[]) =>
  visits.findIndex((visit) => visit.key === key) === index;

const offlineTab = ({
  incomingVesselVisits,
  outgoingVesselVisits,
  additionalInformation,
  selectedVisit,
}: Values): Tab => ({
  id: VinInformationTab.OFFLINE_MODE_TAB,
  title: "zib.vin-information.offline_mode_tab.label",
  content: [
    textLabel({ id: "offline-search", text: "zib.vin-information.offline_mode.header" }),
    select<Visit>({
      id: "visit-key",
      label: "zib.vin-information.visit_select.label",
      items: bound([incomingVesselVisits, outgoingVesselVisits], (incoming, outgoing) =>
        [...(incoming ?? []), ...(outgoing ?? [])].filter(isFirstOfKey),
      ),
      title: "code",
      description: "position",
      data: selectedVisit,
    }),
  ],
  footer: actionBar({
    id: "search",
    actions: [
      {
        id: "start-offline-search",
        label: "zib.dialog.vin-information.offline_search.button",
        primary: true,
        isEnabled: selectedVisit,
        action: conditionalAction([selectedVisit], (visit) =>
          runRequest({
            request: HandlingUnitApi.getOfflineVehiclesForVisit({ visitKey: visit?.key ?? "" }),
            onSuccess: (answer) =>
              openDialog({
                dialog: OfflineVinSearchDialog,
                transition: "forward",
                parameter: {
                  handlingUnits: answer?.handlingUnits ?? [],
                  huAdditionalInformation: additionalInformation.member("additionalInformation"),
                },
              }),
          }),
        ),
      },
    ],
  }),
});
