declare global {
  interface Window {
    /** Milliseconds: from the start of the page to the rows, or from a key to its effect. */
    painted?: number;
  }
}

/** Called when the work is done: notes the time at which it can be seen. */
export function notePainted(since = 0) {
  requestAnimationFrame(() =>
    // The frame that was asked for has been painted when the next task runs.
    setTimeout(() => {
      window.painted = performance.now() - since;
    }),
  );
}
export function noteKeys() {
  addEventListener("input", ({ timeStamp }) => notePainted(timeStamp), { capture: true });
}
