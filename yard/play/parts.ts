/*
 * Covers three jobs on parts: the cross-check of package labels, the receipt of purchase orders
 * and the moves of stock between storage positions. All of them work on the parts kept in the
 * terminal. A count from editPurchaseItem waits on its item until receivePurchaseItems books it
 * into stock, and later moves or damage reports take from that stock. Positions and quantities are
 * checked before anything is booked, so a refused request leaves the stock as it was.
 */
import { groupBy } from "#platform/group-by.ts";
import type {
  CrossCheckApi,
  CrossCheckResult,
  CrossCheckScanRequest,
  LabelType,
} from "#services/parts/cross-check-api.ts";
import type { PurchaseOrder, PurchaseOrderApi } from "#services/parts/purchase-order-api.ts";
import { findByCode, type Handlers, newKey, refuse } from "../desk.ts";
import { positionAt } from "../records.ts";
import type { Package, PartsOnSite, PurchaseItem, Terminal } from "../terminal.ts";

// ---- Labels

interface Label {
  type: LabelType;
  partNumber: string;
  /** Only the carrier's label names its package. */
  package?: Package;
}
function readLabel({ packages }: PartsOnSite, barcode: string | undefined): Label | undefined {
  // The barcode of a package is tried first, and only then the pattern below.
  const named = packages.find((one) => one.barcode === barcode);
  if (named) return { type: "MOVRA", partNumber: named.partNumber, package: named };
  // "VDA-123" gives the type VDA and the part number 123. "VDA-" does not match, as at least one
  // character has to follow the dash, and the label is then unknown.
  const [, type, partNumber] = /^(VDA|GTL)-(.+)$/.exec(barcode ?? "") ?? [];
  return partNumber ? { type: type as LabelType, partNumber } : undefined;
}

/** How far the packages of a position are. */
function progressOf(terminal: Terminal, { position: code }: Package) {
  const there = terminal.parts.packages.filter(({ position }) => position === code);
  return {
    position: positionAt(terminal, code),
    currentCount: there.filter(({ isChecked }) => isChecked).length,
    totalCount: there.length,
  };
}
function check(terminal: Terminal, checked: Package): CrossCheckResult {
  // Set before the count, so that this package is included: with two of three checked before,
  // progress is 3 of 3 and the answer is FINISH. A repeated check does not count twice, since the
  // count goes by the flag.
  checked.isChecked = true;
  const progress = progressOf(terminal, checked);
  const isLast = progress.currentCount === progress.totalCount;
  return {
    nextAction: isLast ? "FINISH" : "SUCCESS",
    partDescription: checked.partDescription,
    ...progress,
  };
}

function override(
  terminal: Terminal,
  { firstBarcode, pin }: CrossCheckScanRequest,
): CrossCheckResult {
  const { packages, overridePin } = terminal.parts;
  if (pin !== overridePin) return { nextAction: "WRONGPIN", message: "Wrong PIN" };
  // The package is checked by its own label alone, without comparing a second one. That label has
  // to be the one sent as firstBarcode.
  const named = packages.find(({ barcode }) => barcode === firstBarcode);
  return named ? { ...check(terminal, named), labelType: "MOVRA" } : unknownLabel;
}
const unknownLabel: CrossCheckResult = {
  nextAction: "INVALIDBARCODE",
  message: "This is no label of a package",
};

/**
 * Takes one scan and, if there was one, the scan before it. A package label followed by a VDA
 * label, or the other way round, makes a pair and its part numbers are compared. A single scan, or
 * two of one kind, is answered with the label type to scan next. Nothing is kept between scans, so
 * the client has to send the first barcode again.
 */
function pair(
  terminal: Terminal,
  { barcode, firstBarcode }: CrossCheckScanRequest,
): CrossCheckResult {
  const { parts } = terminal;
  const label = readLabel(parts, barcode);
  if (!label) return unknownLabel;
  const first = readLabel(parts, firstBarcode);
  const { type: labelType, partNumber } = label;
  // A pair that reaches the comparison has exactly one package label, and this is its package
  // whichever came first.
  const named = label.package ?? first?.package;
  // Only for display: without a package label, any package with the same part number supplies the
  // description and the position.
  const shown = named ?? parts.packages.find((one) => one.partNumber === partNumber);
  const read = {
    labelType,
    partNumber,
    partDescription: shown?.partDescription,
    ...progressOf(terminal, shown ?? parts.packages[0]!),
  };
  // Two labels of one kind belong to two packages: the second one begins anew.
  if (!first || !named || !first.package === !label.package)
    return {
      ...read,
      nextAction: "NEXTSCAN",
      nextLabelType: label.package ? label.package.labelType : "MOVRA",
    };
  // The package stays unchecked, and the progress in the answer is unchanged.
  if (first.partNumber !== partNumber) return { ...read, nextAction: "MISMATCH" };
  // The order of the spreads matters: check counts again after setting the flag, and its figures
  // have to replace the older ones in read.
  return { ...read, ...check(terminal, named) };
}

