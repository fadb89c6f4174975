/*
 * Builds the gallery page of controls that are tapped: buttons, action bars, icon and link
 * buttons, and navigation tiles, each group passed to state under a caption. The constants hold
 * what the samples have in common, so many neighbours differ just in the option their caption
 * names. The controls are created inside content, anew on each call.
 */
import { actionBar, button, iconButton, linkButton, navigationTile } from "#platform";
import { nothing, slow } from "../samples.ts";
import { type Page, state } from "../state.ts";

const label = "Confirm position";
/**
 * Called action so that the samples can use the shorthand property; the busy sample passes slow
 * instead.
 */
const action = nothing;
/**
 * Spread into the options of a button or of an action in a bar, this turns it off and gives the
 * reason together. An isEnabled written after the spread would win over it.
 */
const off = { isEnabled: false, disabledDescription: "No slot is left in this lane" };

export const buttonPage: Page = {
  title: "Buttons",
  // The tiles pair quantities 2, 1 and 0 with UNREAD, UNREAD_MANDATORY and READ. The pairs are
  // written by hand, so a changed quantity does not change its state.
  content: () => [
    state("button", button({ id: "plain", label, action })),
    state("primary", button({ id: "main", label, primary: true, action })),
    state("clear", button({ label, style: "clear", action })),
    state("destructive", button({ label: "Cancel unloading", destructive: true, action })),
    state("coloured", button({ label, color: "green", action })),
    state("with icon", button({ label: "Print label", icon: "print", action })),
    state("icon alone", button({ id: "print-label", icon: "print", action })),
    state("disabled", button({ label, isEnabled: false, action })),
    state("disabled, with its reason", button({ label, ...off, action })),
    state("busy for four seconds after a tap", button({ id: "slow", label, action: slow })),
    state(
      "actionBar: two actions",
      actionBar({
        actions: [
          { label: "Finish lane", action },
          { label: "Empty", primary: true, action },
        ],
      }),
    ),
    state(
      "actionBar: long words",
      actionBar({
        actions: [
          { label: "Change restrictions", action },
          { label: "Unload vehicle", action },
          { label: "Fahrzeugbereitstellung abschließen", primary: true, action },
        ],
      }),
    ),
    state(
      "actionBar: off, with the reason",
      actionBar({ actions: [{ label: "Start break", primary: true, ...off, action }] }),
    ),
    state(
      "iconButton",
      iconButton({ label: "Move blocking vehicle", icon: "car", action }),
      iconButton({ label: "Change vehicle position", icon: "place", action }),
      iconButton({ label: "Receive trailer", icon: "trailer", isEnabled: false, action }),
    ),
    state("linkButton", linkButton({ label: "Show all wagons", action })),
    state(
      "linkButton, disabled",
      linkButton({ label: "Show all wagons", isEnabled: false, action }),
    ),
    state(
      "navigationTile",
      navigationTile({
        title: "Resource actions",
        description: "Two are waiting",
        quantity: 2,
        state: "UNREAD",
        action,
      }),
      navigationTile({ title: "Open check lists", quantity: 1, state: "UNREAD_MANDATORY", action }),
      navigationTile({ title: "Open check lists", quantity: 0, state: "READ", action }),
    ),
  ],
};
