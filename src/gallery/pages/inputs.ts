import { textInput } from "#platform";
import { type Page, state } from "../state.ts";

export const inputPage: Page = {
  title: "Inputs",
  content: () => [
    state("normal", textInput({ label: "Remark" })),
    state("required", textInput({ label: "Remark", required: true })),
  ],
};
