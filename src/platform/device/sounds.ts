import type { Sound } from "../app.ts";

interface Note {
  /** Hertz; a note that glides has two. */
  pitch: readonly [from: number, to: number];
  /** Seconds. */
  length: number;
  /** Before the next one. */
  rest?: number;
}

const repeated = (times: number, ...notes: Note[]) =>
  Array.from({ length: times }, () => notes).flat();

/**
 * Told apart by their rhythm and direction, not by their pitch alone: engines and a bad speaker leave little of
 * that. All lie where small speakers are loud.
 */
const tunes: Record<Sound, readonly Note[]> = {
  // one short chirp upwards
  SUCCESS: [{ pitch: [1400, 2800], length: 0.13 }],
  // two long, rough tones, the second one lower
  ERROR: [
    { pitch: [620, 620], length: 0.2, rest: 0.05 },
    { pitch: [440, 440], length: 0.34 },
  ],
  // three equal, quick beeps
  ALERT: repeated(3, { pitch: [2000, 2000], length: 0.08, rest: 0.06 }),
  // a siren
  ALARM: repeated(3, { pitch: [900, 2200], length: 0.2 }, { pitch: [2200, 900], length: 0.2 }),
};
const lengthOf = (tune: readonly Note[]) =>
  tune.reduce((sum, { length, rest = 0 }) => sum + length + rest, 0);

/** A click at the edges would sound like a fault of the speaker. */
const edge = 0.005;
const loudness = 0.6;

/** Square waves carry through noise, and need no file that would have to be fetched. */
export function sound(context: BaseAudioContext, name: Sound, at: number) {
  for (const { pitch, length, rest = 0 } of tunes[name]) {
    const tone = new OscillatorNode(context, { type: "square", frequency: pitch[0] });
    const volume = new GainNode(context, { gain: 0 });
    tone.frequency.setValueAtTime(pitch[0], at);
    tone.frequency.exponentialRampToValueAtTime(pitch[1], at + length);
    volume.gain.setValueAtTime(0, at);
    volume.gain.linearRampToValueAtTime(loudness, at + edge);
    volume.gain.setValueAtTime(loudness, at + length - edge);
    volume.gain.linearRampToValueAtTime(0, at + length);
    tone.connect(volume).connect(context.destination);
    tone.start(at);
    tone.stop(at + length);
    at += length + rest;
  }
}

let speaker: AudioContext | undefined;
let freeAt = 0;
const longestQueue = 1.5;

/** Browsers let a page speak only after the user has touched it. */
export function prepareSounds() {
  speaker ??= new AudioContext({ latencyHint: "interactive" });
  if (speaker.state !== "running") void speaker.resume();
}

/** Starts at once. Several in a row are heard one after the other, so that none covers a refusal. */
export function play(name: Sound) {
  prepareSounds();
  const now = speaker!.currentTime;
  const at = Math.max(now, freeAt);
  if (at - now > longestQueue) return; // nobody could tell any more what it belongs to
  sound(speaker!, name, at);
  freeAt = at + lengthOf(tunes[name]);
}
