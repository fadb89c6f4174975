import "#platform/screen/styles/index.css";
import { forcePhone, hasChosen, isPhoneForced } from "./forced-phone.ts";

type Build = "phone" | "tablet";

const isTablet = Math.min(screen.width, screen.height) >= 600;
const fitting: Build = isTablet && !isPhoneForced() ? "tablet" : "phone";

function open(build: Build) {
  if (isTablet) forcePhone(build === "phone");
  location.replace(`${build}.html`); // the way back leads out of the app, not here again
}

for (const button of document.querySelectorAll("button")) {
  if (button.id === fitting) button.classList.add("main");
  button.addEventListener("click", () => open(button.id as Build));
}

// A tablet goes on by itself after a while: the first time, and as long as it has the phone's layout, or
// nobody would find back. "?choose" waits for ever.
const offersBoth = isTablet && (!hasChosen() || isPhoneForced());
const timeToChoose = 5000;
if (location.search !== "?choose") setTimeout(open, offersBoth ? timeToChoose : 0, fitting);
