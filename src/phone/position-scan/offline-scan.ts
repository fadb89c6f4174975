// The walk with damage inspection where there is no reception. The dialogs know nothing of it: they send the
// same requests, and what is declared here answers them on the device.
import { withDamage } from "#library/damages/damage-form.ts";
import { type KnownUnits, unitsIn } from "#library/yard/known-units.ts";
import {
  type Action,
  type BackendRequest,
  conditionalAction,
  featureFlagModel,
  matchesSearch,
  newId,
  offlineAction,
  offlineSource,
  startOfflineSession,
} from "#platform";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { ReportedPositionScan } from "#services/master-data/positions.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { FeatureFlag } from "#services/session/session.ts";
import { DamageApi } from "#services/units/damage-api.ts";
import type { Damage } from "#services/units/damages.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit, HandlingUnitSearchResult } from "#services/units/handling-units.ts";

/** Every code finds a vehicle: one that was not expected in these lanes is added to them. */
export function simulateHandlingUnitSearchOffline({ key }: { key: string }, lanes: KnownUnits) {
  const found = unitsIn(lanes).filter((unit) => matchesSearch(key, unit.key));
  if (!found.length) {
    const added = { key, damages: [] };
    unitsIn(lanes).push(added);
    found.push(added);
  }
  // Copies: the same vehicle scanned again is a new finding.
  return { handlingUnits: found.map((unit) => ({ ...unit })) };
}

/** What the backend has found elsewhere is found again when the connection has gone. */
export function noteFoundUnits(
  _: { key: string },
  answer: HandlingUnitSearchResult | null,
  lanes: KnownUnits,
) {
  const known = new Set(unitsIn(lanes).map(({ key }) => key));
  unitsIn(lanes).push(...(answer?.handlingUnits ?? []).filter(({ key }) => !known.has(key)));
}

interface Reports {
  reportedPositionScans: ReportedPositionScan[];
}
export function simulateReportPositionScanOffline(
  { reportedPositionScans: reported }: Reports,
  lanes: KnownUnits,
): HandlingUnit[] {
  const isReported = ({ key }: HandlingUnit) =>
    reported.some(({ handlingUnit }) => handlingUnit === key);
  const found = unitsIn(lanes).filter(isReported);
  if (found.length) return found.map((unit) => ({ ...unit }));
  const [{ newPosition: code, newSlot, handlingUnit: key = "" }] = reported as [
    ReportedPositionScan,
  ];
  return [{ key, slot: Number(newSlot), position: { code, name: code } }];
}
/** The backend is to know that nobody could contradict. */
export const markPositionScanOffline = ({ reportedPositionScans: reported }: Reports): Reports => ({
  reportedPositionScans: reported.map((one, index) => (index ? one : { ...one, offline: true })),
});

/** A new damage gets a key of the device's own, so that it can be opened and changed like any other. */
export function simulateSaveDamageOffline({ damage }: { damage: Damage }) {
  damage.key ||= newId();
  return { damageKey: "" };
}

/** Nobody reads the answer. */
export const simulatePerformOrderOffline = () => ({});

/** What was known of the unit when the lanes were read. */
export const cachedHandlingUnitDamages = (
  { key: asked }: { key: string },
  lanes: KnownUnits,
): Damage[] => unitsIn(lanes).find(({ key }) => key === asked)?.damages ?? [];

// ---- The session

/** What is scanned: from lane to lane, or whole blocks. */
export type ScannedPart = { start: string; end?: string } | { blocks: string[] };

const catalogues: readonly BackendRequest<unknown>[] = [
  MasterDataApi.getAllDamageTypes({}),
  MasterDataApi.getAllDamageAreas({}),
  MasterDataApi.getAllDamageSeverities({}),
  MasterDataApi.getAllDamageClassifications({}),
  MasterDataApi.getAllDamageCodeMappings({}),
  MasterDataApi.getAllDamageCauseTypes({}),
  MasterDataApi.getAllDamageOrganizations({}),
  MasterDataApi.getLanePositions({}),
  MasterDataApi.getAdditionalDataDamageCapture({ key: "" }),
];

const offlineSession = (scanned: ScannedPart, open: Action): Action => {
  const lanes =
    "blocks" in scanned
      ? HandlingUnitApi.getVinsOnBlocks(scanned)
      : HandlingUnitApi.getVinsOnLanes(scanned);
  const dataSources = [lanes] as const;
  return startOfflineSession({
    datasources: [
      lanes,
      offlineSource(DamageApi.getDamagesForHandlingUnit, {
        skipPreload: true,
        dataSources,
        transformation: cachedHandlingUnitDamages,
        actionTransformer: [
          DamageApi.saveDamage,
          ({ key, damage }, asked, damages) =>
            key === asked.key ? withDamage(damages ?? [], damage) : damages,
        ],
      }),
      ...catalogues,
    ],
    actions: [
      offlineAction(HandlingUnitApi.searchHandlingUnitsPositionScan, {
        dataSources,
        queue: false,
        simulate: simulateHandlingUnitSearchOffline,
        onAccepted: noteFoundUnits,
      }),
      offlineAction(DamageApi.saveDamage, {
        simulate: simulateSaveDamageOffline,
        createdKey: { at: "damage.key", answeredAs: "damageKey" },
        unit: ({ key }) => key,
      }),
      offlineAction(ResourceApi.reportPositionScan, {
        dataSources,
        simulate: simulateReportPositionScanOffline,
        mapParameter: markPositionScanOffline,
        unit: ({ reportedPositionScans: [first] }) =>
          first?.handlingUnit ?? `${first?.newPosition}-${first?.newSlot}`,
        isIndependent: true,
      }),
      offlineAction(ResourceApi.performOrderByType, {
        simulate: simulatePerformOrderOffline,
        unit: ({ request }) => request.handlingUnitKey,
      }),
    ],
    onSuccess: open,
  });
};

/** Opens the scan so that it goes on without a connection, where that is wanted. */
export const withPositionScanOfflineSession = (scanned: ScannedPart, open: Action): Action =>
  conditionalAction(
    [featureFlagModel(FeatureFlag.OFFLINEPOSITIONSCANANDDAMAGECAPTURE)],
    (worksOffline) => (worksOffline ? offlineSession(scanned, open) : open),
  );
