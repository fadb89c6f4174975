// Parcels change hands: they are scanned one by one, and go over together with one signature.
import { refuseScan } from "#library/commands.ts";
import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import {
  actionBar,
  bound,
  callbackAction,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  does,
  type Failure,
  hasAccessRight,
  list,
  openDialog,
  playFeedback,
  reportFailure,
  roleAccessItemsModel,
  runRequest,
  type Step,
  scanInput,
  showToast,
  signaturePad,
  text,
  textInput,
  textLabel,
} from "#platform";
import type { GenericResult } from "#services/basics.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type { BundleUseCase } from "#services/units/unit-requests.ts";
import { goToWorkHome } from "../routing.ts";
import { onceNumbered } from "./external-id.ts";
import { parcelRow } from "./parcel.ts";

interface BundleParameters {
  useCase: BundleUseCase;
}

// ---- Which parcels

/** Outlives its form: after a lost answer the same has to go out again, also when the user was back at the list. */
interface HandOverValues extends CreatingValues {
  signature?: string | null;
  signatureName?: string | null;
}
interface PrepareBundleValues extends HandOverValues {
  bundles?: HandlingUnit[];
  prepareBundleScan?: string | null;
}

export function PrepareBundleDialog(
  values: DialogValues<PrepareBundleValues>,
  { useCase }: BundleParameters,
): DialogView {
  const { bundles, prepareBundleScan } = values;
  const count = bound([bundles], (all) => all?.length ?? 0);
  return dialogView({
    id: "prepare-bundle-dialog",
    header: { title: `zib.prepare-bundle.${useCase}.dialog.title` },
    readonly: values.unanswered,
    content: [
      scanInput({
        id: "prepare-bundle-input-scan",
        label: "zib.prepare-bundle.dialog.scan.label",
        instruction: "zib.prepare-bundle.dialog.scan.instruction",
        data: prepareBundleScan,
        fillsList: true,
        keepFocus: true,
        disabledDescription: "form.unanswered",
        action: callbackAction(
          () => prepareBundleScan.value && addParcel(bundles, useCase, prepareBundleScan.value),
        ),
      }),
      textLabel({
        id: "prepare-bundle-list-header",
        text: "zib.prepare-bundle.dialog.list.header",
        count,
      }),
      list({
        id: "prepare-bundle-list",
        data: bound([bundles], (all) => all ?? []),
        noDataInfo: {},
        listItem: (parcel) => parcelRow(parcel),
      }),
    ],
    footer: actionBar({
      id: "prepare-bundle-actionbar",
      actions: [
        {
          id: "prepare-bundle-signature",
          label: "zib.prepare-bundle.dialog.button.signature",
          primary: true,
          isEnabled: count,
          disabledDescription: "zib.prepare-bundle.dialog.scan.instruction",
          action: openDialog({
            dialog: HandleBundleDialog,
            parameter: { useCase, bundles, handOver: values },
          }),
        },
      ],
    }),
  });
}

const addParcel = (
  bundles: DataModel<HandlingUnit[] | undefined>,
  usecase: BundleUseCase,
  key: string,
): Step => {
  const refused = ({ message }: Failure) =>
    refuseScan(message || text("zib.prepare-bundle.toast.error", key));
  return runRequest({
    request: HandlingUnitApi.prepareHandling({
      key,
      request: { usecase, startPreparing: !bundles.value?.length },
    }),
    onSuccess(answer) {
      const { bundle } = answer ?? {};
      if (!isDone(answer) || !bundle) return refused({ message: answer?.message });
      const add = does(() => {
        bundles.value = [...(bundles.value ?? []), bundle];
      });
      return onceNumbered(bundle, add);
    },
    onError: refused,
  });
};
const isDone = (answer: GenericResult | null) => answer?.responsetype === "SUCCESS";

// ---- Who takes them

interface HandleBundleParameters extends BundleParameters {
  /** As they are when they go over: a late parcel goes along. */
  bundles: DataModel<HandlingUnit[] | undefined>;
  handOver: DialogValues<HandOverValues>;
}

function HandleBundleDialog(
  { signatureNameValidation }: DialogValues<{ signatureNameValidation?: boolean }>,
  parameters: HandleBundleParameters,
): DialogView {
  const { useCase, bundles, handOver } = parameters;
  const { signature, signatureName, unanswered } = handOver;
  if (!unanswered.value) {
    signature.value = undefined;
    signatureName.value = undefined;
  }
  return dialogView({
    id: "handle-bundle-dialog",
    header: { title: `zib.handle-bundle.${useCase}.dialog.title` },
    readonly: unanswered,
    content: [
      textInput({
        id: "handle-bundle-signature-name",
        label: "zib.handle-bundle.dialog.signature.label",
        data: signatureName,
        required: bound([roleAccessItemsModel()], (rights) =>
          hasAccessRight(rights, `ZIB.HANDLE_BUNDLE.${useCase}.SIGNATURENAME.MANDATORY`),
        ),
        isValid: signatureNameValidation,
      }),
      signaturePad({ id: "handle-bundle-signature", data: signature }),
    ],
    footer: actionBar({
      id: "handle-bundle-actionbar",
      actions: [
        creatingButton(handOver, {
          id: "handle-bundle-save",
          label: `zib.handle-bundle.${useCase}.dialog.save.button`,
          primary: true,
          isEnabled: bound(
            [signatureNameValidation, bundles],
            (isNamed, parcels) => isNamed && parcels?.length,
          ),
          create: handOverAll(parameters),
        }),
      ],
    }),
  });
}

const handOverAll = ({ useCase: usecase, bundles, handOver }: HandleBundleParameters): Step =>
  callbackAction(() => {
    const { signature, signatureName } = handOver;
    const refused = ({ message, ...failure }: Failure) => [
      playFeedback({ sound: "ERROR" }),
      reportFailure({ ...failure, message: message || `zib.handle-bundle.${usecase}.toast.error` }),
    ];
    return runRequest({
      request: HandlingUnitApi.handleBundle({
        request: {
          bundles: bundles.value ?? [],
          signatureName: signatureName.value ?? undefined,
          signature: signature.value ?? "",
          usecase,
        },
      }),
      onSuccess: (answer) =>
        isDone(answer)
          ? [goToWorkHome, showToast({ message: `zib.handle-bundle.${usecase}.toast.success` })]
          : refused({ message: answer?.message }),
      onError: refused,
    });
  });
