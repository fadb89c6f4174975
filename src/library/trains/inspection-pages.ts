// What an inspector fills in for one railcar or container. The phone shows it as a dialog, the tablet as a popover.
import {
  type Action,
  type ButtonOptions,
  bound,
  type Control,
  callbackAction,
  confirmation,
  type DialogValues,
  list,
  listItem,
  numberInput,
  photoCapture,
  requestModel,
  showToast,
  type TakenPhoto,
  type TextSource,
  text,
  textInput,
  whileMissing,
} from "#platform";
import type { Reads } from "#platform/views/reads.ts";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { InspectionDamage, InspectionRailcar } from "#services/trains/train-inspections.ts";
import type { DamageCatalogueEntry } from "#services/units/damages.ts";
import { type CreatingValues, creatingButton } from "../creating-button.ts";
import { formatRailcarCode } from "../formatters.ts";
import { catalogueSelect } from "../selects.ts";
import {
  findInspected,
  formatInspected,
  type Inspected,
  type Inspection,
  nextDamageNr,
  placeRailcar,
  saveFinding,
  withDamage,
  withoutDamage,
} from "./inspection.ts";

/**
 * Describes the forms for a railcar's place and for a damage, and the list of damages, as plain
 * data that a dialog or a popover can frame. The page functions get the inspection as a model and
 * change it through placeRailcar and saveFinding. A form presets its values while it is built, its
 * button reads them when pressed, and the caller's close runs after saving. The list has no button
 * of its own: it saves each removal at once and leaves editing to the action that it is given.
 */
export interface InspectionPage {
  title: TextSource;
  /** Which railcar or container it is about. */
  about: string;
  /**
   * Only the damage page sets it, to wait for the catalogue of damage types.
   */
  reads?: Reads;
  content: Control[];
  /** Without one there is nothing to save. */
  action?: ButtonOptions;
}

// ---- Its place in the train

export interface RailcarPlaceValues extends CreatingValues {
  /**
   * Used only when a railcar is added; otherwise the number is hidden and the known code is taken.
   */
  railcarNumber?: string | null;
  selectedRailcarSlot?: number | null;
  /**
   * Both flags are handed to the inputs as isValid, and the save button is enabled by them.
   */
  isNumberValid?: boolean;
  isSlotValid?: boolean;
}
export interface RailcarPlaceParameters {
  traininspection: Inspection;
  /** Without one, a railcar is added. */
  railcar?: InspectionRailcar;
}
/**
 * The title for adding lies below this prefix too, as "change-position.add-railcar.title", whereas
 * the button and the toast for adding use the other prefix. Texts that are moved have to keep to
 * this split.
 */
const place = "zib.train-inspection-railcar-options.change-position.";
const adding = "zib.train-inspection-railcar-options.add-railcar.";

/**
 * Serves for moving and for adding: a given railcar means that only its slot changes, a missing
 * one that number and slot are both asked for.
 */
export function railcarPlacePage(
  values: DialogValues<RailcarPlaceValues>,
  { traininspection, railcar }: RailcarPlaceParameters,
  close: Action,
): InspectionPage {
  const { railcarNumber, selectedRailcarSlot, isNumberValid, isSlotValid, unanswered } = values;
  // Must be set on each build, so that the field starts with this railcar's slot. When adding it
  // becomes undefined, and the user has to enter one.
  selectedRailcarSlot.value = railcar?.slot;
  // With a known railcar the number field is hidden, so the button ignores isNumberValid and needs
  // only a valid slot; adding needs both. This is also what the `!` on the slot relies on when
  // saving. A known code is sent unchanged, while a typed "12 34 5" goes through typedCode and
  // becomes "12345".
  return {
    title: railcar ? `${place}title` : `${place}add-railcar.title`,
    about: formatRailcarCode(railcar?.code),
    content: [
      textInput({
        id: "railcar-number",
        label: `${place}railcar-number.label`,
        hidden: railcar,
        data: railcarNumber,
        required: true,
        isValid: isNumberValid,
        readonly: unanswered,
      }),
      numberInput({
        id: "railcar-position",
        label: `${place}position.label`,
        data: selectedRailcarSlot,
        min: 1,
        decimals: 0,
        required: true,
        isValid: isSlotValid,
        readonly: unanswered,
      }),
    ],
    action: creatingButton(values, {
      id: "save-railcar",
      label: railcar ? `${place}button.label` : `${adding}button.label`,
      primary: true,
      isEnabled: bound(
        [isNumberValid, isSlotValid],
        (hasNumber, hasSlot) => (railcar || hasNumber) && hasSlot,
      ),
      create: callbackAction(() =>
        placeRailcar(
          traininspection,
          {
            code: railcar?.code ?? typedCode(railcarNumber.value),
            slot: selectedRailcarSlot.value!,
          },
          {
            onSaved: [
              close,
              showToast({
                message: railcar ? `${place}success.toast` : `${adding}success.toast`,
              }),
            ],
          },
        ),
      ),
    }),
  };
}
/** Who reads a number off a railcar may type its gaps, too. */
const typedCode = (typed: string | null | undefined) => (typed ?? "").replace(/\s/g, "");

// ---- A damage

export interface InspectionDamageValues {
  damageCategories?: DamageCatalogueEntry[];
  /**
   * The only value that a damage must have: the save button is enabled by it, while code, remark
   * and photos may stay empty.
   */
  selectedDamageCategory?: DamageCatalogueEntry | null;
  damageCode?: string | null;
  damageRemark?: string | null;
  /**
   * Wraps each picture together with a changed flag; only the data goes into the saved damage.
   */
  photos?: TakenPhoto[];
}
/**
 * Names the unit instead of holding it, so the pages look it up in the current train and show what
 * was saved in the meantime.
 */
