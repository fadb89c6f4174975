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
  type AdditionalFields,
  type DamageFormParameters,
  type DamageFormValues,
  damageFormReads,
  initDamageDialogValues,
  missingInDamage,
} from "#library/damages/damage-form.ts";
import { displayVin, formatDisplayName, formatMakeAndModel } from "#library/formatters.ts";
import {
  actionBar,
  bound,
  type Control,
  checkField,
  column,
  type DialogValues,
  type DialogView,
  dialogView,
  hasAccessRight,
  observe,
  outputField,
  requestModel,
  roleAccessItemsModel,
  row,
  select,
  setDialogValue,
  sideBySideColumns,
  type Tab,
  tabView,
  textInput,
  textLabel,
} from "#platform";
import type { Photo } from "#services/basics.ts";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import { DamageApi } from "#services/units/damage-api.ts";
import type { DamageCatalogueEntry } from "#services/units/damages.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";

interface DamageCaptureValues extends DamageFormValues, CreatingValues {
  selectedTab?: string;
  additionalFieldsResponse?: AdditionalFields;
  causes?: DamageCatalogueEntry[];
  organizations?: DamageCatalogueEntry[];
  storedPhotos?: Photo[];
  storedSignature?: { signature?: string };
}
type Values = DialogValues<DamageCaptureValues>;

export interface DamageCaptureParameters extends Pick<DamageFormParameters, "damage" | "damages"> {
  vin: HandlingUnit;
}

/** Captures a damage of a vehicle, or changes the one that is given. */
export function DamageCaptureDialog(
  values: Values,
  { vin, damage, damages }: DamageCaptureParameters,
): DialogView {
  const rights = roleAccessItemsModel();
  values.additionalFieldsResponse = requestModel(
    MasterDataApi.getAdditionalDataDamageCapture({ key: damage?.key ?? "" }),
  );
  values.causes = requestModel(MasterDataApi.getAllDamageCauseTypes({}));
  values.organizations = requestModel(MasterDataApi.getAllDamageOrganizations({}));
  if (damage) readStored(values, damage.key);
  const parameters: DamageFormParameters = {
    vin,
    damage,
    damages: damages ?? vin.damages,
    photos: values.storedPhotos,
    additionalFieldsResponse: values.additionalFieldsResponse,
  };
  initDamageDialogValues(values, parameters);

  const missing = bound(
    [missingInDamage(values, parameters), rights, values.signature],
    (name, items, signature) =>
      name || (!damage && isDamageSignatureNeeded(items) && !signature && "zib.signature"),
  );
  return dialogView({
    id: "damage-capture-dialog",
    header: {
      title: damage
        ? "zib.job-damages-fragment.segments.job-damages.damage-edit.label"
        : "zib.damage-capture-dialog.title",
      subTitle: formatDisplayName(vin),
    },
    reads: damageFormReads(
      values,
      values.additionalFieldsResponse,
      values.causes,
      values.organizations,
      values.storedPhotos,
      values.storedSignature,
    ),
    readonly: values.unanswered,
    content: tabView({
      selectedTab: values.selectedTab,
      tabs: bound([rights], (items) => [
        hasAccessRight(items, "ZIB.DAMAGE_BUTTERFLY") && imageTab(values, vin),
        codeTab(values, parameters, isDamageSignatureNeeded(items)),
      ]),
    }),
    footer: actionBar({
      id: "action-bar",
      actions: [
        saveDamageButton(values, parameters, {
          id: "save-damage",
          label: "zib.damage-capture-dialog.save-damage.label",
          missing,
        }),
      ],
    }),
  });
}

function readStored(values: Values, key: string) {
  const { signature } = values;
  values.storedPhotos = requestModel(DamageApi.getAllDamagePhotos({ key }));
  values.storedSignature = requestModel(DamageApi.getDamageSignature({ key }));
  observe(
    [values.storedSignature],
    (stored) => !signature.value && setDialogValue(signature, stored?.signature),
  );
}

// ---- The vehicle's outline

const codeTabId = "segment-code";

