import type { DamageApi } from "../../src/platform/backend/services/damage-api.ts";
import { findByKey, type Handlers, newKey } from "../desk.ts";
import { unitRecord } from "../records.ts";
import type { StoredDamage, Terminal } from "../terminal.ts";

const findDamage = ({ units }: Terminal, key: string) =>
  findByKey(
    units.flatMap(({ damages }) => damages),
    key,
    "Damage",
  );

/** A car from above, whose areas can be touched. */
const picture = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" width="300" height="600" fill="none" stroke="#444" stroke-width="4"><rect x="50" y="20" width="200" height="560" rx="60"/><path d="M70 170h160M70 430h160M150 170v260"/></svg>',
)}`;
const rectangle = (left: number, top: number, right: number, bottom: number) => [
  [left, top],
  [right, top],
  [right, bottom],
  [left, bottom],
];

export const damages = {
  DamageApi: {
    getDamagesForHandlingUnit: ({ key }, { terminal }) =>
      unitRecord(terminal, findByKey(terminal.units, key, "Unit")).damages ?? [],
    saveDamage({ key, damage }, { terminal }) {
      const { damages } = findByKey(terminal.units, key, "Unit");
      const index = damages.findIndex((one) => one.key === damage.key);
      if (index < 0) {
        const added: StoredDamage = {
          ...damage,
          key: newKey(terminal),
          photos: damage.photos ?? [],
        };
        damages.push(added);
        return { damageKey: added.key };
      }
      // The whole damage is sent anew, but for what a device may not know.
      const { photos, signature, additionalData } = damages[index]!;
      damages[index] = { photos, signature, additionalData, ...damage } as StoredDamage;
      return { damageKey: damage.key };
    },
    saveEasyDamage({ key, damage: { comment } }, { terminal }) {
      findByKey(terminal.units, key, "Unit").damages.push({
        key: newKey(terminal),
        remark: comment,
        released: false,
        photos: [],
      });
    },
    getAllDamagePhotos: ({ key }, { terminal }) => findDamage(terminal, key).photos,
    getDamageSignature: ({ key }, { terminal }) => ({
      signature: findDamage(terminal, key).signature,
    }),
    damageResolve({ damageKey, request: { photos, remark, signature } }, { terminal }) {
      const damage = findDamage(terminal, damageKey);
      damage.photos = [...damage.photos, ...photos];
      damage.remark = remark ?? damage.remark;
      damage.signature = signature ?? damage.signature;
      damage.released = true;
    },
    getDamagePicture: (_, { terminal }) => {
      const [front, side, roof] = terminal.catalogues.damageAreas;
      return {
        image: picture,
        data: [
          { areas: [front!], polyline: rectangle(50, 20, 250, 170) },
          { areas: [side!], polyline: rectangle(50, 170, 150, 430) },
          { areas: [roof!], polyline: rectangle(150, 170, 250, 430) },
        ],
      };
    },
  } satisfies Handlers<typeof DamageApi>,
};
