import {
  type DialogValues,
  type DialogView,
  dialogView,
  list,
  listItem,
  openPopover,
  outputField,
  type PopoverView,
  paragraph,
  popoverView,
  reportFailure,
  type Step,
  setDialogValue,
  textLabel,
} from "#platform";
import { wait } from "#platform/actions/runs.ts";
import { perform, step } from "#platform/actions/step.ts";

/** A package that is built in, as the build has written it down. */
interface Component {
  name: string;
  version: string;
  /** The licence, word for word. */
  text?: string;
}
interface LegalValues {
  components?: Component[];
}

const loadComponents = ({ components }: DialogValues<LegalValues>): Step =>
  step(function* () {
    try {
      const answer = yield* wait(fetch("licenses.json"));
      const found: Component[] = yield* wait(answer.json());
      return yield* perform(setDialogValue(components, found));
    } catch {
      return yield* perform(reportFailure({ message: "bxl.connection.lost" }));
    }
  });

const licenseText = (_: DialogValues<object>, { name, text }: Component): PopoverView =>
  popoverView({
    id: "license",
    header: { title: name, description: "zib.legal-dialog.license-item.title" },
    content: paragraph({ id: "license-text", text }),
  });

export const LegalDialog = (values: DialogValues<LegalValues>): DialogView =>
  dialogView({
    id: "legal-dialog",
    header: { title: "zib.legal-dialog.dialog.title" },
    onShow: (isFirst) => isFirst && loadComponents(values),
    content: [
      outputField({
        id: "imprint",
        label: "zib.legal-dialog.imprint-item.title",
        value: "zib.mainMenuTitle",
      }),
      textLabel({ id: "licenses-header", text: "zib.legal-dialog.license-info-item.title" }),
      list({
        id: "licenses",
        data: values.components,
        listItem: (component) =>
          listItem({
            id: "component",
            title: component.name,
            shortText: component.version,
            action: openPopover({ popover: licenseText, parameters: component }),
          }),
      }),
    ],
  });
