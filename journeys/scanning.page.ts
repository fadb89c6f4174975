// A page to scan on: what a field has taken stands below it.
import {
  button,
  closePopover,
  conditionalAction,
  type DialogValues,
  dialogView,
  does,
  list,
  listItem,
  numberInput,
  openDialog,
  openPopover,
  popoverView,
  type ScanInputType,
  scanInput,
  setNfcReaderActive,
  textInput,
} from "#platform";
import { turn } from "#platform/actions/runs.ts";
import { app } from "#platform/app.ts";
import { fetchCamera } from "#platform/device/camera.ts";
import { deviceSurroundings, listenToDevice } from "#platform/device/surroundings.ts";
import { begin } from "#platform/dialogs/surface.ts";
import { readDevice } from "#platform/models/stored-values.ts";
import { mount } from "#platform/screen/mount.ts";
import { installSampleApp } from "../src/gallery/sample-app.ts";

interface ScanningValues {
  code?: string;
  driver?: string;
  by?: ScanInputType;
  remark?: string;
  taken: string[];
}

function ScanningDialog(values: DialogValues<ScanningValues>) {
  values.taken.value = [];
  const takes = (name: "code" | "driver") =>
    conditionalAction([values[name], values.by, values.taken], (code, by, taken) =>
      does(() => {
        values.taken.value = [...taken, `${name} ${by} ${code}`];
      }),
    );
  const question = () =>
    popoverView({
      id: "question",
      header: { title: "Question" },
      content: button({ id: "close", label: "Close", action: closePopover() }),
    });
  return dialogView({
    id: "scanning",
    header: { title: "Scanning" },
    content: [
      scanInput({
        id: "vehicle",
        label: "Vehicle",
        data: values.code,
        scanInputType: values.by,
        keepFocus: true,
        action: takes("code"),
      }),
      scanInput({
        id: "driver",
        label: "Driver",
        data: values.driver,
        scanInputType: values.by,
        action: takes("driver"),
      }),
      numberInput({ id: "quantity", label: "Quantity" }),
      textInput({ id: "remark", label: "Remark", data: values.remark }),
      button({ id: "ask", label: "Ask", action: openPopover({ popover: question }) }),
      button({ id: "tags", label: "Read tags", action: setNfcReaderActive(true) }),
      list({
        id: "taken",
        data: values.taken,
        listItem: (line) => listItem({ id: "line", title: line }),
      }),
    ],
  });
}

installSampleApp();
Object.assign(app.around, deviceSurroundings());
readDevice();
listenToDevice();
mount(document.getElementById("app")!);
void fetchCamera().then(() => {
  document.body.dataset["camera"] = "fetched";
});
turn(() => begin("view", {}, openDialog({ dialog: ScanningDialog, transition: "root" })));