// ---- Stock

const storageAt = (terminal: Terminal, code: string) => {
  const position = findByCode(terminal.positions, code, "Storage position");
  return position.use === "storage" ? position.code : refuse(`${code} is no storage position`);
};

/**
 * Keeps one row for each part and position by adding to an existing row, which take relies on when
 * it looks at the first match only.
 */
function put({ stock }: PartsOnSite, partNo: string, position: string, quantity: number) {
  const there = stock.find((one) => one.partNo === partNo && one.position === position);
  if (there) there.quantity += quantity;
  else stock.push({ partNo, position, quantity });
}
function take(parts: PartsOnSite, partNo: string, position: string, quantity?: number): number {
  const there = parts.stock.find((one) => one.partNo === partNo && one.position === position);
  // Without a quantity everything at the position is taken. From 10 pieces, 4 leaves 6 and no
  // quantity takes all 10; 0, 11 or a position without the part is refused before anything
  // changes.
  const taken = quantity ?? there?.quantity ?? 0;
  if (!there || taken <= 0 || taken > there.quantity)
    return refuse(`At ${position} there are ${there?.quantity ?? 0} pieces of ${partNo}`);
  there.quantity -= taken;
  // Empty rows go, so a part without stock is unknown to getStoragePart. The array is replaced, so
  // a reference to the old one must not be used after this call.
  parts.stock = parts.stock.filter((one) => one.quantity > 0);
  return taken;
}

// ---- Purchase orders

const openQuantity = ({ orderedQuantitySum, receivedQuantitySum }: PurchaseItem) =>
  Math.max(0, orderedQuantitySum - receivedQuantitySum);

const findItem = ({ purchaseItems }: PartsOnSite, nr: string) =>
  purchaseItems.find((one) => one.nr === nr) ?? refuse(`Item ${nr} is unknown`);

/** Those that still wait for something. */
function openOrders({ purchaseItems }: PartsOnSite): PurchaseOrder[] {
  const orders = groupBy(purchaseItems, ({ purchaseOrderNumber }) => purchaseOrderNumber);
  // An item that got more than was ordered counts as 0 and does not offset others: 10 ordered with
  // 4 received, and 5 ordered with 7 received, leave 6 open and not 4. The status shown is that of
  // the first item.
  return [...orders]
    .map(([orderReference, items]) => ({
      orderReference,
      pendingOrderedQuantity: items.reduce((sum, item) => sum + openQuantity(item), 0),
      orderStatus: items[0]!.itemStatus,
    }))
    .filter(({ pendingOrderedQuantity }) => pendingOrderedQuantity > 0);
}

/** What nobody has counted has come as it was ordered, and lies on the first shelf. */
function receive(parts: PartsOnSite, item: PurchaseItem) {
  // Read before the received sum grows, as the open quantity depends on that sum. A count of 0 is
  // kept as 0; only an item without a count falls back to the open quantity.
  const quantity = item.counted?.actualorderedQuantitySum ?? openQuantity(item);
  const { storagePosition = "S1", damagePosition, damageCount = 0 } = item.counted ?? {};
  // A damage count without a damage position is ignored, and all pieces go to the storage
  // position.
  const damaged = damagePosition ? damageCount : 0;
  put(parts, item.partNr, storagePosition, quantity - damaged);
  if (damagePosition && damaged) put(parts, item.partNr, damagePosition, damaged);
  // Damaged pieces count as received too. With 10 counted and 3 of them damaged, 7 go to storage,
  // 3 to the damage position, and the sum grows by 10.
  item.receivedQuantitySum += quantity;
  // The count is used up, so a further delivery does not book it again. Photos can no longer be
  // added under its number.
  item.counted = undefined;
  // With 10 ordered and 8 counted, 2 stay open, and the item can be counted and received again.
  if (!openQuantity(item)) item.itemStatus = "RECEIVED";
}

