import { useEffect, useRef } from "preact/hooks";
import { enter } from "../dialogs/input.ts";
import { log } from "../feedback.ts";
import type { Drawing } from "../screen/draw.tsx";
import type { CameraReading } from "./camera.ts";
import { readFromCamera } from "./code-reader.ts";
import "./camera-view.css";

export const CameraView: Drawing = ({ control }) => {
  const video = useRef<HTMLVideoElement>(null);
  useEffect(() => {
    const stop = new AbortController();
    const tell = (reading: CameraReading) => stop.signal.aborted || enter(control, reading);
    readFromCamera(video.current!, stop.signal).then(
      (code) => tell({ code }),
      (reason) => {
        log.warn(`The camera can't be used: ${reason}`);
        tell({ hasFailed: true });
      },
    );
    return () => stop.abort();
  }, []);
  return <video class="camera" ref={video} data-id={control.id} playsInline muted />;
};
