import { additionalDataControls } from "#library/additional-data.ts";
import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import {
  areasOnPicture,
  type DamageFormParameters,
  type DamageFormValues,
  damageEntrySelect,
  damageEntryText,
  initDamageDialogValues,
  missingInDamage,
  photosToTake,
  submitDamageAction,
} from "#library/damages/damage-form.ts";
import { damagePhotoControls } from "#library/damages/damage-photos.ts";
import { formatDisplayName } from "#library/formatters.ts";
import { compareNumericKeys, compareStrings } from "#library/search.ts";
import {
  actionBar,
  bound,
  type Control,
  checkbox,
  column,
  conditionalAction,
  connectionInfoModel,
  type DialogValues,
  type DialogView,
  dialogView,
  hasAccessRight,
  headerCard,
  imageAreaSelect,
  localStorageValue,
  modelOf,
  openDialog,
  paragraph,
  type RoleAccessItem,
  roleAccessItemsModel,
  select,
  setDialogValue,
  splitLayout,
  type Tab,
  tabView,
  text,
  textInput,
  textLabel,
} from "#platform";
import { WeatherCondition } from "#services/units/damages.ts";
import { HandlingUnitType } from "#services/units/handling-units.ts";
import { AddDamageSignatureDialog } from "./add-damage-signature-dialog.ts";
import { DamageCauseDialog } from "./damage-cause-dialog.ts";

interface AddDamageValues extends DamageFormValues, CreatingValues {
  selectedTab?: string;
}
type Values = DialogValues<AddDamageValues>;

/** Whoever captures a damage with this right signs for it. */
export const isDamageSignatureNeeded = (rights: readonly RoleAccessItem[] | undefined) =>
  hasAccessRight(rights, "ZIB.DAMAGEINSPECTOR_SIGNATURE_NEEDED");
const seesWeather = (rights: readonly RoleAccessItem[]) =>
  hasAccessRight(rights, "ZIB.WKD.DAMAGE_WEATHER_CONDITION");

/** Captures a damage of a unit, or changes the one that is given. */
export function AddDamageDialog(values: Values, parameters: DamageFormParameters): DialogView {
  const isEdited = !!parameters.damage;
  const rights = roleAccessItemsModel();
  // The weather is the same for all damages of a round, so the device remembers it.
  values.weatherCondition = localStorageValue<AddDamageValues["weatherCondition"]>(
    "weatherCondition",
    "",
  );
  initDamageDialogValues(values, parameters);

  const missing = bound(
    [missingInDamage(values, parameters), rights, values.weatherCondition],
    (name, items, weather) => name || (seesWeather(items) && !weather && "zib.weather-conditions"),
  );
  const isToBeSigned = bound([rights], (items) => !isEdited && isDamageSignatureNeeded(items));

  return dialogView({
    id: "add-damage-dialog",
    header: {
      title: isEdited ? "zib.dialog.editDamage.title" : "zib.dialog.addDamage.title",
      subTitle: bound([modelOf(parameters.vin)], formatDisplayName),
    },
    readonly: values.unanswered,
    content: bound([rights], (items) => {
      const weather = seesWeather(items) && weatherSelect(values);
      const form = codeForm(values, parameters);
      if (isEdited || !hasAccessRight(items, "ZIB.DAMAGE_BUTTERFLY")) return [weather, ...form];
      const tabs = [pictureTab(values, parameters), codeTab(form)];
      return splitLayout({
        fixedContentTop: [weather],
        content: tabView({ tabs, selectedTab: values.selectedTab }),
      });
    }),
    footer: actionBar({
      id: "add-damage-action-bar",
      actions: [
        creatingButton(values, {
          id: "create-damage",
          label: bound([isToBeSigned], (isSigned) =>
            isEdited ? "zib.save" : isSigned ? "zib.continue" : "zib.add",
          ),
          primary: true,
          isEnabled: bound([missing], (name) => !name),
          disabledDescription: text("form.missing", missing),
          create(onError) {
            // A damage that is known already can be changed as often as it takes.
            const save = submitDamageAction(values, parameters, isEdited ? undefined : onError);
            return conditionalAction([isToBeSigned], (isSigned) =>
              isSigned
                ? openDialog({
                    dialog: AddDamageSignatureDialog,
                    parameter: { signature: values.signature, isSent: values.unanswered, save },
                  })
                : save,
            );
          },
        }),
      ],
    }),
  });
}

