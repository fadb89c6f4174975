/*
 * Builds a gallery page that puts long translated words into ordinary platform controls. The
 * content function turns each entry of one table into a captioned group and hands the same text on
 * as label, title, value, tag and description. The inputs get neither an id nor a model, and the
 * buttons and list rows run an action that does nothing, so trying them out changes no data here.
 */
import {
  actionBar,
  badge,
  button,
  card,
  checkbox,
  infoBox,
  list,
  listItem,
  outputField,
  row,
  segmentedButtons,
  select,
  tabView,
  tagBar,
  textInput,
  titledSection,
} from "#platform";
import { nothing as action } from "../samples.ts";
import { type Page, state } from "../state.ts";

/**
 * The key becomes the caption of a group and the text fills its controls. Groups appear in the
 * order written here, so a further language needs just one more entry.
 */
const languages = {
  German: "Fahrzeugbereitstellungsbestätigung zurücksetzen",
  Russian: "Предварительное подтверждение местоположения автотранспортного средства",
  Finnish: "Ajoneuvojenkuljetussuunnitelman vahvistaminen",
};

/** Every control that people read at a glance, with words that its English text never has. */
export const longWordPage: Page = {
  title: "Long words",
  content: () =>
    Object.entries(languages).map(([language, label]) =>
      state(
        language,
        actionBar({
          actions: [
            { label, action },
            { label, primary: true, isEnabled: false, disabledDescription: label, action },
          ],
        }),
        row({ content: [button({ label, icon: "print", action }), button({ label, action })] }),
        row({ content: [outputField({ label, value: label }), outputField({ label, value: 1 })] }),
        textInput({ label, required: true }),
        checkbox({ label }),
        select({ label, items: [label], title: (item) => item }),
        segmentedButtons({
          label,
          buttons: [
            { value: 1, title: label },
            { value: 2, title: label },
          ],
        }),
        infoBox({ color: "error", title: label, description: label }),
        tagBar({ tags: [{ value: label, color: "orange" }, { value: label }] }),
        badge({ label, value: label }),
        card({
          title: label,
          timeInfo: "14:35",
          footer: actionBar({ actions: [{ label, action }] }),
        }),
        list({
          data: [label],
          // The call inside is the imported control, not this property: a property name creates no
          // variable, so nothing calls itself.
          listItem: (title) =>
            listItem({ title, subTitle: title, timeInfo: "14:35", icon: "truck", action }),
        }),
        titledSection({ title: label, content: outputField({ label, value: label }) }),
        tabView({
          tabs: [
            { id: "a", title: label },
            { id: "b", title: label },
          ],
        }),
      ),
    ),
};
