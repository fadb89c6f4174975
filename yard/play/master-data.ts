/*
 * Answers questions about positions, catalogues and labels from the terminal, and changes nothing.
 * Positions go through places, which filters them and turns them into records; most catalogues go
 * through list, which hands them out as they are. The remaining operations wrap such a result in
 * the object that the service promises, or answer with fixed values.
 */
import type { UseCase } from "#services/basics.ts";
import type { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { Position } from "#services/master-data/positions.ts";
import type { Desk, Handlers } from "../desk.ts";
import type { Catalogues } from "../first/catalogues.ts";
import { positionRecord } from "../records.ts";
import type { YardPosition } from "../terminal.ts";

/**
 * Takes the filter first and gives back a handler. That handler ignores its request, so an
 * operation whose filter depends on the request builds it anew and calls it with an empty object.
 */
const places =
  (isMeant: (position: YardPosition) => boolean) =>
  (_: unknown, { terminal }: Desk): Position[] =>
    terminal.positions.filter(isMeant).map(positionRecord);
const blocks = places(({ type }) => type === "Block");

/**
 * The name is checked against the catalogues and carries its type along, so a handler for the
 * wrong catalogue doesn't compile. The list handed out is the stored one, not a copy.
 */
const list =
  <Name extends keyof Catalogues>(name: Name) =>
  (_: unknown, { terminal }: Desk): Catalogues[Name] =>
    terminal.catalogues[name];

/**
 * A use case without an entry gets "{vin}" in getPrintingTemplate. The words in braces are passed
 * on unfilled.
 */
const labelTexts: { [Case in UseCase]?: string } = {
  LINKVINTODRIVER: "{VIN7} {COLOR} {FROM} {TO4} {ASSIGNED_RESOURCE} {GATE} {DTS}",
  LOADPREPARATION: "{VIN7} {COLOR} {FROM} {TO} {ASSIGNED_RESOURCE} {DTS}",
  RECEIVEGENERALCARGO: "{CARGO} {WEIGHT} kg",
  SPLITGENERALCARGO: "{CARGO} {WEIGHT} kg",
};

export const masterData = {
  MasterDataApi: {
    // For CLEARING just the clearing positions count, and includeVirtual has no effect. Otherwise
    // storage and sorting places are left out, and virtual ones too if includeVirtual is false. A
    // position without a use is kept.
    getAllPositions: ({ includeVirtual = true, useCase }, desk) =>
      places(({ virtual, use }) =>
        useCase === "CLEARING"
          ? use === "clearing"
          : use !== "storage" && use !== "sorting" && (includeVirtual || !virtual),
      )({}, desk),
    getLanePositions: places(({ type }) => type === "Lane"),
    getAllAvailableBlockPositions: (_, desk) => ({ positions: blocks({}, desk) }),
    // Upper and lower case make no difference, so "lane" finds the type "Lane". A position without
    // a type doesn't match.
    getPositionByType: ({ positionType }, desk) => ({
      positions: places(({ type }) => type?.toLowerCase() === positionType.toLowerCase())({}, desk),
    }),
    // Goes one level down: the children of a child are not included.
    getPositionChildren: ({ master }, desk) => ({
      children: places((position) => position.master === master)({}, desk),
    }),
    getTrailerPositions: places(({ use }) => use === "trailer" || use === "dock"),
    // A position without a name shows its code instead. The disposal flag hangs on the code S9, so
    // renaming that position would lose it.
    getStoragePositions: (_, { terminal }) => ({
      storagePositions: terminal.positions
        .filter(({ use }) => use === "storage")
        .map(({ code, name = code }) => ({
          code,
          name,
          flags: code === "S9" ? ["DISPOSAL" as const] : [],
        })),
    }),
    getLocations: (_, { terminal }) => ({ locations: terminal.catalogues.locations }),

    getuseCaseProperties: (_, { terminal }) => ({
      useCaseProperties: terminal.catalogues.useCaseProperties,
    }),
    getMakes: list("makes"),
    getModels: list("models"),
    getTrailerTypes: list("trailerTypes"),
    getTransportTypes: list("transportTypes"),
    getHandlingUnitTypes: () => ({
      handlingUnitTypes: ["VEHICLE", "HIGH_HEAVY", "GENERAL_CARGO"],
      defaultHandlingUnitType: "VEHICLE",
    }),
    getAllVehicleStates: list("vehicleStates"),
    getHoldTypes: (_, { terminal }) => ({ holdTypes: terminal.catalogues.holdTypes }),
    getServices: list("services"),
    getReasons: (_, { terminal }) => ({ reasonTypes: terminal.catalogues.refusalReasons }),
    getReceiveDamageReasons: (_, { terminal }) => ({
      damageReasons: terminal.catalogues.damageReasons,
    }),
    // The type that was asked for is not looked at: the answer is the carriers.
    getOrganizationByType: (_, { terminal }) => ({ organizations: terminal.catalogues.carriers }),
    getAllCarriers: list("carriers"),
    // A car without a key is dropped, as it would have no code to be chosen by; the empty array
    // adds nothing to the list.
    getRailWagons: (_, { terminal }) => ({
      wagons: terminal.railCars.flatMap(({ key, railcartype }) =>
        key ? [{ code: key, railcartype }] : [],
      ),
    }),
    getAllContainerBins: (_, { terminal }) => ({
      containerList: terminal.catalogues.containerBins,
    }),
    // The text for the use case is set into a fixed label, between its start and end marks.
    getPrintingTemplate: ({ useCase }) => ({
      printingTemplate: {
        template: `^XA^FO50,50^A0N,50,50^FD${labelTexts[useCase] ?? "{vin}"}^FS^XZ`,
      },
    }),

    getPhotoInstructions: list("photoInstructions"),
    getAdditionalDataDamageCapture: () => ({ additionalData: [] }),
    getAllDamageTypes: list("damageTypes"),
    getAllDamageAreas: list("damageAreas"),
    getAllDamageSeverities: list("damageSeverities"),
    getAllDamageClassifications: list("damageClassifications"),
    getAllDamageCauseTypes: list("damageCauseTypes"),
    getAllDamageOrganizations: list("damageOrganizations"),
    getAllDamageCodeMappings: list("damageCodeMappings"),
  } satisfies Handlers<typeof MasterDataApi>,
};
