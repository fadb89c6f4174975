/*
 * Lists the backend calls about deliveries with the input and answer of each, from the lists for
 * phone and tablet to gate tasks, check lists, loading sites and pallet balances. The operation
 * helper gets types and no arguments, so the service name and the operation names are all that is
 * passed on at run time; the types guide callers and check no answer. A caller reads a delivery,
 * takes one of its actions and hands that action's key to the calls that start, cancel or complete
 * it. Where the answer is void it holds no new state, so the delivery must be read again to see
 * the effect.
 */
import { type NoInput, operation, service } from "#platform/backend/request.ts";
import type { AdditionalDataDefinition, CodeAndName, Organization } from "../basics.ts";
import type { Position } from "../master-data/positions.ts";
import type { CheckList, CheckListItem } from "../orders/check-lists.ts";
import type {
  ActionCompleteDialog,
  ActionDelegateMaterialRequestRequest,
  ActionStopAndMaterialRequestResolveRequest,
  CheckListItemPhoto,
  CompleteGateTaskRequest,
  CreatePalletBalanceRequest,
  CreateUserCommentRequest,
  Delivery,
  DeliveryCreateRequest,
  DeliveryEvent,
  DeliveryListEntry,
  DeliveryLockInit,
  DeliveryMaterial,
  GateTask,
  LoadingSite,
  LoadingSiteChangeSlotsRequest,
  LoadingSiteGroup,
  LockDeliveryRequest,
  OtherUnloadingAction,
  ResourceAction,
  TabletDeliveryListRow,
  UserComment,
  WorkingArea,
} from "./deliveries.ts";

/**
 * Property names are fixed per operation: a delivery goes as key, transportId or delivery, and key
 * may also be that of an action, a gate task or a check list. The compiler catches a wrong
 * property name but not a wrong key, since these are all plain strings. A property that admits
 * undefined or null without a question mark must still be written out, as delivery in
 * getCheckLists and currentAction in getDeliveryDetail. A nested request such as
 * deliveryCallRequest is required too, even where it carries no input.
 */
