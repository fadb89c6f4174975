import { expect, test } from "vitest";
import { Texts } from "#platform/texts/texts.ts";
import type { Catalogue } from "#platform/texts/translate.ts";
import { DocumentationType, Priority } from "#services/basics.ts";
import {
  DeliveryActionType,
  DeliveryState,
  GateTaskType,
  LockingType,
} from "#services/deliveries/deliveries.ts";
import { JobStatus } from "#services/jobs/jobs.ts";
import { CheckListState } from "#services/orders/check-lists.ts";
import {
  ConfirmationCodeGroup,
  OrderActionLabel,
  PickingItemStatus,
  WorkOrderStatus,
} from "#services/orders/orders.ts";
import { LoadItemStatus } from "#services/orders/transport-order-api.ts";
import { PartPickingItemStatus } from "#services/parts/part-picking-list-api.ts";
import { DeliveryMode, InformationObjectType } from "#services/resources/resource-api.ts";
import {
  HandlingUnitStatus,
  HandlingUnitType,
  TrailerStatus,
} from "#services/units/handling-units.ts";
import { BundleUseCase, VinValidationType } from "#services/units/unit-requests.ts";
import { TripLoadVerificationStatus } from "#services/visits/visits.ts";
import type { CatalogueFile } from "./languages.ts";
import phone from "./phone/en.json";
import { getPhoneCustomerTranslations, getPhoneLanguages } from "./phone.ts";
import shared from "./shared/en.json";
import tablet from "./tablet/en.json";
import { getTabletCustomerTranslations, getTabletLanguages } from "./tablet.ts";

