/** The user of a tablet has chosen the phone's layout. Plain text, since the pages read it before the app. */
const key = "general.force-phone";

export const isPhoneForced = () => localStorage.getItem(key) === "true";
export const forcePhone = (isForced: boolean) => localStorage.setItem(key, String(isForced));
