import { does, type Step } from "../actions/step.ts";
import { app } from "../app.ts";
import { tell } from "../feedback.ts";
import { textOf } from "../models/bound.ts";
import { read, type Source } from "../models/readable.ts";

type Text = string | null | undefined;

/** What the backend's data holds as an address may as well be a script. */
const isPage = (address: string) => /^https?:\/\/[^\s/]/i.test(address);

/** Opens a page beside the app. Any address but http and https is refused. */
export const openUrl = ({ url }: { url: Source<Text> }): Step =>
  does(() => {
    const address = read(url)?.trim() ?? "";
    if (isPage(address)) app.around.device.open(address);
    else tell({ message: textOf("bxl.openUrl.refused"), type: "ERROR" });
  });

/** Hands the number to the phone, without the blanks and brackets that people write into it. */
export const callNumber = (number: Source<Text>): Step =>
  does(() => {
    const digits = read(number)?.replace(/[^\d+*#]/g, "");
    // "#" would begin a fragment.
    if (digits) app.around.device.open(`tel:${digits.replaceAll("#", "%23")}`);
  });
