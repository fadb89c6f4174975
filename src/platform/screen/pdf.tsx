import { signal } from "@preact/signals";
// The usual build needs a web view of this year.
import {
  GlobalWorkerOptions,
  getDocument,
  type PDFDocumentProxy,
} from "pdfjs-dist/legacy/build/pdf.mjs";
import PdfWorker from "pdfjs-dist/legacy/build/pdf.worker.min.mjs?worker";
import { useEffect, useMemo, useRef } from "preact/hooks";
import { textOf } from "../models/bound.ts";
import type { pdfView } from "../views/media.ts";
import type { Drawing } from "./draw.tsx";

// Made here, and translated by the build: by itself the library asks for a kind that older web views don't have.
GlobalWorkerOptions.workerPort = new PdfWorker();

/** A web address, a data address, or the bare document as the backend sends it. */
const sourceOf = (document: string) => {
  if (/^(https?|blob):/i.test(document)) return { url: document };
  const code = atob(document.slice(document.indexOf(",") + 1));
  return { data: Uint8Array.from(code, (letter) => letter.charCodeAt(0)) };
};

/** Drawn when it comes into view: papers may have a hundred pages. */
function Page({ document, number }: { document: PDFDocumentProxy; number: number }) {
  const canvas = useRef<HTMLCanvasElement>(null);
  useEffect(() => {
    const element = canvas.current!;
    const watcher = new IntersectionObserver(async ([entry]) => {
      if (!entry?.isIntersecting) return;
      watcher.disconnect();
      const page = await document.getPage(number);
      const width = element.clientWidth * devicePixelRatio;
      const viewport = page.getViewport({ scale: width / page.getViewport({ scale: 1 }).width });
      element.width = viewport.width;
      element.height = viewport.height;
      await page.render({ canvas: element, viewport }).promise;
    });
    watcher.observe(element);
    return () => watcher.disconnect();
  }, [document, number]);
  return <canvas ref={canvas} class="image" />;
}

export const PdfView: Drawing<typeof pdfView> = ({ control }) => {
  const data = control.get("data") ?? "";
  const state = useMemo(() => signal<PDFDocumentProxy | "broken" | undefined>(undefined), []);
  useEffect(() => {
    const loading = Promise.resolve().then(() => getDocument(sourceOf(data)).promise);
    loading.then(
      (document) => {
        state.value = document;
      },
      () => {
        state.value = "broken";
      },
    );
    return () => void loading.then((document) => document.destroy()).catch(() => {});
  }, [data, state]);
  const found = state.value;
  if (!found || found === "broken")
    return <p class="empty">{textOf(found ? "bxl.notLoaded" : "bxl.loading")}</p>;
  return (
    <div class="column">
      {Array.from({ length: found.numPages }, (_, index) => (
        <Page key={`page ${index + 1}`} document={found} number={index + 1} />
      ))}
    </div>
  );
};
