import type { TextSource } from "../models/bound.ts";
import type { DataModel } from "../models/model.ts";
import type { Source } from "../models/readable.ts";
import { control, type InputOptions } from "./control.ts";

export interface SignatureOptions extends InputOptions<string | null | undefined> {
  /** Pixels. */
  height?: number;
  hideClearButton?: boolean;
}
/** Its value is the picture as a data address; empty until something is drawn. */
export const signaturePad = control<SignatureOptions>("signaturePad");

export interface CheckFieldOptions extends InputOptions<string | null | undefined> {
  title?: TextSource;
}
/** A card that asks for a signature and then shows that it is done. */
export const checkField = control<CheckFieldOptions>("checkField");

/** Other members that a photo came with are kept. */
export interface TakenPhoto {
  /** The picture as a data address. */
  data?: string;
  /** The same in photos that the backend has sent. */
  imageCode?: string;
  instructionKey?: string;
  /** False for what came from the backend. */
  changed?: boolean;
}
export interface PhotoInstructionOptions {
  id: string;
  name: TextSource;
  mandatory?: boolean;
}
export interface PhotoCaptureOptions extends Omit<InputOptions<never>, "data" | "validate"> {
  instructions?: Source<readonly PhotoInstructionOptions[] | undefined>;
  /** One photo for each instruction that has been followed. */
  sequenceData?: DataModel<TakenPhoto[] | undefined>;
  /** Photos beyond the instructions. */
  allowOptional?: Source<unknown>;
  optionalData?: DataModel<TakenPhoto[] | undefined>;
}
export const photoCapture = control<PhotoCaptureOptions>("photoCapture");
