/** Takes a dialog back to its scan: the vehicle before is done. */
export const AdvancedReceiveReloadHint = { CLEAR_SELECTED_VIN: "CLEAR_SELECTED_VIN" } as const;
