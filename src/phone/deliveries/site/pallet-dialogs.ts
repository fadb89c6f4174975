// The pallets that change hands when a truck is worked: what came off it, what each customer got, and what secures the
// load. One page follows the other. Each hands on what was counted before it, so a step back takes its own count along.
// Once the balance has been sent, all of them lead back to it as it was, until an answer has come.

import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import {
  type Action,
  actionBar,
  bound,
  type Control,
  callbackAction,
  column,
  type DialogValues,
  type DialogView,
  dialogView,
  type Glyph,
  heading,
  iconView,
  numberInput,
  openDialog,
  outputField,
  row,
  runRequest,
  text,
  textInput,
} from "#platform";
import { textOf } from "#platform/models/bound.ts";
import type { CustomerPallets, PalletQuantities } from "#services/deliveries/deliveries.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import { CurrentDeliveriesDialog } from "../../openers.ts";

// ---- Kinds of pallets

type Kind = keyof PalletQuantities;
const kinds: Record<Kind, string> = {
  euroPalletsQuantity: "euro-pallets",
  halfPalletsQuantity: "half-pallets",
  chepPalletsQuantity: "chep-pallets",
  lprPalletsQuantity: "lpr-pallets",
  disposablePalletsQuantity: "disposable-pallets",
};
const allKinds = Object.keys(kinds) as Kind[];
const quantities = (of: (kind: Kind) => number) =>
  Object.fromEntries(allKinds.map((kind) => [kind, of(kind)])) as unknown as PalletQuantities;

type Counted = { [Name in Kind]?: number | null };
type CountedValues = DialogValues<Counted>;

/** What was left empty counts as 0. */
const countedIn = (values: CountedValues): PalletQuantities =>
  quantities((kind) => values[kind].value ?? 0);

/** One field for each kind, with these ids. */
const quantityInputs = (values: CountedValues, ids: readonly string[]): Control[] =>
  allKinds.map((kind, index) =>
    numberInput({
      id: ids[index],
      label: "zib.pallets.count.label",
      instruction: `zib.pallets.${kinds[kind]}.input.instruction`,
      data: values[kind],
      min: 0,
      decimals: 0,
    }),
  );

/** More came off the truck than went back on, or fewer. */
export const palletBalance = (
  unloaded: PalletQuantities,
  loaded: readonly PalletQuantities[],
  securing: PalletQuantities,
): PalletQuantities =>
  quantities((kind) =>
    [...loaded, securing].reduce((rest, one) => rest - one[kind], unloaded[kind]),
  );

// ---- Counting

interface Chain {
  action: string;
  delivery?: string | null;
}
/** Of all pages together. */
interface BalanceValues extends CreatingValues {
  balance?: Balance;
}
interface UnloadedChain extends Chain {
  form: DialogValues<BalanceValues>;
  unloadedPallets: PalletQuantities;
  /** In the order in which they were entered. */
  loadedPallets: CustomerPallets[];
}

/** To the next page; or to the balance that was sent, which can only be repeated. */
const goOnWith = (
  { unanswered, balance }: DialogValues<BalanceValues>,
  next: () => Action,
): Action =>
  callbackAction(() =>
    unanswered.value
      ? openDialog({ dialog: PalletBalanceDialog, parameter: balance.value! })
      : next(),
  );

export function PalletUnloadingDialog(
  values: DialogValues<Counted & BalanceValues>,
  chain: Chain,
): DialogView {
  return dialogView({
    id: "pallet-unloading-dialog",
    readonly: values.unanswered,
    header: { title: "zib.pallets.unloading.header.title" },
    content: [
      heading({
        id: "pallet-unloaded-label",
        text: "zib.pallets.unloading.pallet-unloaded-label.value",
        style: "form-header",
      }),
      ...quantityInputs(values, [
        "europallet-pallet-unloaded",
        "halfpallets-pallet-unloaded",
        "cheppallets-pallet-unloaded",
        "lprpallets-pallet-unloaded",
        "disposablepallets-pallet-unloaded",
      ]),
    ],
    footer: actionBar({
      id: "pallet-balance-action-bar",
      actions: [
        {
          id: "create",
          label: "zib.pallets.unloading.next-button.label",
          primary: true,
          action: goOnWith(values, () =>
            openDialog({
              dialog: PalletsLoadingDialog,
              parameter: {
                ...chain,
                form: values,
                unloadedPallets: countedIn(values),
                loadedPallets: [],
              },
            }),
          ),
        },
      ],
    }),
  });
}

interface CustomerValues extends Counted {
  customer?: string | null;
  customerValid?: boolean;
}

