import {
  bound,
  type Control,
  type DataModel,
  hasAccessRight,
  type Readable,
  type RoleAccessItem,
  roleAccessItemsModel,
  type Source,
  toggleButtons,
} from "#platform";
import type { AdditionalService } from "#services/visits/visit-api.ts";
import type { LoadingDirection } from "#services/visits/visits.ts";
import { getIcon } from "../icons.ts";

/** They are booked with vehicles that arrive. */
export const hideAdditionalServices = (
  rights: readonly RoleAccessItem[] | undefined,
  direction: LoadingDirection | null | undefined,
): boolean =>
  direction === "LOADING" || !hasAccessRight(rights, "ZIB.YMT.TALLY.ADDITIONALSERVICES");

export const servicesHidden = (
  direction: Source<LoadingDirection | null | undefined>,
): Readable<boolean> => bound([roleAccessItemsModel(), direction], hideAdditionalServices);

/** There is room for so many buttons. */
const offered = 4;

export const buildAdditionalServiceChoices = ({
  servicesTypes,
  additionalServices,
  loadingDirection,
}: {
  servicesTypes: DataModel<string[] | undefined>;
  additionalServices: DataModel<AdditionalService[] | undefined>;
  loadingDirection: Source<LoadingDirection | null | undefined>;
}): Control =>
  toggleButtons<string>({
    id: "service-types",
    data: servicesTypes,
    hidden: servicesHidden(loadingDirection),
    buttons: bound([additionalServices], (services) =>
      services?.slice(0, offered).map(({ key, label, icon }) => ({
        value: key,
        title: label,
        icon: getIcon("Service", icon),
      })),
    ),
  });
