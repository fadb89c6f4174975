import {
  createRestrictionInputs,
  noteUsedSlot,
  type RestrictionValues,
  restrictionsOf,
  unlessRestrictionIsMissing,
} from "#library/visits/restrictions.ts";
import { knownUnitOf, TallyScan, type TallyScanValues } from "#library/visits/tally-scan.ts";
import { verdictView } from "#library/visits/verdict-view.ts";
import { visitCount } from "#library/visits/visit-count.ts";
import {
  actionBar,
  bound,
  type Control,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  hiddenUnlessRight,
  infoBox,
  roleAccessItemsModel,
  text,
} from "#platform";
import { FeatureFlag } from "#services/session/session.ts";
import { VisitApi } from "#services/visits/visit-api.ts";
import { vinInfoContextMenu } from "../vehicles/vin-info-menu.ts";
import { inspectUnit, resumeAfterInspection } from "./inspection.ts";
import { nextVin, offlineWork, readVisit } from "./tally-page.ts";
import { updateRestrictions } from "./update-restrictions-popover.ts";

const id = "tally-scan-outgoing-dialog";

interface OutgoingParameters {
  /** The very values of the set-up: what is changed here holds there, too. */
  restrictions: DialogValues<RestrictionValues>;
}

/** Vehicle after vehicle goes on board. */
export function TallyScanOutgoingDialog(
  values: DialogValues<TallyScanValues>,
  { restrictions }: OutgoingParameters,
): DialogView {
  const { selectedVin, verdict, displayAction, currentVisit } = values;
  values.currentVisit = readVisit(restrictions.visit.value);
  const offline = offlineWork(FeatureFlag.OFFLINETALLYOUTGOING);
  const scan = new TallyScan(values, {
    command: VisitApi.handleOutgoingTallyScan,
    unanswered: { barcode: "", unloadVin: false, updateRestrictions: false },
    form: () => ({ restrictions: restrictionsOf(restrictions, currentVisit) }),
    accepted: ({ asked, answer: { displayIcon } }) =>
      (displayIcon === "LOAD" || displayIcon === "UPDATE") &&
      noteUsedSlot(restrictions, currentVisit, asked.restrictions),
    inspect: inspectUnit(selectedVin, id),
  });
  resumeAfterInspection(scan);

  return dialogView({
    id,
    header: {
      title: bound([currentVisit], (visit) => visit?.code),
      subTitle: "zib.LOADING",
      contextMenu: bound([roleAccessItemsModel(), verdict], (rights, last) => {
        const unit = knownUnitOf(last);
        return unit && { actions: vinInfoContextMenu(rights, unit) };
      }),
    },
    onClosed: offline.end,
    reads: [currentVisit],
    content: [
      offline.choice,
      placeOnBoard(restrictions),
      ...createRestrictionInputs(restrictions, currentVisit),
      ...visitCount(currentVisit, "load"),
      nextVin(scan, unlessRestrictionIsMissing(restrictions, scan.search)),
      verdictView(verdict, { infoId: "additional-info" }),
    ],
    footer: actionBar({
      actions: bound(
        [verdict, displayAction, featureFlagModel(FeatureFlag.ALLOWTALLYSCANRESTRICTIONSUPDATE)],
        (last, offered, mayUpdate) =>
          last &&
          (offered === "ALLOW" || offered === "UNLOAD") && [
            mayUpdate && {
              id: "update-restrictions",
              label: "zib.update-restrictions",
              action: updateRestrictions(
                restrictions,
                currentVisit,
                knownUnitOf(last)?.key ?? last.asked.handlingunit,
                scan.sendAgain(last, ({ allow }) => ({
                  allow: allow || offered === "ALLOW",
                  updateRestrictions: true,
                  unloadVin: false,
                })),
              ),
            },
            offered === "ALLOW"
              ? {
                  id: "allow",
                  label: "zib.allow",
                  primary: true,
                  action: scan.sendAgain(last, () => ({ allow: true })),
                }
              : {
                  id: "unload-vin",
                  label: "zib.unloadVin",
                  destructive: true,
                  action: scan.sendAgain(last, ({ restrictions: sent }) => ({
                    unloadVin: true,
                    updateRestrictions: false,
                    barcode: "",
                    restrictions: { ...sent, slot: undefined, fuelTypes: [] },
                  })),
                },
          ],
      ),
    }),
  });
}

/** Where the next vehicle goes, as large as the verdict. */
const placeOnBoard = ({ deck, section }: DialogValues<RestrictionValues>): Control =>
  infoBox({
    id: "restriction-box",
    color: "primary",
    title: "zib.loading",
    description: bound(
      [deck, section, text("zib.deck"), text("zib.section")],
      (onDeck, inSection, deckWord, sectionWord) =>
        (onDeck ? ` ${deckWord} ${onDeck}` : "") +
        (inSection ? ` ${sectionWord} ${inSection}` : ""),
    ),
    hidden: bound(
      [deck, section, hiddenUnlessRight("ZIB.YMT.TALLY.RESTRICTIONINFOBADGE")],
      (onDeck, inSection, isHidden) => isHidden || (!onDeck && !inSection),
    ),
  });
