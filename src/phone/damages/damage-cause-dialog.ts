import { damageEntrySelect } from "#library/damages/damage-form.ts";
import {
  button,
  closeDialog,
  createWriteableCopy,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  type Given,
  requestModel,
  type Source,
  setDialogValue,
  textInput,
  whileMissing,
} from "#platform";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { DamageCatalogueEntry } from "#services/units/damages.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";

type Entry = DamageCatalogueEntry | null | undefined;
interface DamageCauseValues {
  causes?: DamageCatalogueEntry[];
  organizations?: DamageCatalogueEntry[];
  selectedCause: Entry;
  selectedOrg: Entry;
  newRemark: string | null | undefined;
}

/** What has caused the damage, and who answers for it. The form learns of it with "save". */
export function DamageCauseDialog(
  values: DialogValues<DamageCauseValues>,
  {
    vin,
    isSent,
    causeType,
    org,
    remark,
  }: {
    vin: Given<HandlingUnit | null | undefined>;
    /** The damage may have arrived, and can only be sent again as it was. */
    isSent: Source<unknown>;
    causeType: DataModel<Entry>;
    org: DataModel<Entry>;
    remark: DataModel<string | null | undefined>;
  },
): DialogView {
  values.causes = requestModel(MasterDataApi.getAllDamageCauseTypes({}));
  values.organizations = requestModel(MasterDataApi.getAllDamageOrganizations({}));
  values.selectedCause = createWriteableCopy(causeType);
  values.selectedOrg = createWriteableCopy(org);
  values.newRemark = createWriteableCopy(remark);
  return dialogView({
    id: "damage-cause-dialog",
    header: {
      title: "zib.dialog.damageCause.title",
      right: button({
        id: "set-damage-cause",
        label: "zib.save",
        primary: true,
        action: [
          setDialogValue(causeType, values.selectedCause),
          setDialogValue(org, values.selectedOrg),
          setDialogValue(remark, values.newRemark),
          closeDialog(),
        ],
      }),
    },
    readonly: isSent,
    reads: [values.causes, values.organizations].map(whileMissing),
    content: [
      damageEntrySelect({
        id: "cause-select",
        label: "zib.damageCause",
        vin,
        items: values.causes,
        data: values.selectedCause,
      }),
      damageEntrySelect({
        id: "org-select",
        label: "zib.damageOrgs",
        vin: undefined,
        items: values.organizations,
        data: values.selectedOrg,
      }),
      textInput({ id: "remark", label: "zib.remark", data: values.newRemark }),
    ],
  });
}
