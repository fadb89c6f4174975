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
  textLabel,
} from "#platform";

/** The licence of every package that is built in, word for word: most ask for that. */
const licenses = import.meta.glob<string>(
  [
    "/node_modules/{barcode-detector,idb,preact,tslib,zxing-wasm}/LICENSE*",
    "/node_modules/@{capacitor,preact}/*/LICENSE*",
  ],
  { eager: true, query: "?raw", import: "default" },
);
export const components = Object.entries(licenses).map(([path, license]) => ({
  name: /node_modules\/(.+)\//.exec(path)![1]!,
  license,
}));
type Component = (typeof components)[number];

const licenseText = (_: DialogValues<object>, { name, license }: Component): PopoverView =>
  popoverView({
    id: "license",
    header: { title: name, description: "zib.legal-dialog.license-item.title" },
    content: paragraph({ text: license }),
  });

export const LegalDialog = (): DialogView =>
  dialogView({
    id: "legal-dialog",
    header: { title: "zib.legal-dialog.dialog.title" },
    content: [
      outputField({ id: "imprint", label: "zib.legal-dialog.imprint-item.title", value: "Tarvio" }),
      textLabel({ id: "licenses-header", text: "zib.legal-dialog.license-info-item.title" }),
      list({
        id: "licenses",
        data: components,
        listItem: (component) =>
          listItem({
            id: "component",
            title: component.name,
            action: openPopover({ popover: licenseText, parameters: component }),
          }),
      }),
    ],
  });
