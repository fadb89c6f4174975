import { readFileSync } from "node:fs";

/** The outline that the app has for quick reports, as the backend would send one of its own. */
export const vehicleOutline = () =>
  `data:image/png;base64,${readFileSync("src/assets/images/butterfly_easy.png", "base64")}`;

/** Keys of areas, and the points of the outline that stands for them, in pixels of the picture. */
const middle: Record<string, string> = {
  "10": "254,136 254,80 300,24 420,24 466,80 466,136",
  "11": "250,232 272,184 360,162 448,184 470,232 444,332 360,316 276,332",
  "12": "276,332 360,316 444,332 428,404 360,396 292,404",
  "30": "292,404 360,396 428,404 428,612 360,619 292,612",
  "50": "292,612 360,619 428,612 470,704 452,756 360,770 268,756 250,704",
  "51": "254,828 466,828 466,880 420,930 300,930 254,880",
};
const left: Record<string, string> = {
  "20": "64,304 128,290 174,340 188,442 64,442",
  "21": "64,442 188,442 178,566 64,566",
  "22 24": "30,296 62,204 108,200 128,290 64,304 64,330",
  "23 25": "64,566 178,566 144,660 132,744 64,744 30,636",
};
const width = 720;

const outlines = (areas: Record<string, string>) =>
  Object.entries(areas).map(([keys, points]) => ({
    keys: keys.split(" "),
    polyline: points.split(" ").map((point) => point.split(",").map(Number)),
  }));

export const damageOutlines = [
  ...outlines(middle),
  ...outlines(left),
  // The right side mirrors the left one; its keys begin with 4.
  ...outlines(left).map(({ keys, polyline }) => ({
    keys: keys.map((key) => `4${key[1]}`),
    polyline: polyline.map(([x, y]) => [width - x!, y!]),
  })),
];
