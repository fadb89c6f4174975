import { control, type InputOptions } from "./control.ts";

export const textInput = control<InputOptions<string | undefined>>("textInput");
export const numberInput = control<InputOptions<number | undefined>>("numberInput");
