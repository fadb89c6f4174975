// Fills a form by one scan after the other, before the user sees it.
import {
  type Action,
  actionBar,
  type ControlOptions,
  callbackAction,
  closeDialog,
  type DialogValues,
  type DialogView,
  dialogView,
  hasAccessRight,
  type RoleAccessItem,
  sequenceScanInput,
  textInput,
} from "#platform";
import type { AccessRight } from "#services/session/session.ts";

export interface QuickScanStep {
  name: string;
  label: string;
  /** Without it any code will do. */
  accepts?: (code: string) => unknown;
  /** Writes the code into the form. */
  take: (code: string) => Action;
}

/** The steps that a role is to scan, in their order. */
export const grantedSteps = (
  rights: RoleAccessItem[],
  steps: readonly (QuickScanStep & { right: AccessRight })[],
): QuickScanStep[] => steps.filter(({ right }) => hasAccessRight(rights, right));

/** Codes are printed in capitals, and typed as it comes. */
export const findByScan = <Item extends { code: string }>(
  items: readonly Item[] | null | undefined,
  scanned: string,
): Item | undefined =>
  items?.find(({ code }) => code.toUpperCase() === scanned.trim().toUpperCase());

/** What was not scanned stays in the form as it was. `id` begins the ids of all that stands here. */
export function QuickScanDialog(
  scanned: DialogValues<Record<string, string | undefined>>,
  {
    id,
    title,
    steps,
    isReady = true,
  }: {
    id: string;
    title: string;
    steps: readonly QuickScanStep[];
    /** Whether it is known which codes there are. */
    isReady?: ControlOptions["isEnabled"];
  },
): DialogView {
  const apply = callbackAction(() => [
    ...steps.map(({ name, take }) => {
      const code = scanned[name]?.value;
      return code && take(code);
    }),
    closeDialog(),
  ]);
  return dialogView({
    id: `${id}-dialog`,
    header: { title },
    content: [
      sequenceScanInput({
        id: `${id}-input`,
        instruction: "zib.quickScan.nextScan.instruction",
        keepFocus: true,
        isEnabled: isReady,
        disabledDescription: "bxl.loading",
        elements: steps.map(({ name, label, accepts }) => ({
          id: `quickscan-${name}`,
          label,
          data: scanned[name]!,
          validate: accepts,
        })),
        action: apply,
      }),
      ...steps.map(({ name, label }) =>
        textInput({ id: `${name}-quickscan`, label, data: scanned[name], readonly: true }),
      ),
    ],
    footer: actionBar({
      id: `${id}-actionbar`,
      actions: [
        {
          id: "quickscan-nextstep",
          label: "zib.quickscan.nextStep.label",
          description: "zib.quickscan.nextStep.description",
          primary: true,
          action: apply,
        },
      ],
    }),
  });
}