export const parts = {
  CrossCheckApi: {
    crossCheckScan: ({ crossCheckRequest: scan }, { terminal }) =>
      scan.overrideReason ? override(terminal, scan) : pair(terminal, scan),
    getOpenChecks: ({ position }, { terminal }) => ({
      checks: terminal.parts.packages
        .filter((one) => one.position === position && !one.isChecked)
        .map(({ barcode, partNumber, partDescription }) => ({
          barcode,
          partNumber,
          partDescription,
        })),
    }),
  } satisfies Handlers<typeof CrossCheckApi>,

  PurchaseOrderApi: {
    // A part of the reference is enough to find an order.
    getPurchaseOrders: ({ orderReference: asked }, { terminal }) => ({
      purchaseOrders: openOrders(terminal.parts).filter(({ orderReference }) =>
        orderReference.includes(asked),
      ),
    }),
    // The count itself stays inside; the client only learns through the changed flag that there is
    // one.
    getPurchaseOrderItems: ({ orderReference }, { terminal }) => ({
      purchaseOrderItems: terminal.parts.purchaseItems
        .filter(({ purchaseOrderNumber }) => purchaseOrderNumber === orderReference)
        .map(({ counted, ...item }) => ({ ...item, changed: !!counted })),
    }),
    /** Counted again, the new figures count. */
    editPurchaseItem({ purchaseItemNr, editPurchaseItemRequest: counted }, { terminal }) {
      const item = findItem(terminal.parts, purchaseItemNr);
      if (item.itemStatus === "RECEIVED") refuse(`Item ${item.nr} has been received`);
      // Called for the refusal alone: an unknown position, or one that is not for storage, stops
      // the request before the count is stored.
      storageAt(terminal, counted.storagePosition);
      if (counted.damagePosition) storageAt(terminal, counted.damagePosition);
      if ((counted.damageCount ?? 0) > counted.actualorderedQuantitySum)
        refuse("More pieces are damaged than have come");
      const nr = newKey(terminal);
      // A new count replaces the old one along with its photos, and the number given out earlier
      // leads nowhere from then on.
      item.counted = { ...counted, nr, photos: [] };
      return { purchaseItemDetailNr: nr };
    },
    uploadDamagePhotos({ purchaseItemDetailNr: nr, photo: { photo } }, { terminal }) {
      const item = terminal.parts.purchaseItems.find(({ counted }) => counted?.nr === nr);
      (item?.counted ?? refuse(`Nothing was counted under ${nr}`)).photos.push(photo);
    },
    receivePurchaseItems(
      { orderReference, receivePurchaseItemsRequest: { purchaseItemsIds } },
      { terminal: { parts } },
    ) {
      // All items are found and checked before the first is booked, so one wrong number means that
      // none of them is received.
      const items = purchaseItemsIds.map((nr) => findItem(parts, nr));
      for (const { nr, purchaseOrderNumber, itemStatus } of items) {
        if (purchaseOrderNumber !== orderReference) refuse(`${nr} is not of ${orderReference}`);
        if (itemStatus === "RECEIVED") refuse(`Item ${nr} has been received`);
      }
      for (const item of items) receive(parts, item);
    },

    getStoragePart({ partNo }, { terminal }) {
      const stored = terminal.parts.stock.filter((one) => one.partNo === partNo);
      if (!stored.length) refuse(`Part ${partNo} is unknown`);
      return {
        part: {
          quantity: stored.reduce((sum, { quantity }) => sum + quantity, 0),
          storagePositions: stored.map(({ position, quantity }) => ({ position, quantity })),
        },
      };
    },
    /** Without a quantity all that lies there moves. */
    changePartsStoragePosition({ partNo, changeStoragePositionRequest: move }, { terminal }) {
      // Checked before the pieces are taken, because a refusal after that would lose them from the
      // stock.
      const target = storageAt(terminal, move.newStoragePosition);
      const taken = take(terminal.parts, partNo, move.currentStoragePosition, move.quantity);
      put(terminal.parts, partNo, target, taken);
    },
    reportPartsDamage({ partNo, partsDamageRequest: damage }, { terminal }) {
      const target = storageAt(terminal, damage.damagePosition);
      // Arguments are evaluated first, so take has finished, and may have replaced the stock
      // array, before put reads it.
      put(
        terminal.parts,
        partNo,
        target,
        take(terminal.parts, partNo, damage.storagePosition, damage.damageCount),
      );
      const nr = newKey(terminal);
      // The pieces are already moved; this entry keeps the report so that photos can be added
      // under its number.
      terminal.parts.damages.push({ ...damage, nr, partNo, photos: [] });
      return { reportedDamageNo: nr };
    },
    uploadPartsDamagePhotos({ reportedDamageNo, photo: { photo } }, { terminal }) {
      const damage = terminal.parts.damages.find(({ nr }) => nr === reportedDamageNo);
      (damage ?? refuse(`Damage ${reportedDamageNo} is unknown`)).photos.push(photo);
    },
  } satisfies Handlers<typeof PurchaseOrderApi>,
};
