import { refuseFailedScan, refuseScan } from "#library/commands.ts";
import { type Action, type Nothing, runRequest } from "#platform";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { PrepareForLinkingRequest } from "#services/units/unit-requests.ts";

/** The backend makes a scanned container ready for parcels, and tells the key that it goes by. */
export const prepareContainer = ({
  key,
  request,
  unknown,
  onPrepared,
}: {
  key: string;
  request: PrepareForLinkingRequest;
  /** What is said of a code that names no container. */
  unknown: string;
  onPrepared: (containerKey: string) => Action;
}): Action | Nothing =>
  key &&
  runRequest({
    request: HandlingUnitApi.prepareForLinking({ key, request }),
    onSuccess: (answer) =>
      answer?.handlingUnit?.key ? onPrepared(answer.handlingUnit.key) : refuseScan(unknown),
    onError: refuseFailedScan,
  });
