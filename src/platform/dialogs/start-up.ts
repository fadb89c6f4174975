import type { Action, Nothing } from "../actions/step.ts";
import type { TextSource } from "../models/bound.ts";
import type { Source } from "../models/readable.ts";
import type { DialogValues } from "../models/values.ts";
import type { CustomerTextSet, LanguageEntry } from "../texts/texts.ts";
import type { ButtonOptions } from "../views/buttons.ts";
import type { Content } from "../views/control.ts";
import type { GlobalValues } from "./global-values.ts";
import type { Dialog } from "./navigation.ts";

export interface Configuration {
  /** Labels stand above their fields. */
  labelStyle: "stacked";
  useSocketMessageService: boolean;
  useConnectivityService: boolean;
  allowOfflineLogin: boolean;
  servers: readonly { name: string; address: string; customer?: string }[];
  /** Without it commands go by POST. */
  transport?: "websocket";
  /** In its place an ordinary POST goes out: answers are never run as a script. */
  fallbackTransport?: "jsonp";
  /** Where the backend takes commands. */
  backendUrl?: string;
  /** Where the backend pushes its updates. */
  websocketUrl: string;
  activatePushNotifications: boolean;
  pushSenderId?: string;
  preferences?: { general: { forcePortraitMode: boolean } };
  ribbonTitleMarqueeConfig?: { active: boolean };
  ribbonDescriptionMarqueeConfig?: { active: boolean };
  environments: Record<string, unknown>;
}

export interface MenuEntry extends Pick<ButtonOptions, "label" | "icon" | "hidden"> {
  id: string;
  action: Action;
}
/** A hidden group hides its entries. */
export interface MenuGroup {
  items: readonly (MenuEntry | Nothing)[];
  hidden?: Source<unknown>;
}
export interface AppMenu {
  header?: {
    title?: TextSource;
    subtitle?: TextSource;
    tags?: Content;
    buttons?: readonly (MenuEntry & Pick<ButtonOptions, "destructive">)[];
  };
  items: readonly MenuGroup[];
  additionalItems?: readonly MenuGroup[];
  footer?: MenuEntry;
}

/** What a build is made of. */
export interface AppDefinition {
  /** Tells the backend which build asks for the roles of a user. */
  appIdentifier: string;
  configuration: Configuration;
  translations: () => readonly LanguageEntry[];
  customerTranslation: () => readonly CustomerTextSet[];
  loginDialog: Dialog<object>;
  /** Takes a user who has signed in to his work. */
  appDialog: Action;
  /** Where a user without current work begins. */
  startDialog: Dialog<object>;
  appMenu: (globals: DialogValues<GlobalValues>) => AppMenu;
}
