import { button } from "#platform";
import { type Page, state } from "../state.ts";

export const buttonPage: Page = {
  title: "Buttons",
  content: () => [state("default", button({ id: "plain", label: "Confirm position", action: [] }))],
};
