// Dialogs that both builds have. What is said here is the phone's own.

import { callNextPositionDialog } from "#library/deliveries/call-next-position-dialog.ts";

export const CallNextPositionDialog = callNextPositionDialog("zib.DeliveryCall.callDelivery");
