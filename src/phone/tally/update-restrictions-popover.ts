import { createRestrictionInputs, type RestrictionValues } from "#library/visits/restrictions.ts";
import {
  type Action,
  actionBar,
  callbackAction,
  cancelPopover,
  closePopover,
  type DialogValues,
  openPopover,
  popoverView,
  setDialogValue,
} from "#platform";

/** A loaded vehicle stands elsewhere on board than was said. What is given up here does not hold for the next one. */
export const updateRestrictions = (
  restrictions: DialogValues<RestrictionValues>,
  visit: DialogValues<RestrictionValues>["visit"],
  unit: string,
  send: Action,
): Action =>
  callbackAction(() => {
    const { deck, section, slot } = restrictions;
    const before = { deck: deck.value, section: section.value, slot: slot.value };
    return openPopover({
      popover: () =>
        popoverView({
          id: "update-restrictions",
          header: { title: "zib.update-restrictions.title", description: unit },
          content: createRestrictionInputs(restrictions, visit, { onlyPlace: true }),
          footer: actionBar({
            id: "popver-action-bar",
            actions: [
              {
                id: "cancel-update-restrictions",
                label: "zib.cancel",
                action: cancelPopover(),
              },
              { id: "save", label: "zib.save", primary: true, action: closePopover() },
            ],
          }),
        }),
      onSuccess: send,
      // The slot last: a new place proposes one of its own.
      onError: [
        setDialogValue(deck, before.deck),
        setDialogValue(section, before.section),
        setDialogValue(slot, before.slot),
      ],
    });
  });
