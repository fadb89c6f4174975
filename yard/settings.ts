import { existsSync } from "node:fs";
import { Yard, type YardOptions } from "./yard.ts";

/**
 * A yard as the settings want it. They stand in the environment or in `.env`:
 * TARVIO_PASSWORD is everybody's password; without one, a new one is made at each start.
 */
export function openYard(options: YardOptions = {}): Yard {
  if (existsSync(".env")) process.loadEnvFile(".env");
  const { TARVIO_PASSWORD: password = crypto.randomUUID().slice(0, 8) } = process.env;
  return new Yard({ password, ...options });
}

export function whoCanSignIn({ terminal, password }: Yard) {
  const lines = terminal.people.map(
    ({ userName, systemType, roles }) =>
      `  ${userName.padEnd(12)} ${systemType}  ${roles.join(", ")}`,
  );
  return `Sign in with the password "${password}" as\n${lines.join("\n")}\n`;
}
