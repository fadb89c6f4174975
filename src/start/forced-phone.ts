/** What a tablet opens. Plain text, since the pages read it before the app: only "true" forces the phone's layout. */
const key = "general.force-phone";

export const isPhoneForced = () => localStorage.getItem(key) === "true";
export const hasChosen = () => localStorage.getItem(key) !== null;
export const forcePhone = (isForced: boolean) => localStorage.setItem(key, String(isForced));
