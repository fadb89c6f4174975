/*
 * Supplies the gallery with sample vehicles, steps, a request and a small PDF. The vehicles are
 * computed from their index alone, without chance or clock, so the same count gives the same list.
 * The steps do nothing or take four seconds, and the request carries the operation name that the
 * sample backend leaves pending.
 */
import { does, type Step } from "#platform";
import { wait } from "#platform/actions/runs.ts";
import { step } from "#platform/actions/step.ts";

export interface Vehicle {
  key: string;
  model: string;
  colour: string;
  lane: string;
  due: string;
  group: string;
}
const models = ["Norda 4 Touring", "Kestrel GT", "Tamar Van L2", "Velio One"];
const colours = ["Fjord blue", "Chalk white", "Signal grey", "Moss green"];
const letters = "ABCDEFGHJKLMNPRSTUVWXYZ";

/** As many as asked for, always the same. */
export const vehicles = (count: number): Vehicle[] =>
  Array.from({ length: count }, (_, index) => {
    // Steps through the 23 letters, which leave out I, O and Q, and starts over at the end: index
    // 10 with step 3 gives 30 % 23 = 7, an H.
    const letter = (step: number) => letters[(index * step) % letters.length];
    // Index 1 gives the key VKTBEGDG1WM045653, lane A02-2, due 15:05 and group UNLOAD; indexes
    // divisible by 3 are LOAD. Padding and slicing hold the number at six digits, also when it
    // passes 999999.
    return {
      key: `VKT${letter(1)}EG${letter(3)}G1WM${String(45036 + index * 617)
        .padStart(6, "0")
        .slice(-6)}`,
      model: models[index % models.length]!,
      colour: colours[(index * 3) % colours.length]!,
      lane: `A${String((index % 24) + 1).padStart(2, "0")}-${(index % 9) + 1}`,
      due: `${14 + (index % 5)}:${String((index * 5) % 60).padStart(2, "0")}`,
      group: index % 3 ? "UNLOAD" : "LOAD",
    };
  });

/** A command that takes its time. */
export const slow: Step = step(function* () {
  yield* wait(new Promise((done) => setTimeout(done, 4000)));
  return true;
});
export const nothing: Step = does(() => {});

/** The sample backend never answers it. */
export const unanswered = { service: "Gallery", operation: "unanswered", record: {} };

/** One page with a few words on it. */
export const samplePdf = `data:application/pdf;base64,${btoa(`%PDF-1.4
1 0 obj<</Type/Catalog/Pages 2 0 R>>endobj
2 0 obj<</Type/Pages/Kids[3 0 R]/Count 1>>endobj
3 0 obj<</Type/Page/Parent 2 0 R/MediaBox[0 0 300 400]/Contents 4 0 R/Resources<</Font<</F 5 0 R>>>>>>endobj
4 0 obj<</Length 44>>stream
BT /F 24 Tf 30 340 Td (Loading scheme) Tj ET
endstream endobj
5 0 obj<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>endobj
trailer<</Root 1 0 R>>`)}`;
