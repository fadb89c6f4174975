import type { BedApi } from "#services/bed-api.ts";
import { findByCode, findByKey, type Handlers, refuse } from "../desk.ts";
import { positionAt, positionRecord } from "../records.ts";
import type { Terminal } from "../terminal.ts";

const findBed = ({ beds }: Terminal, id: string) =>
  beds.find(({ bedId }) => bedId === id) ?? refuse(`Bed ${id} is unknown`);
const placeOf = ({ positions }: Terminal, code: string) =>
  findByCode(positions, code, "Position").code;

export const beds = {
  BedApi: {
    getBedInformation({ bedId }, { terminal }) {
      const bed = terminal.beds.find((one) => one.bedId === bedId);
      if (!bed) return {};
      const bedType = findByCode(terminal.catalogues.bedTypes, bed.type, "Type of bed");
      const currentPosition = positionAt(terminal, bed.position);
      return { bedInformation: { bedId, bedType, currentPosition } };
    },
    getBedPositions: (_, { terminal }) =>
      terminal.positions.filter(({ use }) => use === "storage").map(positionRecord),
    getBedTypes: (_, { terminal }) => terminal.catalogues.bedTypes,
    getBedPollutions: (_, { terminal }) => terminal.catalogues.bedPollutions,
    getBedDefectTypes: (_, { terminal }) => terminal.catalogues.bedDefectTypes,
    getBedDefects: ({ bedId }, { terminal }) => findBed(terminal, bedId).defects,

    releaseBed({ bedId, request: { bedType, currentPosition, remark } }, { terminal }) {
      Object.assign(findBed(terminal, bedId), {
        type: findByCode(terminal.catalogues.bedTypes, bedType, "Type of bed").code,
        position: placeOf(terminal, currentPosition),
        state: "RELEASED",
        pollution: undefined,
        remark,
      });
    },
    cleanBed({ bedId, request: { bedPollution, currentPosition, remark } }, { terminal }) {
      Object.assign(findBed(terminal, bedId), {
        position: placeOf(terminal, currentPosition),
        state: "DIRTY",
        pollution: findByCode(terminal.catalogues.bedPollutions, bedPollution, "Dirt").code,
        remark,
      });
    },
    unknownBed({ request: { currentPosition, remark } }, { terminal }) {
      terminal.unknownBeds.push({ position: placeOf(terminal, currentPosition), remark });
    },
    addDefect({ bedId, request: { damageType, remark } }, { terminal }) {
      findBed(terminal, bedId).defects.push({
        damageType: findByKey(terminal.catalogues.bedDefectTypes, damageType, "Defect"),
        remark,
      });
    },
  } satisfies Handlers<typeof BedApi>,
};
