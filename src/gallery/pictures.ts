// Drawn here, so that the gallery needs no files of its own.
const picture = (size: string, shapes: string) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${size}" width="${size.split(" ")[0]}" height="${size.split(" ")[1]}">${shapes}</svg>`,
  )}`;

/**
 * Drawn on a grid of 160 by 112 and scaled by 4, which fills the 640 by 448 view box; change the
 * size and the scale together. The "#" of the colours is fine here because picture() encodes the
 * markup: a bare one would end the data of the URL.
 */
export const carPhoto = picture(
  "640 448",
  `<g transform="scale(4)"><path fill="#98a6b1" d="M0 0h160v112H0z"/><path fill="#566571" d="M0 76h160v36H0z"/>
  <path fill="#143a75" d="M22 84V62l14-6 18-22h48l22 24 16 6v20z"/>
  <path fill="#a8d1ff" d="M58 38h20v18H44zM82 38h18l16 18H82z"/>
  <circle cx="46" cy="84" r="11" fill="#0b1419"/><circle cx="114" cy="84" r="11" fill="#0b1419"/></g>`,
);
/**
 * A single stroke with no fill and no background, so whatever lies behind the image shows through.
 */
export const signature = picture(
  "600 280",
  `<path fill="none" stroke="#0b1419" stroke-width="5" d="M120 192c40-100 88-140 92-88-4 44-48 100-40 104 12 4 52-72 68-64 10 6-16 56 0 56s28-40 44-40 8 36 28 36 60-44 168-28"/>`,
);
/** A car from above. */
export const carOutline = picture(
  "344 168",
  `<g transform="translate(4 -36) matrix(0 -1 1 0 0 240)" fill="#ffffff" stroke="#6b7a86" stroke-width="2">
  <path d="M70 8q50-10 100 0l6 22H64z"/><path d="M64 32h112l4 62H60z"/><path d="M66 97h108l-10 36H76z"/>
  <path d="M78 136h84v84H78z"/><path d="M76 223h88l10 30H66z"/><path d="M62 256h116l-4 46H66z"/>
  <path d="M66 305h108l-8 20q-46 8-92 0z"/></g>`,
);
