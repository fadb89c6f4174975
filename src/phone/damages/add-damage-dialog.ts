import { additionalDataControls } from "#library/additional-data.ts";
import type { CreatingValues } from "#library/creating-button.ts";
import {
  damageFields,
  damagePhotosField,
  damagePicture,
  isDamagePictureMissing,
  isDamageSignatureNeeded,
  saveDamageButton,
} from "#library/damages/damage-fields.ts";
import {
  type DamageFormParameters,
  type DamageFormValues,
  damageFormReads,
  initDamageDialogValues,
  missingInDamage,
} from "#library/damages/damage-form.ts";
import { formatDisplayName } from "#library/formatters.ts";
import {
  actionBar,
  bound,
  type Control,
  column,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  hasAccessRight,
  localStorageValue,
  modelOf,
  navigationTile,
  openDialog,
  type RoleAccessItem,
  roleAccessItemsModel,
  select,
  setDialogValue,
  splitLayout,
  type Tab,
  tabView,
  textLabel,
} from "#platform";
import { WeatherCondition } from "#services/units/damages.ts";
import { AddDamageSignatureDialog } from "./add-damage-signature-dialog.ts";
import { DamageCauseDialog } from "./damage-cause-dialog.ts";

interface AddDamageValues extends DamageFormValues, CreatingValues {
  selectedTab?: string;
}
type Values = DialogValues<AddDamageValues>;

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
    reads: damageFormReads(values, values.additionalFields),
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
        saveDamageButton(values, parameters, {
          id: "create-damage",
          label: bound([isToBeSigned], (isSigned) =>
            isEdited ? "zib.save" : isSigned ? "zib.continue" : "zib.add",
          ),
          missing,
          before: (save) =>
            conditionalAction([isToBeSigned], (isSigned) =>
              isSigned
                ? openDialog({
                    dialog: AddDamageSignatureDialog,
                    parameter: { signature: values.signature, isSent: values.unanswered, save },
                  })
                : save,
            ),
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
const pictureTab = (values: Values, { vin }: DamageFormParameters): Tab => ({
  id: "segment-image",
  title: "zib.damageImageSegment",
  hidden: isDamagePictureMissing(values, vin),
  content: damagePicture(values, vin, setDialogValue(values.selectedTab, codeTabId)),
});
const codeTab = (content: Control[]): Tab => ({
  id: codeTabId,
  title: "zib.damageCodeSegment",
  content,
});

// ---- The form

function codeForm(values: Values, parameters: DamageFormParameters): Control[] {
  const { vin } = parameters;
  const { selectedDamageCause, selectedOrganization, damageCauseRemark } = values;
  const fields = damageFields(values, vin, {
    code: "zib.damageCode",
    area: "zib.damageArea",
    type: "zib.damageType",
    severity: "zib.damageSeverity",
    classification: "zib.damageClassification",
    remark: "zib.remark",
    partsReplacement: "zib.damage-detail.parts-replacement.checkbox",
  });
  return [
    fields.code,
    textLabel({ id: "vin-damage-information-label", text: "zib.damageInformation" }),
    fields.area,
    fields.type,
    fields.severity,
    fields.classification,
    fields.remark,
    column({
      content: bound([values.additionalFields], (more) => additionalDataControls(values, more)),
    }),
    textLabel({ id: "parts-label", text: "zib.damage-detail.parts.label" }),
    fields.partsReplacement,
    textLabel({ id: "damage-cause-label", text: "zib.damageCause" }),
    navigationTile({
      id: "damage-cause-card-item",
      title: bound(
        [selectedDamageCause, selectedOrganization],
        (cause, organization) => cause?.name ?? (organization ? "" : "noSelection"),
      ),
      description: selectedOrganization.member("name"),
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
    damagePhotosField(values, parameters),
  ];
}
