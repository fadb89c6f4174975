// How many trucks a loading site takes at once, as it is planned and as it is changed for a while.
import { formatDateTime, type TextSource, text } from "#platform";
import type { Color } from "#services/basics.ts";
import type { LoadingSite } from "#services/deliveries/deliveries.ts";

export function slotDescription({
  slots,
  currentSlots,
  currentSlotsUntil,
}: LoadingSite): TextSource {
  if (typeof currentSlots !== "number") return text("zib.loadingSiteSlotDescription", slots);
  return currentSlotsUntil
    ? text(
        "zib.loadingSiteSlotDescriptionChangedSlotLimit",
        slots,
        currentSlots,
        formatDateTime(currentSlotsUntil),
      )
    : text("zib.loadingSiteSlotDescriptionChangedSlot", slots, currentSlots);
}

/** Nothing where no change is in force, or where the number is as planned. */
export function slotColor({ slots, currentSlots }: LoadingSite): Color | undefined {
  if (typeof slots !== "number" || typeof currentSlots !== "number") return;
  if (currentSlots === 0) return "red";
  if (slots === currentSlots) return;
  return slots < currentSlots ? "green" : "dark-orange";
}
export const hasOtherSlots = ({ slots, currentSlots }: LoadingSite): boolean =>
  typeof slots === "number" && typeof currentSlots === "number" && slots !== currentSlots;
