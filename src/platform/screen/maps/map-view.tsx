import { useEffect, useLayoutEffect, useRef } from "preact/hooks";
import { connectionInfoModel } from "../../dialogs/session.ts";
import { log } from "../../feedback.ts";
import type { mapView } from "../../views/maps.ts";
import type { Drawing } from "../draw.tsx";
import { lengthOf } from "./drawable.ts";
import { type MapParameters, MapRenderer } from "./map-renderer.ts";
import "./map-view.css";

/** A map whose tile service can't be used is drawn all the same, on the plain tiles. */
function startRenderer(host: HTMLElement, parameters: MapParameters): MapRenderer {
  const renderer = new MapRenderer(host, parameters);
  try {
    renderer.initialize();
    return renderer;
  } catch (reason) {
    if (!parameters.hereConfig) throw reason;
    log.warn(`Map: ${reason instanceof Error ? reason.message : reason}`);
    return startRenderer(host, { ...parameters, hereConfig: undefined });
  }
}

export const MapView: Drawing<typeof mapView> = ({ control }) => {
  const host = useRef<HTMLDivElement>(null);
  const renderer = useRef<MapRenderer>(undefined);
  const hasPosition = useRef(false);
  const { maxInitialZoom, keepPositionAfterUpdate } = control.options;
  const hereConfig = control.get("hereConfig");
  const features = control.get("features") ?? [];
  const { connected } = connectionInfoModel().value;
  // Compared by their content: a view that is built again must not take the map from under a finger.
  const tiles = JSON.stringify(hereConfig);
  const shown = JSON.stringify(features);

  useLayoutEffect(() => {
    const own = startRenderer(host.current!, { maxInitialZoom, hereConfig });
    renderer.current = own;
    hasPosition.current = false;
    const size = new ResizeObserver(() => own.checkMapSize());
    size.observe(host.current!);
    return () => {
      size.disconnect();
      own.end();
    };
  }, [tiles, maxInitialZoom]);
  useLayoutEffect(() => {
    renderer.current!.updateFeatures(features, !!keepPositionAfterUpdate && hasPosition.current);
    hasPosition.current ||= features.length > 0;
  }, [shown, tiles, maxInitialZoom]);
  useEffect(() => {
    if (connected) renderer.current!.loadMissingTiles();
  }, [connected]);

  const lengths = features.flatMap((one) =>
    one.kind === "line" && one.showLength ? lengthOf(one) : [],
  );
  return (
    // biome-ignore lint/a11y/useSemanticElements: it is no group of fields
    <div class="map" data-id={control.id} role="group" aria-label={lengths.join(", ") || undefined}>
      {/* The page below must not take a drag for a pull that reads everything again. */}
      <div ref={host} onTouchStart={(event) => event.stopPropagation()} />
    </div>
  );
};
