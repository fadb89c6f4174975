import type { ReceiveTrainApi, TrainVisit } from "#services/trains/receive-train-api.ts";
import type { VisitApi } from "#services/visits/visit-api.ts";
import { findByCode, findByKey, type Handlers, newKey, refuse } from "../desk.ts";
import { positionAt, positionRecord, unitRecord } from "../records.ts";
import type { Terminal, YardVisit, YardWagon } from "../terminal.ts";
import { searchUnits } from "./units.ts";

const isTrack = ({ type }: { type?: string }) => type === "Railtrack";

function trackOf({ positions }: Terminal, code: string) {
  if (!isTrack(findByCode(positions, code, "Position"))) refuse(`${code} is no track`);
  return code;
}

const trainVisit = (terminal: Terminal, visit: YardVisit): TrainVisit => {
  const { key, code = key, name, visitStatus = "", estimatedTime, arrival, wagons = [] } = visit;
  return {
    key,
    displayCode: code,
    name,
    status: visitStatus,
    arrival: arrival ?? estimatedTime,
    position: positionAt(terminal, visit.position),
    levels: wagons[0]?.wagonInformation?.numberOfLevels ?? 2,
    trainWagons: wagons.map(({ key, position, planned, wagonInformation }) => ({
      key,
      wagonNo: wagonInformation?.wagonNo ?? "",
      sequenceInTrain: wagonInformation?.sequenceInTrain ?? 0,
      position: positionAt(terminal, position ?? planned),
    })),
  };
};

function trainOf({ visits }: Terminal, visitKey: string) {
  const visit = findByKey(visits, visitKey, "Train");
  visit.wagons ??= [];
  return visit as YardVisit & { wagons: YardWagon[] };
}

const numbered = (wagons: YardWagon[]): YardWagon[] =>
  wagons.map(({ wagonInformation, ...wagon }, index) => ({
    ...wagon,
    wagonInformation: { wagonNo: "", ...wagonInformation, sequenceInTrain: index + 1 },
  }));

export const trainArrivals = {
  ReceiveTrainApi: {
    getRTVisits: (_, { terminal }) =>
      terminal.visits
        .filter(({ visitType, visitStatus }) => visitType === "TRAIN" && visitStatus !== "DEPARTED")
        .map((visit) => trainVisit(terminal, visit)),
    getRTVisit: ({ visitKey }, { terminal }) => trainVisit(terminal, trainOf(terminal, visitKey)),
    getTrainCarriers: (_, { terminal }) => terminal.catalogues.carriers,
    getTrainPositions: (_, { terminal }) => terminal.positions.filter(isTrack).map(positionRecord),

    addTrainVisit({ request: { carrierCode, positionCode, trainNo } }, { terminal, now }) {
      const visitKey = newKey(terminal);
      terminal.visits.push({
        key: visitKey,
        code: trainNo,
        visitType: "TRAIN",
        visitStatus: "OPERATIONAL",
        arrival: now,
        position: trackOf(terminal, positionCode),
        carrier: findByCode(terminal.catalogues.carriers, carrierCode, "Carrier"),
        brings: [],
        loads: [],
        wagons: [],
      });
      return { visitKey };
    },
    /** Its wagons have come with it. */
    setVisitOperational({ visitKey, request: { positionCode } }, { terminal, now }) {
      const visit = trainOf(terminal, visitKey);
      visit.position = trackOf(terminal, positionCode);
      visit.visitStatus = "OPERATIONAL";
      visit.arrival ??= now;
      for (const wagon of visit.wagons) wagon.position ??= wagon.planned ?? positionCode;
    },

    addWagon({ visitKey, request: { positionCode, wagonNo } }, { terminal }) {
      const visit = trainOf(terminal, visitKey);
      if (visit.wagons.some(({ wagonInformation }) => wagonInformation?.wagonNo === wagonNo))
        refuse(`Wagon ${wagonNo} is in this train already`);
      const wagonKey = newKey(terminal);
      const position = trackOf(terminal, positionCode);
      const wagon = { key: wagonKey, position, wagonInformation: { wagonNo } };
      visit.wagons = numbered([...visit.wagons, wagon]);
      return { wagonKey };
    },
    editWagon({ visitKey, wagonKey, request: { positionCode } }, { terminal }) {
      const wagon = findByKey(trainOf(terminal, visitKey).wagons, wagonKey, "Wagon");
      wagon.position = trackOf(terminal, positionCode);
    },
    deleteWagon({ visitKey, wagonKey }, { terminal }) {
      const visit = trainOf(terminal, visitKey);
      const wagon = findByKey(visit.wagons, wagonKey, "Wagon");
      visit.wagons = numbered(visit.wagons.filter((one) => one !== wagon));
    },
    reorderWagons({ visitKey, request: { wagonKeys } }, { terminal }) {
      const visit = trainOf(terminal, visitKey);
      if (new Set(wagonKeys).size !== visit.wagons.length)
        refuse("The train has other wagons by now");
      visit.wagons = numbered(wagonKeys.map((key) => findByKey(visit.wagons, key, "Wagon")));
    },

    searchHandlingUnitForLinking({ search, visitKey, wagonKey }, { terminal }) {
      findByKey(trainOf(terminal, visitKey).wagons, wagonKey, "Wagon");
      const found = searchUnits(terminal, search);
      return {
        code: 200,
        handlingUnits: found.map((unit) => unitRecord(terminal, unit)),
        createHandlingUnit: !found.length,
      };
    },
  } satisfies Handlers<typeof ReceiveTrainApi>,

  VisitApi: {
    completeSorting({ completeSortingRequest: { wagons: sorted } }, { terminal }) {
      const place = (wagon: YardWagon) => sorted.findIndex(({ key }) => key === wagon.key);
      for (const { position } of sorted)
        if (position !== undefined) findByCode(terminal.positions, String(position), "Track");
      for (const visit of terminal.visits) {
        if (!visit.wagons?.some((wagon) => place(wagon) >= 0)) continue;
        const wagons = visit.wagons.toSorted((one, other) => place(one) - place(other));
        visit.wagons = numbered(wagons).map((wagon) => ({
          ...wagon,
          position: sorted[place(wagon)]?.position?.toString() ?? wagon.position,
        }));
      }
    },
  } satisfies Handlers<typeof VisitApi>,
};
