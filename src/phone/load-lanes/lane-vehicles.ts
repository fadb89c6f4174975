// How the vehicles of dealer tours read.
import { displayNameOf } from "#library/formatters.ts";
import type { Tag } from "#platform";
import type { AdditionalDataDefinition } from "#services/basics.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type { LoadLane } from "#services/visits/load-lane-api.ts";

/** Where the vehicles of a lane go; the first that has a destination speaks for all. */
export const nextDestinationOf = ({ handlingUnits = [] }: LoadLane): string =>
  handlingUnits.map(({ nextDestination }) => displayNameOf(nextDestination)).find(Boolean) ?? "";

type BadgeBuilder = (definition: AdditionalDataDefinition, value: string) => Tag;

/** One for each badge that the office has defined, and the vehicle has. */
export const badgeAdditionalDataFormatter =
  (build: BadgeBuilder) =>
  (
    definitions: readonly AdditionalDataDefinition[] | undefined,
    { additionalData = [] }: Pick<HandlingUnit, "additionalData">,
  ): Tag[] =>
    (definitions ?? [])
      .filter(({ type }) => type === "BADGE")
      .flatMap((definition) => {
        const value = additionalData.find(({ key }) => key === definition.key)?.value;
        return value ? [build(definition, value)] : [];
      });
