/*
 * Shows the views that present information: fields, headings, tags, icons, info boxes, cards,
 * codes, pictures, a map and a position overview. Fixed sample values and the map line are
 * prepared once at module load; the remaining views are built on each call of content. Where a
 * view needs a callback, the sample returns the shared do-nothing action, and the position
 * overview is given functions that translate its own records into what the view expects.
 */
import {
  actionBar,
  badge,
  barcodeView,
  button,
  captionText,
  card,
  column,
  emptyState,
  headerCard,
  heading,
  iconView,
  imageDocumentCard,
  imageGallery,
  imageView,
  infoBox,
  layeredIcon,
  mapLine,
  mapView,
  modelOf,
  outputField,
  panel,
  paragraph,
  pdfDocumentCard,
  photoGallery,
  positionOverview,
  progressBar,
  qrCodeView,
  row,
  stateItem,
  type TriState,
  tagBar,
  textLabel,
  titleBlock,
} from "#platform";
import { carPhoto } from "../pictures.ts";
import { nothing as action, samplePdf } from "../samples.ts";
import { type Page, state } from "../state.ts";

/**
 * One number of 17 characters for the field, the cards, an info box and the small barcode, so that
 * the same long unbroken text is tried at several widths.
 */
const vin = "VKTBEG2G1WM045036";
/**
 * Order counts here: the first point becomes the start of the line and the second its end.
 * Destructuring the literal directly lets TypeScript see two definite elements, so neither needs a
 * check for undefined.
 */
const [user, vehicle] = [
  { longitude: 7.9507, latitude: 54.1012 },
  { longitude: 7.9525, latitude: 54.102 },
];
/**
 * Both ends of the line share the white fill; the outline colour and the radius tell them apart,
 * blue with 8 for the user and orange with 10 for the vehicle.
 */
const point = (strokeColor: string, radius: number) => ({
  fillColor: "white",
  strokeColor,
  radius,
});
/**
 * An array, because mapView takes a list of features, and this one has a single line. The two
 * points lie roughly 150 metres apart, about 90 to the north and 117 to the east, which is the
 * size of figure to expect from showLength. Swapping start and end would also swap the meaning of
 * the end styles.
 */
const wayToVehicle = [
  mapLine({
    start: user,
    end: vehicle,
    startStyle: point("blue", 8),
    endStyle: point("orange", 10),
    color: "dark-orange",
    addArrow: true,
    showLength: true,
  }),
];

/**
 * The models for the state item and the gallery's last added image are created inside content, so
 * another call starts again with "YES" and with no added image.
 */
