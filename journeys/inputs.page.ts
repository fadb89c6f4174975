// A dialog that is built anew every second, as one whose list is polled.
import {
  askToSendAgain,
  bound,
  button,
  closeDialog,
  closePopover,
  type DialogValues,
  dialogView,
  multiSelectList,
  numberInput,
  observe,
  openDialog,
  openPopover,
  outputField,
  photoCapture,
  popoverView,
  scanInput,
  select,
  signaturePad,
  type TakenPhoto,
  textInput,
  timer,
} from "#platform";
import { turn } from "#platform/actions/runs.ts";
import { app } from "#platform/app.ts";
import { deviceSurroundings } from "#platform/device/surroundings.ts";
import { begin } from "#platform/dialogs/surface.ts";
import { mount } from "#platform/screen/mount.ts";
import { installSampleApp } from "../src/gallery/sample-app.ts";

interface InputValues {
  tick: number;
  remark?: string;
  lane?: { code: string };
  signature?: string;
  photos?: TakenPhoto[];
}
const question = () =>
  popoverView({
    id: "question",
    header: { title: "Question" },
    content: [
      textInput({ id: "answer" }),
      button({ id: "close", label: "Close", action: closePopover() }),
    ],
  });
const OtherDialog = () =>
  dialogView({
    id: "other",
    header: { title: "Other" },
    content: button({ id: "return", label: "Return", action: closeDialog() }),
  });

function InputDialog(values: DialogValues<InputValues>) {
  values.tick = timer({});
  observe([values.remark], (text) => text === "No key" && askToSendAgain("V1", [], { again: [] }));
  const lanes = (tick: number) =>
    Array.from({ length: 30 - tick }, (_, index) => ({ code: `A${index - tick}` }));
  return dialogView({
    id: "inputs",
    header: { title: "Inputs" },
    content: bound([values.tick], (tick) => [
      outputField({ id: "tick", label: "Built", value: -tick }),
      scanInput({ id: "scan", label: "Vehicle", keepFocus: true }),
      textInput({ id: "remark", label: "Remark", data: values.remark }),
      numberInput({ id: "height", label: "Height", decimals: 2 }),
      select({ id: "lane", label: "Lane", items: lanes(tick), title: "code", data: values.lane }),
      multiSelectList({ id: "ticks", items: [{ code: "X" }, { code: "Y" }], title: "code" }),
      signaturePad({ id: "pad", label: "Signature", data: values.signature }),
      photoCapture({ id: "photos", allowsOptional: true, optionalData: values.photos }),
      button({ id: "ask", label: "Ask", action: openPopover({ popover: question }) }),
      button({
        id: "leave",
        label: "Leave",
        action: openDialog({ dialog: OtherDialog }),
      }),
    ]),
  });
}

installSampleApp();
Object.assign(app.around, deviceSurroundings());
mount(document.getElementById("app")!);
turn(() => begin("view", {}, openDialog({ dialog: InputDialog, transition: "root" })));