export const DeliveryApi = service("DeliveryApi", {
  /** `null`, or a record without a key, means an unknown delivery. */
  getDelivery: operation<{ key: string }, Delivery | null>(),
  getDeliveryDetail: operation<
    { transportId: string; currentAction: null },
    { actionCompleteDialog: ActionCompleteDialog | null }
  >(),
  getDeliveries: operation<
    { entry?: boolean; restrictedPosition?: boolean; showUncompletedLoadingActionsOnly?: boolean },
    Delivery[]
  >(),
  getPhoneDeliveryList: operation<NoInput, DeliveryListEntry[]>(),
  getTabletDeliveryList: operation<{ restrictedPosition: boolean }, TabletDeliveryListRow[]>(),
  deliveryDepositPayed: operation<{ key: string }, void>(),
  deliveryAllowEntry: operation<{ key: string }, void>(),
  deliveryExit: operation<{ key: string }, void>(),
  directDeliveryEntry: operation<{ transportId: string }, void>(),
  /** The position is "" when none was chosen. */
  deliveryArrived: operation<
    { key: string; deliveryArrivedRequest: { position?: string } },
    void
  >(),
  callDelivery: operation<{ key: string; deliveryCallRequest: NoInput }, void>(),
  callNextPos: operation<
    { key: string; deliveryCallRequest: { nextPosition: string; nextAction: string } },
    void
  >(),
  getCallActionPositions: operation<{ action: string }, Position[]>(),
  /** `key` is the action's, here and below. */
  deliveryActionStarted: operation<
    { key: string; deliveryActionStartedRequest: { position?: string } },
    void
  >(),
  deliveryActionCancelled: operation<{ key: string }, void>(),
  deliveryActionCompleted: operation<
    { key: string; newLoadingState?: string },
    { allActionFinished?: boolean }
  >(),
  getInnerDeliveryLoadingState: operation<
    { transportId: string },
    { handlingStates: CodeAndName[] }
  >(),
  /** An empty request locks at once. */
  lockDelivery: operation<
    { transportId: string; deliveryLockRequest: LockDeliveryRequest },
    void
  >(),
  unlockDelivery: operation<{ transportId: string }, void>(),
  getDeliveryLockDialogInit: operation<{ transportId: string }, DeliveryLockInit>(),
  getWorkingAreas: operation<NoInput, WorkingArea[]>(),
  selectWorkingAreas: operation<{ workingAreas: { areas: string[] } }, void>(),
  getGateTasks: operation<NoInput, GateTask[]>(),
  /** `key` is the `nr` as text. */
  completeGateTask: operation<
    { key: string; completeGateTaskRequest: CompleteGateTaskRequest },
    void
  >(),
  /** None without a delivery. */
  getCheckLists: operation<{ delivery: string | undefined }, CheckList[]>(),
  /** `key` is the `nr` as text. */
  completeCheckList: operation<{ key: string; checkList: CheckListItem[] }, void>(),
  /** `key` is the `nr` as text. */
  completeCheckListWithSignature: operation<
    {
      /**
       * A check list numbered 12 goes as the text "12" here, while the photo operations below take
       * the number 12 as checkListNr.
       */
      key: string;
      /**
       * Signature and answers travel in one request, so a list is not completed by one call and
       * signed by another. In completeCheckList the items stand directly under checkList instead.
       */
      completeCheckListWithSignatureRequest: { signature: string; checkListItems: CheckListItem[] };
    },
    void
  >(),
  getCheckListItemPhotos: operation<
    { checkListNr: number; checkListItemNr: number },
    { checkListItemPhotos: CheckListItemPhoto[] }
  >(),
  /** Replaces the item's photos. */
  putCheckListItemPhotos: operation<
    {
      /**
       * Both numbers are required, here as when the photos are read: an item is addressed within
       * its list.
       */
      checkListNr: number;
      checkListItemNr: number;
      /**
       * Because this list replaces what is stored, photos that should stay have to be sent along,
       * with changed set to false for those that came from the backend. With two stored and one
       * added, three go out; sending just the new one would leave one.
       */
      checkListItemPhotosRequest: { checkListItemPhotos: CheckListItemPhoto[] };
    },
    void
  >(),
  /** None without a delivery. */
  getUserComments: operation<{ delivery: string | undefined }, UserComment[]>(),
  createUserComment: operation<{ createUserCommentRequest: CreateUserCommentRequest }, void>(),
  getEventsForDelivery: operation<{ delivery: string }, DeliveryEvent[]>(),
  getEventTypes: operation<{ delivery: string }, CodeAndName[]>(),
  createEvent: operation<
    { zbEventCreateRequest: { transportId: string; eventTypes: string[] } },
    void
  >(),
  getRelations: operation<NoInput, CodeAndName[]>(),
  /** The relation "PAKETDL" gives those of parcels. */
  getCarriers: operation<{ relation?: string | null }, Organization[]>(),
  getDeliveryCreateAdditionalData: operation<NoInput, AdditionalDataDefinition[]>(),
  deliveryCreate: operation<{ createDeliveryRequest: DeliveryCreateRequest }, void>(),
  getLoadingSites: operation<NoInput, LoadingSite[]>(),
  getLoadingSiteGroups: operation<NoInput, LoadingSiteGroup[]>(),
  getGroupLoadingSites: operation<{ key: string }, LoadingSite[]>(),
  loadingSiteChangeSlots: operation<
    { loadingSiteChangeSlotsRequest: LoadingSiteChangeSlotsRequest },
    void
  >(),
  lockLoadingSites: operation<{ loadingSites: { sites: string[] } }, void>(),
  unlockLoadingSites: operation<{ loadingSites: { sites: string[] } }, void>(),
  getOtherUnloadingActions: operation<{ action: string }, OtherUnloadingAction[]>(),
  actionDelegateMaterialRequest: operation<
    { actionDelegateMaterialRequestRequest: ActionDelegateMaterialRequestRequest },
    void
  >(),
  getMaterialsForActionStop: operation<{ action: string }, DeliveryMaterial[]>(),
  actionStopAndMaterialRequestResolve: operation<
    { actionStopAndMaterialRequestResolveRequest: ActionStopAndMaterialRequestResolveRequest },
    void
  >(),
  createPalletBalance: operation<{ palletBalanceRequest: CreatePalletBalanceRequest }, void>(),
  getResourceActions: operation<{ delivery: string }, ResourceAction[]>(),
  resourceActionStart: operation<{ key: string }, void>(),
  resourceActionStop: operation<{ key: string }, void>(),
});
