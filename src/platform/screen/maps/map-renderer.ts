/*
 * Shows features above a tile layer in an OpenLayers map and fits the view to them. `initialize`
 * has to run first, because it makes the map and the sources that the other methods use.
 * `updateFeatures` and `checkMapSize` both end in `updateSize`, which measures the host and then
 * moves the view unless the position is to be kept. A tile that fails only sets a flag, which
 * `loadMissingTiles` acts on later.
 */
import Attribution from "ol/control/Attribution.js";
import Zoom from "ol/control/Zoom.js";
import { defaults as interactions } from "ol/interaction/defaults.js";
import TileLayer from "ol/layer/Tile.js";
import VectorLayer from "ol/layer/Vector.js";
import OlMap from "ol/Map.js";
import { fromLonLat } from "ol/proj.js";
import VectorSource from "ol/source/Vector.js";
import type XYZ from "ol/source/XYZ.js";
import View from "ol/View.js";
import { textOf } from "../../models/bound.ts";
import type { HereConfig, MapFeature } from "../../views/maps.ts";
import { drawable, type Pens } from "./drawable.ts";
import { hereSource, hereTileUrl, plainSource } from "./tiles.ts";

export interface MapParameters {
  maxInitialZoom?: number;
  hereConfig?: HereConfig | null;
}

const defaultCentre = [10, 50];
/**
 * Zoom limit when `maxInitialZoom` is missing or 0. A single point has an extent without size, so
 * only a limit keeps the fit from zooming in as far as the view can.
 */
const closest = 14;
/** Pixels. */
const margin = 36;

/** Draws one map into its host element. */
export class MapRenderer {
  #map!: OlMap;
  #tiles!: XYZ;
  #features!: VectorSource;
  #layer!: VectorLayer;
  /** Of the host, when it was last measured. */
  #height = 0;
  #lacksTiles = false;

  constructor(
    readonly host: HTMLElement,
    readonly parameters: MapParameters,
  ) {}

  initialize() {
    this.#features = new VectorSource();
    this.#layer = new VectorLayer({ source: this.#features, updateWhileInteracting: true });
    this.createMap();
  }

  createMap() {
    const { hereConfig } = this.parameters;
    // Without an apiKey this throws before the `OlMap` exists, so the host is still untouched and
    // `startRenderer` can try again on it with the plain tiles.
    this.#tiles = hereConfig ? hereSource(this.getHereTileUrl()) : plainSource();
    const isPhoto = (hereConfig?.tileType ?? "normal") !== "normal";
    this.#tiles.on("tileloaderror", () => {
      this.#lacksTiles = true;
    });
    this.#map = new OlMap({
      target: this.host,
      layers: [
        new TileLayer({ source: this.#tiles, className: isPhoto ? "photo" : "ground" }),
        this.#layer,
      ],
      view: new View({ center: fromLonLat(defaultCentre), zoom: 3, enableRotation: false }),
      interactions: interactions({
        altShiftDragRotate: false,
        pinchRotate: false,
        doubleClickZoom: false,
        keyboard: false,
        shiftDragZoom: false,
      }),
      controls: [
        new Attribution({ className: "credits", collapsible: false }),
        // For gloves, which can't pinch.
        new Zoom({
          className: "zoom",
          zoomOutLabel: "−",
          zoomInTipLabel: textOf("bxl.zoomIn"),
          zoomOutTipLabel: textOf("bxl.zoomOut"),
        }),
      ],
    });
    this.#height = this.host.clientHeight;
  }

  getHereTileUrl(): string {
    return hereTileUrl(this.parameters.hereConfig ?? {});
  }

  updateFeatures(features: readonly MapFeature[], keepPosition: boolean) {
    const pens = this.#pens();
    this.#features.clear();
    this.#features.addFeatures(features.map((feature) => drawable(feature, pens)));
    this.updateSize(keepPosition);
  }
  #pens(): Pens {
    const style = getComputedStyle(this.host);
    return {
      // A name is looked up as a custom property of the host first; if there is no `--red`, "red"
      // itself serves as the colour.
      colorOf: (name) => style.getPropertyValue(`--${name}`) || name,
      fontFamily: style.fontFamily,
      fontSize: Number.parseFloat(style.fontSize),
    };
  }

  /** Fits the map again when its host has got another height. */
  checkMapSize() {
    if (this.host.clientHeight === this.#height) return;
    this.#height = this.host.clientHeight;
    this.updateSize();
  }
  updateSize(keepPosition = false) {
    // The map must know its new size before the fit, which computes the zoom from it.
    this.#map.updateSize();
    if (!keepPosition) this.setPosition();
  }
  /** Shows all there is, but not while a finger holds the map, and not in a covered dialog, which has no size. */
  setPosition() {
    const view = this.#map.getView();
    // An empty source has no finite extent to fit, so the view stays where it is.
    if (this.#features.isEmpty() || !this.host.clientHeight || view.getInteracting()) return;
    view.fit(this.#features.getExtent()!, {
      maxZoom: this.parameters.maxInitialZoom || closest,
      padding: this.#margins(),
    });
  }
  /** Above, right, below and left of what the map is fitted to: room for whole points, and for the buttons. */
  #margins(): number[] {
    const { clientWidth, clientHeight } = this.host;
    const buttons = this.host.querySelector<HTMLElement>(".zoom")!.offsetWidth;
    // The cap of a quarter leaves at least half of a small host for the features. With a host of
    // 400 by 120 and buttons 40 wide, this gives 36 and 30, so the padding is 30, 76, 30, 36, or
    // 30, 36, 30, 76 when mirrored.
    const [high, wide] = [Math.min(margin, clientHeight / 4), Math.min(margin, clientWidth / 4)];
    const isMirrored = getComputedStyle(this.host).direction === "rtl";
    return [high, wide + (isMirrored ? 0 : buttons), high, wide + (isMirrored ? buttons : 0)];
  }

  /** Asks again for what did not get through. */
  loadMissingTiles() {
    if (!this.#lacksTiles) return;
    // Reset before the refresh, so that a tile failing again sets it anew for the next call.
    this.#lacksTiles = false;
    this.#tiles.refresh();
  }
  end() {
    this.#map.dispose();
  }
}
