import { closePopover, openPopover } from "../dialogs/popovers.ts";
import type { TextSource } from "../models/bound.ts";
import { modelOf } from "../models/model.ts";
import { actionBar } from "./buttons.ts";
import { control, type InputOptions } from "./control.ts";
import { popoverView } from "./view.ts";

type Image = string | null | undefined;

export interface SignatureOptions extends InputOptions<Image> {
  /** Pixels. */
  height?: number;
  /** True when left out. */
  hasClearButton?: boolean;
}
/** Its value is the picture as a data address; empty until something is drawn. */
export const signaturePad = control<SignatureOptions>("signaturePad", {
  asksFor: (pad) => pad.isEmpty && "signature.missing",
});

export interface CheckFieldOptions extends InputOptions<Image> {
  title?: TextSource;
}
/** A card that asks for a signature and then shows that it is done. */
export const checkField = control<CheckFieldOptions>("checkField", {
  tap: (card) => {
    const drawn = modelOf(card.data.value as Image);
    const sheet = () =>
      popoverView({
        id: `${card.id}-sheet`,
        header: { title: card.options.title },
        content: signaturePad({ id: `${card.id}-pad`, data: drawn, readonly: card.isReadonly }),
        footer: actionBar({
          actions: [
            !card.isReadonly && {
              id: `${card.id}-take`,
              label: "zib.confirm",
              primary: true,
              isEnabled: drawn,
              action: closePopover(),
            },
          ],
        }),
      });
    const keep = () => {
      card.data.value = drawn.value;
    };
    return openPopover({ popover: sheet, onSuccess: keep });
  },
});
