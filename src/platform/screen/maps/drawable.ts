// How the features of a map look. The ground below them may be light, dark or a photo, so whatever is drawn has a
// rim of its own, and its colours are the same in every theme.
import type { Coordinate } from "ol/coordinate.js";
import Feature from "ol/Feature.js";
import LineString from "ol/geom/LineString.js";
import Point from "ol/geom/Point.js";
import { fromLonLat } from "ol/proj.js";
import { getDistance } from "ol/sphere.js";
import Circle from "ol/style/Circle.js";
import Fill from "ol/style/Fill.js";
import RegularShape from "ol/style/RegularShape.js";
import Stroke from "ol/style/Stroke.js";
import Style from "ol/style/Style.js";
import Text from "ol/style/Text.js";
import { formatDistance } from "../../texts/locale.ts";
import type { MapFeature, MapLine, MapPlace, PointStyle } from "../../views/maps.ts";

/** What the page knows of colours and letters. */
export interface Pens {
  colorOf(name: string): string;
  fontFamily: string;
  /** Pixels of running text. */
  fontSize: number;
}

const rim = "#ffffff";
const ink = "#0b1419";
/** Lines lie below arrows, points above both, so that the length is always legible. */
const layers = { rim: 0, line: 1, arrow: 2, point: 3, length: 4 };

const onMap = ({ longitude, latitude }: MapPlace): Coordinate => fromLonLat([longitude, latitude]);

export const drawable = (feature: MapFeature, pens: Pens): Feature =>
  feature.kind === "point"
    ? styled(new Point(onMap(feature)), pointStyle(feature.pointStyle, pens))
    : drawableLine(feature, pens);

function styled(geometry: Point | LineString, styles: Style[]): Feature {
  const feature = new Feature(geometry);
  feature.setStyle(styles);
  return feature;
}

/** Its outline has a dark rim, so that a light colour shows on a light ground. */
function pointStyle({ fillColor, strokeColor, radius }: PointStyle, { colorOf }: Pens): Style[] {
  const outline = 4;
  const disc = (size: number, color: string) =>
    new Circle({ radius: size, fill: new Fill({ color }) });
  return [
    disc(radius + outline / 2 + 1.5, ink),
    disc(radius + outline / 2, colorOf(strokeColor)),
    disc(radius - outline / 2, colorOf(fillColor)),
  ].map((image) => new Style({ image, zIndex: layers.point }));
}
const placed = (styles: Style[], at: Coordinate): Style[] => {
  for (const style of styles) style.setGeometry(new Point(at));
  return styles;
};

function drawableLine(line: MapLine, pens: Pens): Feature {
  const way = new LineString(placesOf(line).map(onMap));
  const color = pens.colorOf(line.color);
  const [start, end] = [way.getFirstCoordinate(), way.getLastCoordinate()];
  return styled(way, [
    new Style({ zIndex: layers.rim, stroke: new Stroke({ color: rim, width: 10 }) }),
    new Style({ zIndex: layers.line, stroke: new Stroke({ color, width: 5 }) }),
    ...(line.startStyle ? placed(pointStyle(line.startStyle, pens), start) : []),
    ...(line.endStyle ? placed(pointStyle(line.endStyle, pens), end) : []),
    ...(line.addArrow ? arrowStyle(way, color, line.endStyle?.radius) : []),
    ...(line.showLength ? [lengthStyle(way, lengthOf(line), pens)] : []),
  ]);
}

/** Its tip touches the rim of the point at the end. */
function arrowStyle(way: LineString, color: string, endRadius = 0): Style[] {
  const [end, before] = way.getCoordinates().reverse() as [Coordinate, Coordinate];
  const [east, north] = [end[0]! - before[0]!, end[1]! - before[1]!];
  if (!east && !north) return [];
  const radius = 13;
  return [
    new Style({
      geometry: new Point(end),
      zIndex: layers.arrow,
      image: new RegularShape({
        points: 3,
        radius,
        rotation: Math.atan2(east, north),
        displacement: [0, -(endRadius + radius + 2)],
        fill: new Fill({ color }),
        stroke: new Stroke({ color: rim, width: 2 }),
      }),
    }),
  ];
}

const placesOf = ({ start, via = [], end }: MapLine): readonly MapPlace[] => [start, ...via, end];

/** As it stands beside the line. */
export const lengthOf = (line: MapLine): string => formatDistance(metresOf(placesOf(line)));
const metresOf = (places: readonly MapPlace[]): number =>
  places.reduce((sum, { longitude, latitude }, index) => {
    const before = places[index - 1];
    if (!before) return sum;
    return sum + getDistance([before.longitude, before.latitude], [longitude, latitude]);
  }, 0);

/** Beside the middle of the line: on a short one it would hide the arrow. */
function lengthStyle(way: LineString, text: string, { fontFamily, fontSize }: Pens): Style {
  const size = fontSize * 1.125;
  const [start, end] = [way.getFirstCoordinate(), way.getLastCoordinate()];
  const angle = Math.atan2(end[1]! - start[1]!, end[0]! - start[0]!);
  const [across, up] = [Math.abs(Math.sin(angle)), Math.abs(Math.cos(angle))];
  const distance = across * (text.length * size * 0.3 + 6) + up * (size / 2 + 6) + 12;
  return new Style({
    geometry: new Point(way.getCoordinateAt(0.5)),
    zIndex: layers.length,
    text: new Text({
      text,
      font: `700 ${size}px ${fontFamily}`,
      offsetX: Math.sin(angle) * distance,
      offsetY: Math.cos(angle) * distance,
      padding: [4, 6, 3, 6],
      fill: new Fill({ color: ink }),
      backgroundFill: new Fill({ color: rim }),
      backgroundStroke: new Stroke({ color: ink, width: 1 }),
    }),
  });
}