const files = import.meta.glob<CatalogueFile>("./*/*.json", { eager: true });
const english: Record<string, Catalogue> = { phone, shared, tablet };
const marks = (text: string) => [...new Set(text.match(/#\d/g))].sort().join();
const isSentence = /(\p{L}{2,}\P{L}+){2}\p{L}{2}/u;
/** Some languages name what is finished, where English only says that it is. */
const mayNameMore = "zib.completeOrder";
/** The Dutch phone says that it was refused, without the server's message. */
const mayNameLess: Record<string, readonly string[]> = {
  "./phone/nl.json": ["zib.finishNotPossible", "zib.logoutNotPossible"],
};

test.each(Object.keys(files))("%s translates English keys and keeps their parameters", (path) => {
  const folder = path.split("/")[1]!;
  const originals: Catalogue = { ...tablet, ...phone, ...shared, ...english[folder] };
  const strange = Object.entries(files[path]!.default).filter(([key, text]) => {
    const original = originals[key];
    if (original === undefined) return true;
    // Single words may be the same. A sentence that is has been copied, and waits for its translation.
    if (text === original && !path.endsWith("/en.json") && isSentence.test(text)) return true;
    if (key === mayNameMore || mayNameLess[path]?.includes(key)) return false;
    return marks(original) !== marks(text);
  });
  expect(strange).toEqual([]);
});

const onPhone = { ...shared, ...phone };
const onTablet = { ...shared, ...tablet };

/** Each build has its own name, and it is the same everywhere. */
const names = ["zib.mainMenuTitle", "zib.dialog.ymtHome.title"];
/** New texts stand in English until their translators have sent them. Each run counts them, so that they are not forgotten. */
const untranslated: readonly string[] = [];
for (const key of untranslated) test.todo(`${key} is to be translated`);

test("what is said in English is said in every language of its build", () => {
  const missing = new Set<string>();
  for (const [build, languages, originals] of [
    ["phone", getPhoneLanguages(), onPhone],
    ["tablet", getTabletLanguages(), onTablet],
  ] as const)
    for (const { key: language } of languages) {
      const file = `${language.toLowerCase()}.json`;
      const own = ["shared", build].map((folder) => files[`./${folder}/${file}`]);
      const texts: Catalogue = Object.assign({}, ...own.map((file) => file?.default));
      for (const key of Object.keys(originals))
        if (!(key in texts) && !names.includes(key) && !untranslated.includes(key))
          missing.add(`${key in shared ? "shared" : build}/${file}: ${key}`);
    }
  expect([...missing]).toEqual([]);
});

test.each<[key: string, enumeration: Record<string, string>, texts: Catalogue]>([
  ["zib.zbCheckListState.*", CheckListState, onPhone],
  ["zib.deliveryMode.enum.*", DeliveryMode, onPhone],
  ["zib.deliveryState.*", DeliveryState, onPhone],
  ["zib.deliveryState.*.pos", DeliveryState, onPhone],
  ["zib.gate-task.type.*", GateTaskType, onPhone],
  ["zib.handlingUnitType.*", HandlingUnitType, onPhone],
  ["zib.loaditemStatus.*", LoadItemStatus, onPhone],
  ["zib.detail-order.*.success.toast.message", OrderActionLabel, onPhone],
  ["zib.part-picking-status.*.name", PartPickingItemStatus, onPhone],
  ["zib.pickingItemStatus.*", PickingItemStatus, onPhone],
  ["TripLoadVerificationStatus.*", TripLoadVerificationStatus, onPhone],
  ["zib.vinValidationType.*", VinValidationType, onPhone],
  ["zib.ActionType.*", DeliveryActionType, onTablet],
  ["zib.ActionStart.*.Success", DeliveryActionType, onTablet],
  ["DeliveryState.*", DeliveryState, onTablet],
  ["zib.job-detail-dialog.jobStatus.*.title", JobStatus, onTablet],
  ["zib.finishSuccessMessage.*", OrderActionLabel, onTablet],
  ["Priority.*", Priority, onTablet],
  ["zib.prepare-bundle.*.dialog.title", BundleUseCase, shared],
  ["zib.scangroup.*", ConfirmationCodeGroup, shared],
  ["zib.documentType.*", DocumentationType, shared],
  ["HandlingUnitStatus.*", HandlingUnitStatus, shared],
  ["zib.informationobject.enum.*", InformationObjectType, shared],
  ["zib.jobStatus.*", JobStatus, shared],
  ["zib.deliverylockingtype.*", LockingType, shared],
  ["zib.actionLabel.*", OrderActionLabel, shared],
  ["zib.priority.*", Priority, shared],
  ["zib.trailerstatus.enum.*", TrailerStatus, shared],
  ["zib.orderstatus.*", WorkOrderStatus, shared],
])("%s holds a text for whatever the backend sends", (key, enumeration, texts) => {
  const keys = Object.values(enumeration).map((value) => key.replace("*", value));
  expect(keys.filter((one) => !texts[one])).toEqual([]);
});

test.each([
  // build, device, customer, key, what the user reads
  ["phone", "en", undefined, "zib.dialog.ymtHome.title", "Tarvio"],
  ["tablet", "en", undefined, "zib.dialog.ymtHome.title", "Tarvio Terminal"],
  ["phone", "en", "PIQ", "zib.login", "Login for PIQ"],
  ["phone", "de", "TWB", "zib.remark", "Aussteller"],
  ["phone", "nl", "RIVEX", "zib.technicalCheck", "Controleer batterij"],
  ["phone", "de", "PIQ", "zib.login", "Anmelden für PIQ"],
  ["tablet", "es", "LQV", "zib.login.yourWorkingEnvironment", "Su puesto en LQV"],
])("the %s in %s for customer %s", async (build, device, customer, key, shown) => {
  const isPhone = build === "phone";
  const texts = new Texts({
    translations: isPhone ? getPhoneLanguages : getTabletLanguages,
    customerTranslation: isPhone ? getPhoneCustomerTranslations : getTabletCustomerTranslations,
    deviceLanguages: [device],
  });
  await texts.start();
  await texts.chooseCustomer(customer);
  expect(texts.translate(key)).toBe(shown);
});