/** A tap on the outline chooses the area and leads on to the rest. */
const imageTab = (values: Values, vin: HandlingUnit): Tab => ({
  id: "segment-image",
  title: "zib.damage-capture-dialog.image.title",
  hidden: isDamagePictureMissing(values, vin),
  content: [
    row({
      justify: "start",
      content: [
        outputField({
          id: "vin",
          label: "zib.damage-capture-dialog.vin.label",
          value: displayVin(vin),
        }),
        outputField({
          id: "make-model",
          label: "zib.damage-capture-dialog.make-model.label",
          value: bound([roleAccessItemsModel()], (rights) => formatMakeAndModel(vin, rights)),
        }),
        outputField({
          id: "color",
          label: "zib.damage-capture-dialog.color.label",
          value: vin.color,
        }),
      ],
    }),
    damagePicture(values, vin, setDialogValue(values.selectedTab, codeTabId)),
  ],
});

// ---- The form

function codeTab(values: Values, parameters: DamageFormParameters, isSigned: boolean): Tab {
  const fields = damageFields(values, parameters.vin, {
    code: "zib.damage-capture-dialog.code-tab.aiag-input.label",
    area: "zib.damage-capture-dialog.code-tab.area-select.label",
    type: "zib.damage-capture-dialog.code-tab.damage-type-select.label",
    severity: "zib.damage-capture-dialog.code-tab.severity-select.label",
    classification: "zib.damage-capture-dialog.code-tab.damage-classification-select.label",
    remark: "zib.damage-capture-dialog.code-tab.damage-remark.label",
    partsReplacement: "zib.damage-capture-dialog.code-tab.parts-replacement.checkbox",
  });
  const [left, right] = additionalColumns(values);
  return {
    id: codeTabId,
    title: "zib.damage-capture-dialog.code-tab.title",
    content: [
      fields.code,
      textLabel({
        id: "damage-info-label",
        text: "zib.damage-capture-dialog.code-tab.damage-info.label",
      }),
      sideBySideColumns({
        content: [
          column({ content: [fields.area, fields.severity, left, fields.partsReplacement] }),
          column({ content: [fields.type, fields.classification, fields.remark, right] }),
        ],
      }),
      textLabel({
        id: "damage-cause",
        text: "zib.damage-capture-dialog.code-tab.damage-cause.label",
      }),
      causeFields(values),
      ...(isSigned ? signature(values) : []),
      textLabel({
        id: "photo-header",
        text: "zib.damage-capture-dialog.code-tab.photo-header.label",
      }),
      damagePhotosField(values, parameters),
    ],
  };
}

/** What the backend asks for besides is dealt out in turn, so it reads row by row. */
const additionalColumns = (values: Values): [Control, Control] => {
  const dealt = (place: number) =>
    column({
      content: bound([values.additionalFields], (all) =>
        additionalDataControls(
          values,
          all?.filter((_, index) => index % 2 === place),
        ),
      ),
    });
  return [dealt(0), dealt(1)];
};

const causeFields = (values: Values): Control =>
  sideBySideColumns({
    content: [
      column({
        content: [
          select<DamageCatalogueEntry>({
            id: "damage-cause-select",
            label: "zib.damage-capture-dialog.code-tab.damage-cause-select.label",
            items: values.causes,
            title: formatDisplayName,
            data: values.selectedDamageCause,
          }),
          textInput({
            id: "damage-cause-remark",
            label: "zib.damage-capture-dialog.code-tab.damage-cause-remark.label",
            data: values.damageCauseRemark,
          }),
        ],
      }),
      column({
        content: select<DamageCatalogueEntry>({
          id: "org-select",
          label: "zib.damage-capture-dialog.code-tab.org-select.label",
          items: values.organizations,
          title: formatDisplayName,
          data: values.selectedOrganization,
        }),
      }),
    ],
  });

const signature = (values: Values): Control[] => [
  textLabel({ id: "signature", text: "zib.damage-capture-dialog.code-tab.signature.label" }),
  checkField({
    id: "signature-card",
    title: "zib.damage-capture-dialog.code-tab.signature.label",
    data: values.signature,
    required: true,
  }),
];
