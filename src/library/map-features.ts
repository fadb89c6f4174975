// What maps show, drawn the same on all of them.
import { type MapFeature, type MapPlace, mapLine, mapPoint, type PointStyle } from "#platform";
import type { GpsCoordinates } from "#services/basics.ts";

const userStyle: PointStyle = { fillColor: "white", strokeColor: "blue", radius: 8 };
const unitStyle: PointStyle = { fillColor: "white", strokeColor: "orange", radius: 10 };
const endStyle: PointStyle = { fillColor: "white", strokeColor: "red", radius: 10 };

type Gps = GpsCoordinates | null | undefined;

const isWithin = (degrees: unknown, most: number) =>
  typeof degrees === "number" && degrees !== 0 && Math.abs(degrees) <= most;

/** Where that is on a map. A latitude or longitude of 0, or none on earth, stands for a position that is not known. */
export const placeOf = (gps: Gps): MapPlace | undefined =>
  gps && isWithin(gps.latitude, 90) && isWithin(gps.longitude, 180)
    ? { longitude: gps.longitude, latitude: gps.latitude }
    : undefined;

const pointAt = (place: MapPlace | undefined, pointStyle: PointStyle): MapFeature[] =>
  place ? [mapPoint({ ...place, pointStyle })] : [];

export const userOnMap = (user: Gps): MapFeature[] => pointAt(placeOf(user), userStyle);

/** The unit and the user, as far as they are known, and how far it is from him to the unit. */
export function wayToUnitOnMap(unitGps: Gps, userGps: Gps): MapFeature[] {
  const [unit, user] = [placeOf(unitGps), placeOf(userGps)];
  const way =
    unit &&
    user &&
    mapLine({
      start: user,
      end: unit,
      startStyle: userStyle,
      endStyle: unitStyle,
      color: "dark-orange",
      addArrow: true,
      showLength: true,
    });
  return [...(way ? [way] : []), ...pointAt(unit, unitStyle), ...pointAt(user, userStyle)];
}

/** From the first place to the last, past all others. */
export function routeOnMap(points: readonly Gps[]): MapFeature[] {
  const [start, ...others] = points.flatMap((point) => placeOf(point) ?? []);
  const end = others.pop();
  if (!start || !end) return [];
  return [mapLine({ start, via: others, end, endStyle, color: "dark-blue", addArrow: true })];
}