export const displayPage: Page = {
  title: "Display",
  // Several samples go to the edge of their range on purpose. The progress bars cover 34 of 120,
  // about 28 percent, then 0 of 0, where a plain division would give NaN, then 122 of 120, which
  // is more than full. The label with count 0 and the field with value 0 show that zero is a value
  // to display, not a missing one. The map without features covers a position not yet known.
  content: () => [
    state(
      "outputField in a row",
      row({
        content: [
          outputField({ label: "Make and model", value: "Norda 4 Touring" }),
          outputField({ label: "Colour", value: "Fjord blue" }),
          outputField({ label: "VIN", value: vin }),
          outputField({ label: "Damages", value: 0 }),
        ],
      }),
    ),
    state(
      "heading: form-header, bold, default, note",
      heading({ text: "Next position", style: "form-header" }),
      heading({ text: "Transport details", style: "bold" }),
      heading({ text: "The vehicle stands on the upper deck." }),
      heading({ text: "No next action", style: "note" }),
    ),
    state(
      "textLabel, paragraph, captionText",
      textLabel({ text: "Loaded vehicles", count: 0 }),
      paragraph({ text: "Scan every vehicle before it leaves the lane.\nThen finish the lane." }),
      captionText({ text: "Read again at 14:35" }),
    ),
    state(
      "tagBar, badge",
      tagBar({
        tags: [
          { value: "Unload", color: "dark-blue" },
          { value: "High priority", color: "orange", icon: "priority" },
          { value: "Electric", color: "light-green", icon: "bolt" },
          { value: "Key 14" },
        ],
      }),
      badge({ label: "State", value: "Action in progress", color: "green" }),
    ),
    state(
      "iconView, layeredIcon",
      row({
        justify: "start",
        content: [
          iconView({ glyph: "truck" }),
          iconView({ glyph: "truck", color: "green" }),
          iconView({ glyph: "hold", color: "dark-red" }),
          layeredIcon({
            glyph: "trailer",
            color: "orange",
            over: { glyph: "check", transform: { shrink: 8, up: 3, left: 1 } },
          }),
          layeredIcon({ glyph: "list", count: 5, countColor: "orange" }),
        ],
      }),
    ),
    state(
      "infoBox: verdicts",
      infoBox({
        color: "error",
        title: "Wrong destination",
        description: "Planned for EPT2, not for WPT4",
      }),
      infoBox({ color: "warning", title: "Too high", description: "4.2 m, the limit is 4.0 m" }),
      infoBox({ color: "success", title: "Loaded", description: "Deck 3, section B, slot 5" }),
    ),
    state(
      "infoBox: neutral, primary, border only",
      infoBox({ icon: "up", title: "A12-7", description: vin }),
      infoBox({ color: "primary", title: "Loading", description: "Deck 3, section B" }),
      infoBox({
        icon: "up",
        title: "A12-8",
        description: "Position is empty",
        borderOnly: true,
      }),
    ),
    state(
      "emptyState",
      emptyState({
        icon: "offline",
        title: "You are offline",
        subTitle: "Orders appear as soon as the connection is back.",
      }),
    ),
    state(
      "progressBar",
      progressBar({ label: "Loaded", value: 34, maximum: 120 }),
      progressBar({ label: "Loaded", value: 0, maximum: 0 }),
      progressBar({ label: "Loaded", value: 122, maximum: 120 }),
    ),
    state(
      "card, titleBlock, headerCard",
      card({
        title: vin,
        subTitle: "Norda 4 Touring",
        shortText: "Fjord blue",
        footer: actionBar({ actions: [{ label: "Confirm position", action }] }),
      }),
      card({
        title: vin,
        subTitle: "Kestrel GT",
        timeInfo: "A12-6",
        icon: { glyph: "car", color: "light-blue" },
        action,
      }),
      titleBlock({ identifier: "T-4711", title: "Tour to Eastport", subTitle: "8 vehicles" }),
      headerCard({
        identifier: "PT-12",
        tags: [{ value: "Waiting", color: "orange" }],
        timeInfo: "in 12 min",
        content: [card({ title: "P-1", highlightColor: "orange" }), card({ title: "P-2" })],
      }),
    ),
    state(
      "panel: coloured head, inactive, fixed width",
      panel({
        header: {
          title: "D-48213",
          color: "dark-turquoise",
          badge: badge({ value: "Ramp 4", color: "white" }),
        },
        content: outputField({ label: "Carrier", value: "Nordkai Transport" }),
        action,
      }),
      panel({
        header: { title: "D-48219" },
        inactive: true,
        content: outputField({ label: "Carrier", value: "Hansa Carriers" }),
      }),
      row({
        noWrap: true,
        scaleItems: true,
        align: "stretch",
        content: [
          panel({
            flex: "1 1 auto",
            content: stateItem({
              title: "Tyres",
              subTitle: "Pressure and tread",
              data: modelOf<TriState | undefined>("YES"),
            }),
          }),
          panel({
            header: { title: "0" },
            width: "8rem",
            content: column({
              justify: "space-between",
              align: "center",
              fullsize: true,
              content: button({
                id: "photos",
                style: "clear",
                icon: { glyph: "photo", color: "blue" },
                action,
              }),
            }),
          }),
        ],
      }),
    ),
    state(
      "qrCodeView, barcodeView",
      qrCodeView({ value: "4711-0832" }),
      barcodeView({ id: "barcode", label: "Order", value: "4711-0832" }),
      barcodeView({ value: vin, width: "SMALL" }),
    ),
    state(
      "imageView, alone and with a tap",
      imageView({ image: carPhoto }),
      imageView({ label: "Car from the left", image: carPhoto, action }),
    ),
    state(
      "imageGallery",
      imageGallery({
        id: "images",
        images: [carPhoto],
        lastAddedImage: modelOf<string | undefined>(undefined),
      }),
    ),
    state(
      "photoGallery",
      photoGallery({
        id: "photos",
        photos: [{ id: "1", data: carPhoto }],
        // The callback returns an action for the gallery to run, it does not run one itself. It
        // ignores whatever it is called with, so adding changes nothing in the photos array.
        onAdd: () => action,
        // Same contract as onAdd; the one sample photo stays in the array given here.
        onDelete: () => action,
      }),
    ),
    state(
      "pdfDocumentCard, imageDocumentCard",
      pdfDocumentCard({ id: "pdf", description: "Loading scheme", data: samplePdf }),
      imageDocumentCard({ id: "image", description: "Damage report", data: carPhoto }),
    ),
    state(
      "mapView: the way to a vehicle",
      mapView({ id: "way", maxInitialZoom: 18, features: wayToVehicle }),
    ),
    state("mapView: nothing on it yet", mapView({ features: [] })),
    state(
      "positionOverview",
      positionOverview({
        positions: [
          { code: "R4", name: "Ramp 4", hall: "Hall A", slots: 2 },
          { code: "R5", name: "Ramp 5", hall: "Hall A", slots: 2 },
          { code: "R6", name: "Ramp 6", hall: "Hall B", slots: 2 },
        ],
        actions: [
          { plate: "HB KN 4821", at: "R4", slot: 1, color: "green" },
          { plate: "OL TR 117", at: "R5", slot: 2, color: "orange" },
          { plate: "HH AK 2290", at: "R5", slot: 2, color: "blue" },
        ] as const,
        // Translates a ramp into the view's terms: hall becomes the group and slots the slot
        // count. R4 and R5 therefore share the group "Hall A", and R6 stands alone in "Hall B".
        positionInfo: ({ code, name, hall, slots }) => ({
          code,
          name,
          group: hall,
          slotCount: slots,
        }),
        // Links a truck to its ramp: positionCode has to equal a code returned by positionInfo,
        // and slot has to lie within that ramp's slotCount. HB KN 4821 goes to R4, slot 1. Two
        // trucks name R5, slot 2, so the sample includes a slot claimed twice, while R6 gets none.
        // The as const on the records keeps each color a literal type that the icon can accept.
        actionInfo: ({ plate, at, slot, color }) => ({
          positionCode: at,
          slot,
          title: plate,
          subtitle: "in 12 min",
          icon: { glyph: "truck", color },
        }),
        // Gives the same action whichever entry is tapped, since the argument is not used.
        action: () => action,
      }),
    ),
  ],
};
