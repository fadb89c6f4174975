// What both directions of the tally have on their page.
import {
  beginOfflineWork,
  observeOfflineSwitch,
  offlineSwitch,
} from "#library/tools/offline-switch.ts";
import type { TallyScan } from "#library/visits/tally-scan.ts";
import {
  bound,
  type Control,
  column,
  type DataModel,
  featureFlagModel,
  requestModel,
  scanInput,
} from "#platform";
import type { FeatureFlag } from "#services/session/session.ts";
import { VisitApi } from "#services/visits/visit-api.ts";
import type { Visit } from "#services/visits/visits.ts";

/** Until it is read, and when it can't be, it stands as it was chosen: scans are sent for it. */
export const readVisit = (chosen: Visit): DataModel<Visit> =>
  requestModel(VisitApi.getVisit({ key: chosen.key }), { fallbackValue: chosen });

export function offlineWork(flag: FeatureFlag) {
  observeOfflineSwitch({ atStart: true });
  const end = beginOfflineWork();
  return {
    choice: column({
      hidden: bound([featureFlagModel(flag)], (isOn) => !isOn),
      content: offlineSwitch(),
    }),
    end: () => end,
  };
}

export const nextVin = (scan: TallyScan, action = scan.search): Control =>
  scanInput({
    id: "scan-input",
    label: "zib.nextVin",
    data: scan.values.vin,
    keepFocus: true,
    keepScannedValue: true,
    inTurn: true,
    action,
  });
