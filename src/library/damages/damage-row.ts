import { type Action, bound, type Control, type Icon, listItem, text } from "#platform";
import type { Damage } from "#services/units/damages.ts";
import { getColor, getIcon } from "../icons.ts";

/** For the quick report with marks on a picture. */
export const minorDamageMarkerIcon: Icon = { glyph: "circle" };
export const majorDamageMarkerIcon: Icon = { glyph: "triangle" };

/** How bad it is, for as long as somebody has to see to it. */
function severityIcon({ severity, released }: Damage): Icon {
  if (released) return { glyph: "check", color: "green" };
  const image = severity?.iconImage;
  return image
    ? { glyph: getIcon("DamageIcons", image), color: getColor("DamageIcons", image) }
    : { glyph: getIcon("TallyDisplayIcon", "WARNING"), color: "red" };
}

/** A damage in a list: its whole code, what is damaged and how. */
export function damageRow(damage: Damage, action?: Action): Control {
  const { area, type, severity, remark } = damage;
  const isWhole = area && type && severity;
  return listItem({
    id: "damage",
    identifier: isWhole
      ? bound([text("zib.damageCode")], (name) => `${name} ${area.key}${type.key}${severity.key}`)
      : undefined,
    // A quick report knows no area, only a comment.
    title: area?.name || remark || "...",
    subTitle: type?.name,
    icon: severityIcon(damage),
    action,
  });
}
