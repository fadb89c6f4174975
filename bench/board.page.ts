// The tablet's overview of a large plant.
import { button, type Dialog, dialogView, openDialog } from "#platform";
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

// ---- The backend. Its answers are written down before anything is measured: to read them is the app's own work.

const yard = new Yard({ change: enlarge });
const { id } = yard.signIn("gate");
async function answerTo(operation: string) {
  const reply = await yard.answer({ service: "DeliveryApi", operation, request: {} }, id);
  return JSON.stringify("answer" in reply && reply.answer);
}
/**
 * Both answers are kept as text, so that `send` has to parse them within the page's measured work.
 */
const sites = await answerTo("getLoadingSites");
const deliveries = await answerTo("getDeliveries");

let changes = 0;
/** One truck has another plate each time. */
function changedDeliveries() {
  // Parsed anew each time, so the app gets fresh objects and the text stays as it was. Only one
  // plate differs from answer to answer: `HB 1`, then `HB 2`.
  const all: Delivery[] = JSON.parse(deliveries);
  all.find(({ deliveryState }) => deliveryState === "CALLED")!.licensePlate = `HB ${++changes}`;
  return all;
}
/**
 * Gives the answer to the latest request for deliveries, and does nothing before there is one.
 * Each such request puts its own function here.
 */
let answerAgain = () => {};
const send = ({ operation }: BackendRequest<unknown>) =>
  new Promise<Outcome<unknown>>((answer) => {
    if (operation === "getLoadingSites") return answer({ answer: JSON.parse(sites) });
    answerAgain = () => answer({ answer: changedDeliveries() });
    // With no slot on the page, the answer comes at once. When slots are there already, the
    // request stays open until the key `a`, so a measurement can begin between the request and its
    // answer.
    if (!document.querySelector(".slot")) answerAgain();
  });

// ---- The way there, and two keys

const open = (dialog: Dialog<object>) => openDialog({ dialog, transition: "root" });
const HomeDialog = () =>
  dialogView({
    id: "home",
    header: { title: "Home" },
    content: [
      button({
        id: "open",
        label: "Deliveries",
        action: open(DeliveryOverviewDialog as Dialog<object>),
      }),
    ],
  });
const openHome = () => turn(() => begin("view", {}, open(HomeDialog)));

/**
 * The arrow around `answerAgain` looks it up at each press. The bare name would keep the empty
 * function from the start.
 */
const keys: Record<string, () => void> = { h: openHome, a: () => answerAgain() };
addEventListener("keydown", ({ key }) => keys[key]?.());

installSampleApp();
// Comes after `installSampleApp`, so that this `send` replaces whichever one is there by then.
Object.assign(app.around, { send });
openHome();
mount(document.getElementById("app")!);
