import { ZebraPrinter } from "./plugins.ts";

const patience = 30_000;

/** Connects to the printer at hand, unless that has been done. */
async function connect() {
  const { connected } = await ZebraPrinter.isConnected();
  if (connected) return;
  const { printers } = await ZebraPrinter.discover();
  if (!printers[0]) throw "No printer found";
  await ZebraPrinter.connect({ address: printers[0].address });
}

/** A printer that is switched off may never answer, and the user's next scan waits for this. */
export const print = (label: string) =>
  Promise.race([
    connect().then(() => ZebraPrinter.print({ label })),
    new Promise((_, refuse) => setTimeout(refuse, patience, "The printer does not answer")),
  ]);
