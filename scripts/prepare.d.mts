export const root: string;
export function readSettings(): Record<string, string | undefined>;
export function installPackages(): void;
export function findBrowser(): string;
