declare global {
  interface Window {
    /** Milliseconds: from the start of the page to the rows, or from a key to its effect. */
    painted?: number;
    /** Milliseconds from the start of the page until the last row stands. */
    complete?: number;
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
/** Rows may be drawn in several frames. */
export function noteLastOf(rows: number) {
  requestAnimationFrame(() => {
    if (document.querySelectorAll(".list > .item").length < rows) noteLastOf(rows);
    else
      setTimeout(() => {
        window.complete = performance.now();
      });
  });
}
export function noteKeys() {
  addEventListener("input", ({ timeStamp }) => notePainted(timeStamp), { capture: true });
}
