import { type Content, type ControlOptions, control } from "./control.ts";

export interface ContainerOptions extends ControlOptions {
  content: Content;
}
export const column = control<ContainerOptions>("column", {
  inside: (container) => ({ content: container.option<Content>("content") }),
});
