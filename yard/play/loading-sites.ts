/*
 * Shows loading sites by group, and changes their slots and locks. Groups are not stored: they are
 * put together from the sites on each call, so their counts follow a lock at once.
 */
import type { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import { type Desk, findByCode, type Handlers, refuse } from "../desk.ts";

const sitesOf = ({ terminal }: Desk, group: string) =>
  terminal.loadingSites.filter((site) => site.group === group);
function setLocked({ terminal }: Desk, codes: readonly string[], isLocked: boolean) {
  // Run for its check alone, before the first site is changed, so that an unknown code doesn't
  // leave half of the list locked.
  for (const code of codes) findByCode(terminal.loadingSites, code, "Loading site");
  for (const site of terminal.loadingSites) if (codes.includes(site.code)) site.isLocked = isLocked;
}

export const loadingSites = {
  DeliveryApi: {
    getLoadingSiteGroups(_, desk) {
      const { loadingSites: sites } = desk.terminal;
      return [...new Set(sites.map(({ group = "" }) => group))].map((code) => {
        const own = sitesOf(desk, code);
        // Of five sites with two locked, two are closed and three are open.
        const closedPositionsCount = own.filter(({ isLocked }) => isLocked).length;
        return {
          code,
          name: own[0]?.groupName,
          closedPositionsCount,
          openPositionsCount: own.length - closedPositionsCount,
        };
      });
    },
    getGroupLoadingSites: ({ key }, desk) => sitesOf(desk, key),
    loadingSiteChangeSlots({ loadingSiteChangeSlotsRequest: asked }, { terminal }) {
      const site = findByCode(terminal.loadingSites, asked.code, "Loading site");
      // Zero is allowed; -1, 2.5 and NaN are refused before the site is touched.
      if (!Number.isInteger(asked.currentSlots) || asked.currentSlots < 0)
        refuse(`${asked.currentSlots} is no number of slots`);
      site.currentSlots = asked.currentSlots;
      site.currentSlotsReason = asked.currentSlotsReason;
    },
    lockLoadingSites: ({ loadingSites: { sites } }, desk) => setLocked(desk, sites, true),
    unlockLoadingSites: ({ loadingSites: { sites } }, desk) => setLocked(desk, sites, false),
  } satisfies Handlers<typeof DeliveryApi>,
};
