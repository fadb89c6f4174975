// How the number of a wagon is told. It is a text: many begin with 0.
import { catalogueSelect } from "#library/selects.ts";
import {
  bound,
  type Control,
  type DataModel,
  type DialogValues,
  featureFlagModel,
  numberInput,
  requestModel,
  type Source,
  scanInput,
  setDialogValue,
} from "#platform";
import { MasterDataApi, type RailWagon } from "#services/master-data/master-data-api.ts";
import { FeatureFlag } from "#services/session/session.ts";

type Text = string | null | undefined;

/** Numbers are read in groups, and stored without gaps. */
export const withoutBlanks = (wagonNo: Text): string => (wagonNo ?? "").replace(/\s/g, "");
export const isWagonNumber = (wagonNo: Text): boolean => /[^0\s]/.test(wagonNo ?? "");

export interface RailWagonValues {
  railWagons?: { wagons?: RailWagon[] };
  selectedWagon?: RailWagon | null;
}
/** From the wagons that the office knows. A chosen one that it does not know is offered, too, so that it shows. */
export const railWagonSelect = (
  values: DialogValues<RailWagonValues>,
  wagonNumber: DataModel<Text>,
): Control => {
  const { selectedWagon } = values;
  values.railWagons = requestModel(MasterDataApi.getRailWagons({}));
  return catalogueSelect<RailWagon>({
    id: "selected-wagon",
    label: "zib.edit-train.wagon-details-dialog.wagon-nr.label",
    items: bound([values.railWagons, selectedWagon], (answer, chosen) => {
      const { wagons = [] } = answer ?? {};
      const isAdded = answer && chosen && !wagons.some(({ code }) => code === chosen.code);
      return isAdded ? [...wagons, chosen] : answer?.wagons;
    }),
    title: ({ code, railcartype }) => [code, railcartype].filter(Boolean).join(" - "),
    data: selectedWagon,
    onSelect: (wagon) => setDialogValue(wagonNumber, wagon?.code),
  });
};

export interface WagonNumberValues {
  wagonNumber?: Text;
}
/** Scanned or typed, as the yard has set it up; where it is read by a camera there is no field. */
export const wagonNumberInput = (
  { wagonNumber }: DialogValues<WagonNumberValues>,
  label: string,
): Source<Control | undefined> =>
  bound(
    [
      featureFlagModel(FeatureFlag.CAPTURETRAINWAGGONNOSCAN),
      featureFlagModel(FeatureFlag.CAPTRUETRAINWAGGONNOOCR),
    ],
    (isScanned, isReadByCamera) => {
      if (isScanned)
        return scanInput({
          id: "wagon-number-scan-input",
          label,
          data: wagonNumber,
          keepScannedValue: true,
        });
      if (isReadByCamera) return;
      return numberInput({
        id: "wagon-number-numeric-input",
        label,
        data: wagonNumber,
        digits: true,
      });
    },
  );
