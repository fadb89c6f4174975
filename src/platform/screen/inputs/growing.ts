import { useEffect, useRef, useState } from "preact/hooks";

/** More than a screen holds, and drawn at once on a slow device. */
const step = 40;

/**
 * How many of many items to draw. More follow when the user comes near the end, where `end` stands; what is another
 * list, by `name`, begins anew.
 */
export function useGrowing(name: string, first: number) {
  const end = useRef<HTMLParagraphElement>(null);
  const [grown, setGrown] = useState({ name, count: 0 });
  const count = Math.max(first + step, grown.name === name ? grown.count : 0);
  useEffect(() => {
    const element = end.current;
    if (!element) return;
    const isNear = ([entry]: IntersectionObserverEntry[]) => {
      if (entry!.isIntersecting) setGrown({ name, count: count + 2 * step });
    };
    const root = element.closest(".body");
    const watch = new IntersectionObserver(isNear, { root, rootMargin: "1000px" });
    watch.observe(element);
    return () => watch.disconnect();
  });
  return { count, end };
}