const weatherSelect = ({ weatherCondition }: Values) =>
  select<WeatherCondition | "">({
    id: "weather-condition",
    label: "zib.weather-conditions",
    items: Object.values(WeatherCondition),
    title: (condition) => condition,
    data: weatherCondition,
    required: true,
  });

// ---- The unit's picture

const codeTabId = "segment-code";

/** A tap on the picture chooses the area and leads on to the rest. */
function pictureTab(values: Values, { vin }: DamageFormParameters): Tab {
  const { butterfly } = values;
  const unit = modelOf(vin);
  return {
    id: "segment-image",
    title: "zib.damageImageSegment",
    hidden: bound(
      [unit, butterfly, connectionInfoModel()],
      (of, picture, { connected }) =>
        of?.type === HandlingUnitType.GENERALCARGO || picture === null || (!picture && !connected),
    ),
    content: imageAreaSelect({
      id: "butterfly-image",
      image: butterfly.member("image"),
      areas: bound([butterfly, unit], areasOnPicture),
      title: damageEntryText,
      sort: (one, other) => compareStrings(one.key, other.key),
      data: values.selectedArea,
      action: setDialogValue(values.selectedTab, codeTabId),
    }),
  };
}
const codeTab = (content: Control[]): Tab => ({
  id: codeTabId,
  title: "zib.damageCodeSegment",
  content,
});

// ---- The form

function codeForm(values: Values, parameters: DamageFormParameters): Control[] {
  const { vin } = parameters;
  const { selectedDamageCause, selectedOrganization, damageCauseRemark } = values;
  return [
    textInput({
      id: "aiag-input",
      label: "zib.damageCode",
      data: values.aiag,
      hidden: bound([values.codeMapping], (mappings) => !mappings?.length),
    }),
    textLabel({ id: "vin-damage-information-label", text: "zib.damageInformation" }),
    damageEntrySelect({
      id: "area-select",
      label: "zib.damageArea",
      vin,
      items: values.areas,
      sort: (one, other) => compareNumericKeys(one.key, other.key),
      data: values.selectedArea,
      required: true,
    }),
    damageEntrySelect({
      id: "type-select",
      label: "zib.damageType",
      vin,
      items: values.types,
      data: values.selectedType,
      required: true,
    }),
    damageEntrySelect({
      id: "severity-select",
      label: "zib.damageSeverity",
      vin,
      items: values.severities,
      data: values.selectedSeverity,
      hidden: bound([values.severities], (severities) => !severities?.length),
    }),
    damageEntrySelect({
      id: "classification-select",
      label: "zib.damageClassification",
      vin,
      items: values.classifications,
      data: values.selectedClassification,
    }),
    textInput({ id: "damage-remark", label: "zib.remark", data: values.damageRemark }),
    column({
      content: bound([values.additionalFields], (fields) => additionalDataControls(values, fields)),
    }),
    textLabel({ id: "parts-label", text: "zib.damage-detail.parts.label" }),
    checkbox({
      id: "parts-replacement-checkbox",
      label: "zib.damage-detail.parts-replacement.checkbox",
      data: values.isPartsReplacement,
    }),
    textLabel({ id: "damage-cause-label", text: "zib.damageCause" }),
    headerCard({
      id: "damage-cause-card-item",
      title: bound(
        [selectedDamageCause, selectedOrganization],
        (cause, organization) => cause?.name ?? (organization ? "" : "noSelection"),
      ),
      subTitle: selectedOrganization.member("name"),
      action: openDialog({
        dialog: DamageCauseDialog,
        transition: "modal",
        parameter: {
          vin,
          isSent: values.unanswered,
          causeType: selectedDamageCause,
          org: selectedOrganization,
          remark: damageCauseRemark,
        },
      }),
    }),
    textLabel({ id: "damage-photo", text: "zib.photos" }),
    column({
      content: bound([values.arePhotosKnown], (areKnown) =>
        areKnown
          ? damagePhotoControls(values, { instructions: photosToTake(values, parameters) })
          : [paragraph({ id: "damage-photos-unknown", text: "photo.needsConnection" })],
      ),
    }),
  ];
}
