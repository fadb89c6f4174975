declare global {
  interface Window {
    /** Milliseconds: from the start of the page to the rows, or from a key to its effect. */
    painted?: number;
    /** Milliseconds from the start of the page until the last row stands. */
    complete?: number;
  }
}

/** The next task in a hurry: the frame has been painted, what the page does then has not begun. */
const onceSeen = (note: () => void) => scheduler.postTask(note, { priority: "user-blocking" });

/** Called when the work is done: notes the time at which it can be seen. */
export function notePainted(since = 0) {
  requestAnimationFrame(() =>
    onceSeen(() => {
      window.painted = performance.now() - since;
    }),
  );
}
/** Rows may be drawn in several frames. */
export function noteLastOf(rows: number) {
  requestAnimationFrame(() => {
    if (document.querySelectorAll(".list > .item").length < rows) noteLastOf(rows);
    else
      onceSeen(() => {
        window.complete = performance.now();
      });
  });
}
export function noteKeys() {
  addEventListener("input", ({ timeStamp }) => notePainted(timeStamp), { capture: true });
}
