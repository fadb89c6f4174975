import type { DamageApi } from "#services/units/damage-api.ts";
import { findByKey, type Handlers, newKey } from "../desk.ts";
import { damageOutlines, vehicleOutline } from "../first/vehicle-outline.ts";
import { unitRecord } from "../records.ts";
import type { StoredDamage, Terminal } from "../terminal.ts";

const findDamage = ({ units }: Terminal, key: string) =>
  findByKey(
    units.flatMap(({ damages }) => damages),
    key,
    "Damage",
  );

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
    getDamagePicture: (_, { terminal }) => ({
      image: vehicleOutline(),
      data: damageOutlines.map(({ keys, polyline }) => ({
        areas: terminal.catalogues.damageAreas.filter(({ key }) => keys.includes(key)),
        polyline,
      })),
    }),
  } satisfies Handlers<typeof DamageApi>,
};