/** Once for each customer. */
export function PalletsLoadingDialog(
  values: DialogValues<CustomerValues>,
  chain: UnloadedChain,
): DialogView {
  const { customer, customerValid } = values;
  const { form } = chain;
  const number = chain.loadedPallets.length + 1;
  customer.value = textOf(text("zib.pallets.loading.customer.input.value", number));
  const goOn = (dialog: typeof PalletsLoadingDialog | typeof LoadSecurityDialog) =>
    goOnWith(form, () => {
      const pallets = { ...countedIn(values), customer: customer.value ?? "" };
      return openDialog({
        dialog,
        parameter: { ...chain, loadedPallets: [...chain.loadedPallets, pallets] },
      });
    });
  return dialogView({
    id: "pallets-loading-dialog",
    readonly: form.unanswered,
    header: { title: text("zib.pallets.loading.header.title", number) },
    content: [
      textInput({
        id: "pallets-loading-customer",
        label: "zib.pallets.loading.customer.input.label",
        placeholder: "zib.pallets.loading.customer.input.instructon",
        data: customer,
        required: true,
        isValid: customerValid,
      }),
      heading({
        id: "pallets-loading-label",
        text: "zib.pallets.loading.pallets-loading.label.value",
        style: "form-header",
      }),
      ...quantityInputs(values, [
        "pallets-loading-euro-quantity",
        "pallets-loading-half-quantity",
        "pallets-loading-chep-quantity",
        "pallets-loading-lpr-quantity",
        "pallets-loading-disposable-quantity",
      ]),
    ],
    footer: actionBar({
      id: "pallets-loading-action-bar",
      actions: [
        {
          id: "loading-other",
          label: "zib.pallets.loading.loading-other.button.label",
          isEnabled: bound([customerValid, form.unanswered], (isNamed, sent) => isNamed && !sent),
          action: goOn(PalletsLoadingDialog),
        },
        {
          id: "pallets-security",
          label: "zib.pallets.loading.pallets-security.button.label",
          primary: true,
          action: goOn(LoadSecurityDialog),
        },
      ],
    }),
  });
}

export function LoadSecurityDialog(values: CountedValues, chain: UnloadedChain): DialogView {
  return dialogView({
    id: "load-security-dialog",
    readonly: chain.form.unanswered,
    header: { title: "zib.pallets.load-security.header.title" },
    content: [
      heading({
        id: "load-security-label",
        text: "zib.pallets.load-security.load-security-label.value",
        style: "form-header",
      }),
      ...quantityInputs(values, [
        "first-load-security",
        "second-load-security",
        "third-load-security",
        "fourth-load-security",
        "fifth-load-security",
      ]),
    ],
    footer: actionBar({
      id: "load-security-action-bar",
      actions: [
        {
          id: "pallet-balance-action",
          label: "zib.pallets.load-security.pallet-balance-action.button.label",
          primary: true,
          action: goOnWith(chain.form, () =>
            openDialog({
              dialog: PalletBalanceDialog,
              parameter: { ...chain, loadSecurity: countedIn(values) },
            }),
          ),
        },
      ],
    }),
  });
}

// ---- The balance

interface Balance extends UnloadedChain {
  loadSecurity: PalletQuantities;
}
export function PalletBalanceDialog(_: DialogValues<object>, balance: Balance): DialogView {
  const {
    form,
    action,
    delivery = null,
    unloadedPallets,
    loadedPallets,
    loadSecurity: loadSecurityPallets,
  } = balance;
  form.balance.value = balance;
  const part = (id: string, name: string) =>
    heading({ id, text: `zib.pallets.balance.${name}.value`, style: "form-header" });
  return dialogView({
    id: "pallet-balance-dialog",
    header: { title: "zib.pallets.balance.header.title" },
    content: [
      part("pallet-balance-label", "pallet-balance-label"),
      quantityRow(palletBalance(unloadedPallets, loadedPallets, loadSecurityPallets), true),
      part("pallets-unloaded-label", "pallet-unloaded-label"),
      quantityRow(unloadedPallets),
      part("pallets-loaded-label", "pallet-loaded-label"),
      ...loadedPallets.flatMap((pallets) => [
        heading({ id: "generic-customer-input", text: pallets.customer, style: "default" }),
        quantityRow(pallets),
      ]),
      part("pallets-loaded-securing-label", "pallet-load-security-label"),
      quantityRow(loadSecurityPallets),
    ],
    footer: actionBar({
      id: "pallet-balance-action-bar",
      actions: [
        {
          id: "pallets-balance-correct",
          label: "zib.pallets.balance.correct.button.label",
          // A balance whose answer got lost may stand already: another one would come beside it.
          isEnabled: bound([form.unanswered], (sent) => !sent),
          action: openDialog({
            dialog: PalletUnloadingDialog,
            transition: "root",
            parameter: { action },
          }),
        },
        creatingButton(form, {
          id: "pallets-balance-complete",
          label: "zib.pallets.balance.complete.button.label",
          primary: true,
          create: runRequest({
            request: DeliveryApi.createPalletBalance({
              palletBalanceRequest: {
                action,
                delivery,
                palletBalance: { unloadedPallets, loadedPallets, loadSecurityPallets },
              },
            }),
            onSuccess: openDialog({
              dialog: CurrentDeliveriesDialog,
              transition: "root",
              userFeedback: { message: "zib.pallets.balance.complete.button.toast.success" },
            }),
          }),
        }),
      ],
    }),
  });
}

const signOf = (quantity: number): Glyph =>
  quantity < 0 ? "minus" : quantity > 0 ? "plus" : "check";

const quantityRow = (pallets: PalletQuantities, showsSign = false): Control =>
  row({
    scaleItems: true,
    content: allKinds.map((kind) =>
      column({
        content: [
          outputField({
            id: `${kinds[kind]}-input`,
            label: `zib.pallets.balance.${kinds[kind]}-count.label`,
            value: pallets[kind],
          }),
          showsSign &&
            iconView({ id: `${kinds[kind]}-icon`, glyph: signOf(pallets[kind]), color: "grey" }),
        ],
      }),
    ),
  });
