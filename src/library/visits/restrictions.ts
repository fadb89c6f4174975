// What may be loaded onto a visit, and where on board. It stays from vehicle to vehicle, from the set-up on.
import {
  type Action,
  bound,
  type Control,
  callbackAction,
  type DialogValues,
  doneHere,
  dropWaitingScans,
  featureFlagModel,
  type Nothing,
  numberInput,
  observe,
  row,
  select,
  setDialogValue,
  text,
  textInput,
} from "#platform";
import type { CodeAndName } from "#services/basics.ts";
import type { FuelType } from "#services/units/handling-units.ts";
import type { BargeInfo, BargeSlot, TallyRestrictions } from "#services/visits/visit-api.ts";
import type { LoadingDirection, Visit } from "#services/visits/visits.ts";
import { refuseScan, tellNews } from "../commands.ts";
import { letSlotFollow } from "../yard/slot-input.ts";
import { keepPlace } from "./kept-place.ts";

/** Made by the set-up, and handed on as they are: a change in one dialog is a change in all. */
export interface RestrictionValues {
  visit: Visit;
  deck?: string | null;
  section?: string | null;
  slot?: number | null;
  maxHeight?: number | null;
  destination?: CodeAndName | null;
  destinationValid?: boolean;
  selectedFuelTypes?: FuelType[];
  /** The slots used last, as the backend knows them. */
  bargeInfos?: BargeInfo;
  /** Those that have been used since. */
  slotsUsedSince?: BargeSlot[];
}
type Values = DialogValues<RestrictionValues>;

/**
 * What is sent is what the form asks for as the office has the visit now: what nobody could see or change is left out.
 */
export const restrictionsOf = (
  { deck, section, slot, maxHeight, destination, selectedFuelTypes }: Values,
  { value: visit }: Values["visit"],
): TallyRestrictions => {
  const given = <T>(name: Restriction, value: T | null | undefined) =>
    isAsked(visit, name) ? (value ?? undefined) : undefined;
  const target = given("destination", destination.value);
  return {
    unloadDestinations: [],
    loadDestinations: target ? [target.code] : [],
    deck: given("deck", deck.value) ?? "",
    section: given("section", section.value) ?? "",
    waggon: "",
    slot: given("slot", slot.value),
    fuelTypes: given("fuelTypes", selectedFuelTypes.value)?.flatMap(({ code }) => code ?? []) ?? [],
    height: given("height", maxHeight.value),
  };
};

// ---- The next slot on deck

const remembersSlots = () => featureFlagModel("FILLBARGEINFORMATION");

/** The backend may send decks as numbers. */
const isSamePlace = (
  one: Pick<TallyRestrictions, "deck" | "section">,
  other: Pick<TallyRestrictions, "deck" | "section">,
) => String(one.deck) === String(other.deck) && String(one.section) === String(other.section);

/** Others load there, too: it is behind all that anybody has used. */
export function nextSlot(
  used: readonly BargeSlot[],
  place: Pick<BargeSlot, "deck" | "section">,
): number {
  const here = used.filter((one) => isSamePlace(one, place));
  return Math.max(0, ...here.map(({ slot }) => Number(slot))) + 1;
}

/** Whoever chooses deck and section goes on behind the slot that was used last there. */
export function followUsedSlots(values: Values, direction: LoadingDirection) {
  const { visit, deck, section, slot, bargeInfos, slotsUsedSince } = values;
  keepPlace(direction, visit.value.key, { deck, section, slot }, { slotsUsedSince });
  for (const place of [deck, section]) letSlotFollow(place, slot, { isTyped: true });
  const propose = () => {
    const place = { deck: deck.value ?? "", section: section.value ?? "" };
    if (!remembersSlots().value || !place.deck || !place.section) return;
    const used = [...(bargeInfos.value?.bargeInfo ?? []), ...(slotsUsedSince.value ?? [])];
    return setDialogValue(slot, nextSlot(used, place));
  };
  for (const model of [deck, section, bargeInfos]) observe([model], propose);
}

/** A vehicle stands in its slot; the next one gets the slot behind it, unless the user has gone elsewhere meanwhile. */
export const noteUsedSlot = (
  values: Values,
  visit: Values["visit"],
  sent: TallyRestrictions | undefined,
): Action =>
  callbackAction((): Action | Nothing => {
    const { deck, section, slot } = sent ?? {};
    if (!remembersSlots().value || !deck || !section || slot === undefined) return;
    const now = restrictionsOf(values, visit);
    const isStillHere = isSamePlace(now, { deck, section }) && now.slot === slot;
    const { slotsUsedSince } = values;
    return [
      setDialogValue(slotsUsedSince, [...(slotsUsedSince.value ?? []), { deck, section, slot }]),
      isStillHere && setDialogValue(values.slot, slot + 1),
    ];
  });

