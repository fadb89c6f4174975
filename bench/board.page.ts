// The tablet's overview of a large plant, worked by keys.
import { type Dialog, dialogView, openDialog } from "#platform";
import { turn } from "#platform/actions/runs.ts";
import { app } from "#platform/app.ts";
import type { BackendRequest, Outcome } from "#platform/backend/request.ts";
import { begin } from "#platform/dialogs/surface.ts";
import { mount } from "#platform/screen/mount.ts";
import type { Delivery } from "#services/deliveries/deliveries.ts";
import { installSampleApp } from "../src/gallery/sample-app.ts";
import { DeliveryOverviewDialog } from "../src/tablet/deliveries/delivery-overview-dialog.ts";
import { enlarge } from "../yard/first/large.ts";
import { Yard } from "../yard/yard.ts";

declare global {
  interface Window {
    /** Milliseconds from the last key to the picture in which a truck is new, or reads otherwise. */
    truckSeen?: number;
  }
}

// ---- The backend. Its answers are written down before anything is measured: to read them is the app's own work.

const yard = new Yard({ change: enlarge });
const { id } = yard.signIn("gate");
async function answerTo(operation: string) {
  const reply = await yard.answer({ service: "DeliveryApi", operation, request: {} }, id);
  return JSON.stringify("answer" in reply && reply.answer);
}
const sites = await answerTo("getLoadingSites");
const deliveries = await answerTo("getDeliveries");

let changes = 0;
/** One truck has another plate each time. */
function changedDeliveries() {
  const all: Delivery[] = JSON.parse(deliveries);
  all.find(({ deliveryState }) => deliveryState === "CALLED")!.licensePlate = `HB ${++changes}`;
  return all;
}
let answerAgain = () => {};
const send = ({ operation }: BackendRequest<unknown>) =>
  new Promise<Outcome<unknown>>((answer) => {
    if (operation === "getLoadingSites") return answer({ answer: JSON.parse(sites) });
    answerAgain = () => answer({ answer: changedDeliveries() });
    if (!document.querySelector(".slot")) answerAgain();
  });

// ---- The keys

const root = document.getElementById("app")!;
let copy: HTMLElement;
const open = (dialog: Dialog<object>) =>
  turn(() => begin("view", {}, openDialog({ dialog, transition: "root" })));
const openHome = () => open(() => dialogView({ id: "home", header: { title: "Home" } }));

/** What brings a picture that is waited for. */
const measured: Record<string, () => void> = {
  /** Opens the overview. */
  o: () => open(DeliveryOverviewDialog as Dialog<object>),
  /** The backend answers again. */
  u: () => answerAgain(),
  /** Puts the same elements there with the DOM alone. */
  b: () => root.replaceWith(copy),
};
const others: Record<string, () => void> = {
  /** Leaves the overview, and keeps a copy of it. */
  l: () => {
    copy = root.cloneNode(true) as HTMLElement;
    openHome();
  },
  /** Takes the copy away again. */
  t: () => copy.replaceWith(root),
};

const trucks = () => [...document.querySelectorAll(".slot b")].map((plate) => plate.textContent);
function noteNextPicture(since: number) {
  const before = trucks().join();
  const observer = new MutationObserver(() => {
    const now = trucks().join();
    if (!now || now === before) return;
    observer.disconnect();
    requestAnimationFrame(() =>
      scheduler.postTask(
        () => {
          window.truckSeen = performance.now() - since;
        },
        { priority: "user-blocking" }, // the frame has been painted, what the app does then has not begun
      ),
    );
  });
  observer.observe(document, { subtree: true, childList: true, characterData: true });
}
addEventListener("keydown", ({ key, timeStamp }) => {
  if (measured[key]) noteNextPicture(timeStamp);
  (measured[key] ?? others[key])?.();
});

installSampleApp();
Object.assign(app.around, { send });
openHome();
mount(root);
