import { type Action, runRequest, showToast } from "#platform";
import type { PositionScanInformation } from "#services/master-data/positions.ts";
import { type CreatePositionScanRequest, ResourceApi } from "#services/resources/resource-api.ts";

export interface NewScan {
  order: string;
  positionScanInfo: PositionScanInformation;
}
/** What is to be read of the new scan. */
interface LanesToRead {
  maxSlot?: number;
  blocks?: string[];
}

/**
 * For a dialog that sets up a scan: creates its order, then reads the lanes. When something after the order
 * fails, the next press goes on with that order, as long as it would be the same one.
 */
export function scanCreator() {
  let last: { asked: string; order: string } | undefined;
  return (
    asked: CreatePositionScanRequest,
    lanes: LanesToRead,
    onSuccess: (scan: NewScan) => Action,
  ): Action => {
    const readLanes = (order: string) =>
      runRequest({
        request: ResourceApi.getPositionScanInformation({ order, ...lanes }),
        onSuccess: (positionScanInfo) => onSuccess({ order, positionScanInfo }),
      });
    if (last?.asked === JSON.stringify(asked)) return readLanes(last.order);
    return runRequest({
      request: ResourceApi.createPositionScan({ positionScanCreateRequest: asked }),
      onSuccess: (answer) => {
        const order = answer?.result?.orderkey ?? answer?.orderkey;
        if (!order) return showToast({ message: "zib.serverError", type: "ERROR" });
        last = { asked: JSON.stringify(asked), order };
        return readLanes(order);
      },
    });
  };
}