/** For the next vehicle, behind those that are on their way. */
const slotDue = ({ deck, section, slot }: Values) =>
  bound(
    [slot, deck, section, remembersSlots(), doneHere],
    (now, onDeck, inSection, isCounted, { length }) =>
      isCounted && onDeck && inSection && now ? now + length : now,
  );

/** What must be given may have been withdrawn meanwhile: nothing is loaded before it is chosen anew. */
export const unlessRestrictionIsMissing = ({ destinationValid }: Values, scan: Action): Action =>
  callbackAction(() =>
    destinationValid.value === false
      ? [refuseScan(text("form.missing", text("zib.destination"))), dropWaitingScans]
      : scan,
  );

// ---- On the form

type Restriction = keyof NonNullable<Visit["allowedLoadingRestrictions"]>;

/** A visit that restricts nothing allows every input. */
export const isAllowed = (visit: Visit | undefined, name: Restriction): boolean =>
  !visit?.allowedLoadingRestrictions || !!visit.allowedLoadingRestrictions[name]?.allowed;

const isMandatory = (visit: Visit | undefined) =>
  !!visit?.allowedLoadingRestrictions?.destination?.mandatory;
/** Whether the form has a field for it. */
function isAsked(visit: Visit | undefined, name: Restriction): boolean {
  const isOnShip = visit?.visitType === "VESSEL";
  switch (name) {
    case "deck":
    case "section":
      return isOnShip && isAllowed(visit, name);
    case "fuelTypes":
      return (
        isOnShip &&
        !!visit.allowedFuelTypes &&
        !!visit.allowedLoadingRestrictions?.fuelTypes?.allowed
      );
    case "destination":
      return isAllowed(visit, name) || isMandatory(visit);
    default:
      return isAllowed(visit, name);
  }
}

/** `visit` is the one that was read last. `onlyPlace`: where on board, not what may be loaded. */
export function createRestrictionInputs(
  values: Values,
  visit: Values["visit"],
  { onlyPlace = false } = {},
): Control[] {
  const hiddenUnlessAsked = (name: Restriction) => bound([visit], (now) => !isAsked(now, name));
  if (!onlyPlace) tellGoneDestination(values, visit);
  return [
    row({
      hidden: bound([visit], (now) => now?.visitType !== "VESSEL"),
      content: (["deck", "section"] as const).map((name) =>
        textInput({
          id: name,
          label: `zib.${name}`,
          data: values[name],
          hidden: hiddenUnlessAsked(name),
        }),
      ),
    }),
    numberInput({
      id: "slot",
      label: "zib.slot",
      data: values.slot,
      due: slotDue(values),
      decimals: 0,
      hidden: hiddenUnlessAsked("slot"),
    }),
    row({
      hidden: onlyPlace,
      content: [
        numberInput({
          id: "max-height",
          label: "zib.maxheight",
          data: values.maxHeight,
          min: 0,
          hidden: hiddenUnlessAsked("height"),
        }),
        select<CodeAndName>({
          id: "destination",
          label: "zib.destination",
          items: bound([visit], (now) => now?.loadDestinations),
          title: "code",
          description: "name",
          data: values.destination,
          required: bound([visit], isMandatory),
          isValid: values.destinationValid,
          hidden: hiddenUnlessAsked("destination"),
        }),
      ],
    }),
    select<FuelType>({
      id: "fuel-type",
      label: "zib.fuelType",
      multiple: true,
      search: true,
      items: bound([visit], (now) => now?.allowedFuelTypes),
      title: "code",
      description: "name",
      data: values.selectedFuelTypes,
      hidden: bound([visit], (now) => onlyPlace || !isAsked(now, "fuelTypes")),
    }),
  ];
}
/** Without it, vehicles for any other one may be loaded: that must not come unseen. */
const tellGoneDestination = ({ destination }: Values, visit: Values["visit"]) =>
  observe([visit], (now) => {
    const { value: chosen } = destination;
    const offered = now?.loadDestinations;
    const hasGone = chosen && offered && !offered.some(({ code }) => code === chosen.code);
    return hasGone && tellNews(text("zib.noLongerAvailable", chosen.code), { sticky: true });
  });
