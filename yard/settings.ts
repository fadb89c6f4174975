import { readSettings } from "../scripts/prepare.mjs";
import { enlarge } from "./first/large.ts";
import { Yard, type YardOptions } from "./yard.ts";

/**
 * A yard as the settings want it. They stand in the environment or in `.env`:
 * TARVIO_PASSWORD is everybody's password; without one, a new one is made at each start.
 * TARVIO_YARD=large fills the terminal with 5,000 vehicles and 5,000 orders.
 */
export function openYard(options: YardOptions = {}): Yard {
  const { TARVIO_PASSWORD: password = crypto.randomUUID().slice(0, 8), TARVIO_YARD } =
    readSettings();
  const change = TARVIO_YARD === "large" ? enlarge : undefined;
  return new Yard({ password, change, ...options });
}

export function whoCanSignIn({ terminal, password }: Yard) {
  const lines = terminal.people.map(
    ({ userName, systemType, roles }) =>
      `  ${userName.padEnd(12)} ${systemType}  ${roles.join(", ")}`,
  );
  return `Sign in with the password "${password}" as\n${lines.join("\n")}\n`;
}
