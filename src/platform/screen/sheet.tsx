import type { ComponentChildren } from "preact";
import { useLayoutEffect, useRef } from "preact/hooks";
import { classes } from "./icon.tsx";
import { Toasts } from "./toasts.tsx";

interface SheetProps {
  class?: "sheet" | "menu";
  /** Its place among the sheets that are open; toasts lie on the top one. */
  isTop?: boolean;
  /** What lies below stays in use, and keeps the focus. */
  isBeside?: boolean;
  label?: string;
  "data-dialog"?: string;
  onDismiss(): void;
  children: ComponentChildren;
}

/** A native modal dialog: it keeps the focus, and a tap beside it or Escape dismisses it. */
export function Sheet({
  class: kind = "sheet",
  isTop = true,
  isBeside = false,
  label,
  onDismiss,
  children,
  ...more
}: SheetProps) {
  const dialog = useRef<HTMLDialogElement>(null);
  useLayoutEffect(() => {
    const element = dialog.current!;
    if (!element.open) element.showModal();
    return () => element.close();
  }, []);
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: Escape comes as "cancel"
    <dialog
      ref={dialog}
      class={classes(kind, isBeside && "beside")}
      open={isBeside}
      aria-label={label}
      {...more}
      onCancel={(event) => {
        event.preventDefault();
        onDismiss();
      }}
      onClick={(event) => {
        if (event.target === dialog.current && isOutside(event, dialog.current!)) onDismiss();
      }}
    >
      {children}
      {isTop && <Toasts />}
    </dialog>
  );
}

function isOutside({ clientX, clientY }: MouseEvent, element: HTMLElement) {
  const { left, right, top, bottom } = element.getBoundingClientRect();
  return clientX < left || clientX > right || clientY < top || clientY > bottom;
}
