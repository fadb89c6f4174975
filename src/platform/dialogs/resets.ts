const resets = new Set<() => void>();
/** For state that a module keeps outside dialogs: the next user must not find it. */
export function resetAtLogout(reset: () => void) {
  resets.add(reset);
}
export function resetAll() {
  for (const reset of resets) reset();
}
