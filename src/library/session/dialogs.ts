import { lazyDialog } from "#platform";

export const LegalDialog = lazyDialog(async () => (await import("./legal-dialog.ts")).LegalDialog);