export interface InspectedParameters {
  traininspection: Inspection;
  inspected: Inspected;
}
export interface InspectionDamageParameters extends InspectedParameters {
  /** Without one, a damage is added. */
  damage?: InspectionDamage;
}
const damageTitle = "zib.train-inspection-railcar-options.create-damage.";

/**
 * Edits the given damage or enters a new one. The fields work on copies in values, so nothing
 * reaches the inspection until the save button hands them to saveFinding.
 */
export function inspectionDamagePage(
  values: DialogValues<InspectionDamageValues>,
  { traininspection, inspected, damage }: InspectionDamageParameters,
  close: Action,
): InspectionPage {
  const { selectedDamageCategory, damageCode, damageRemark, photos } = values;
  values.damageCategories = requestModel(MasterDataApi.getAllDamageTypes({}));
  // These presets also clear the fields: without a damage each becomes undefined, so nothing
  // remains from one that was entered before.
  selectedDamageCategory.value = damage?.damageType;
  damageCode.value = damage?.code;
  damageRemark.value = damage?.remark;
  // Pictures that are already stored come in as unchanged photos. Without any, the value is
  // undefined, and entered turns that into an empty list.
  photos.value = damage?.pictures?.map((data) => ({ data, changed: false }));
  // Follows the train, so the number in the title moves on when another damage is saved. It is
  // only shown and does not go into what is saved.
  const nextNr = bound([traininspection], (train) => nextDamageNr(findInspected(train, inspected)));
  // A function, because the fields must be read when saving, not when the page is built. A new
  // damage has no nr here. Empty texts become undefined, and photos without data drop out: "a" and
  // a missing one give a list with only "a".
  const entered = (): Partial<InspectionDamage> => ({
    nr: damage?.nr,
    damageType: selectedDamageCategory.value ?? undefined,
    code: damageCode.value || undefined,
    remark: damageRemark.value || undefined,
    pictures: (photos.value ?? []).flatMap(({ data }) => data ?? []),
  });
  // The title of a new damage gets an empty first argument, so nextNr stays in second place. The
  // page closes in onSaved, together with the toast, and not directly on the press.
  return {
    title: damage
      ? text(`${damageTitle}title`, damage.nr)
      : text(`${damageTitle}alternative-title`, "", nextNr),
    about: formatInspected(inspected),
    reads: [whileMissing(values.damageCategories)],
    content: [
      catalogueSelect({
        id: "damage-category",
        label: "zib.damageType",
        items: values.damageCategories,
        data: selectedDamageCategory,
        required: true,
      }),
      textInput({ id: "damage-code", label: "zib.damageCode", data: damageCode }),
      textInput({ id: "damage-remark", label: "zib.remark", data: damageRemark }),
      photoCapture({ id: "damage-photos", allowsOptional: true, optionalData: photos }),
    ],
    action: {
      id: "save-damage",
      label: `${damageTitle}button.label`,
      primary: true,
      isEnabled: selectedDamageCategory,
      action: callbackAction(() =>
        saveFinding(traininspection, inspected, withDamage(entered()), {
          onSaved: [close, showToast({ message: `${damageTitle}success` })],
        }),
      ),
    },
  };
}

// ---- All its damages

/** `edit` opens one of them in the place of the list. */
export const inspectionDamagesPage = (
  { traininspection, inspected }: InspectedParameters,
  edit: (damage: InspectionDamage) => Action,
): InspectionPage => ({
  title: "zib.train-inspection-railcar-options.edit-damages.title",
  about: formatInspected(inspected),
  content: [
    list({
      id: "damages",
      // Their codes may be equal, their numbers are not.
      data: bound([traininspection], (train) =>
        findInspected(train, inspected)?.damages?.map((damage) => ({ key: damage.nr, damage })),
      ),
      noDataInfo: { title: "zib.noDamages" },
      // Rows come wrapped with their number as key, so the damage has to be unwrapped. As the list
      // is bound to the inspection, a removed damage leaves it once the inspection changes.
      listItem: ({ damage }) => {
        const { nr, damageType, code, remark, pictures } = damage;
        // Code and remark are joined without gaps for empty ones: no code and the remark "dent"
        // give just "dent". Removing asks first, then saves by number alone; onSaved shows only a
        // toast and no close, so the user can go on with the other damages.
        return listItem({
          id: "damage",
          identifier: nr,
          title: damageType?.name,
          subTitle: [code, remark].filter(Boolean).join(" "),
          tags: pictures?.length ? [{ value: pictures.length, icon: "photo" }] : [],
          rightAction: {
            id: "remove-damage",
            label: "zib.damage-remove.confirm-remove.ok",
            icon: "remove",
            destructive: true,
            action: confirmation({
              title: text("zib.damage-remove.confirm-remove.title", nr),
              message: "zib.damage-remove.confirm-remove.message",
              confirmLabel: "zib.damage-remove.confirm-remove.ok",
              cancelLabel: "zib.damage-remove.confirm-remove.cancel",
              destructive: true,
              onSuccess: saveFinding(traininspection, inspected, withoutDamage(nr), {
                onSaved: showToast({ message: "zib.damage-edit-list.remove.success.label" }),
              }),
            }),
          },
          action: edit(damage),
        });
      },
    }),
  ],
});
