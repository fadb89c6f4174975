// What use cases are written with.
export * from "./actions/actions.ts";
export * from "./actions/commands.ts";
export * from "./actions/feedback.ts";
export {
  type Action,
  type Branch,
  does,
  goNoFurther,
  type Nothing,
  noAction,
  type Step,
} from "./actions/step.ts";
export {
  creates,
  type Form,
  type FormLock,
  numberOfDeeds,
  onceAnswered,
  type Repeatable,
  toRepeat,
  unlessHeld,
} from "./actions/unanswered.ts";
export { awaitReading, reloadDialogValue, setDialogValue } from "./actions/writing.ts";
export type { Sound, Tone } from "./app.ts";
export {
  answeredAsIs,
  type BackendRequest,
  circumstance,
  type Failure,
  type Operation,
  type Outcome,
} from "./backend/request.ts";
export { setOnlineState } from "./device/connection.ts";
export { accelerationModel } from "./device/motion.ts";
export * from "./device/outside.ts";
export { gpsLocation, lastGpsPosition, startGpsTracking } from "./device/position.ts";
export { type LabelValues, printable, printFromTemplate, printLabel } from "./device/printing.ts";
export type { Acceleration, GpsPosition } from "./device/services.ts";
export { setNfcReaderActive } from "./device/tags.ts";
export { type GlobalValues, globalValues, setGlobalValues } from "./dialogs/global-values.ts";
export { noteGone, tellLeftOut } from "./dialogs/left-out.ts";
export { menuEntries, openMenu } from "./dialogs/menu.ts";
export {
  closeDialog,
  type Dialog,
  type DialogContext,
  lazyAction,
  lazyDialog,
  lazyDialogs,
  type OpenDialogOptions,
  openDialog,
  returnToDialog,
  whenIdle,
} from "./dialogs/navigation.ts";
export {
  type Confirmation,
  cancelPopover,
  closePopover,
  confirmation,
  lazyPopover,
  openPopover,
  type Popover,
} from "./dialogs/popovers.ts";
export {
  type ActionSheetOptions,
  actionSheet,
  type QuantityInputOptions,
  quantityInput,
} from "./dialogs/prompts.ts";
export { doneAhead, doneHere, dropUnheard, dropWaitingScans, leadsOn } from "./dialogs/queue.ts";
export { readAgain, readBeside } from "./dialogs/reading.ts";
export { resetAtLogout } from "./dialogs/resets.ts";
export * from "./dialogs/session.ts";
export type * from "./dialogs/start-up.ts";
export { log } from "./feedback.ts";
export { bound, type CurrentOf, jointLoad, type TextSource, text } from "./models/bound.ts";
export { createWriteableCopy } from "./models/copy.ts";
export { momentText, withMinutesOf } from "./models/minutes.ts";
export { type DataModel, type Given, includedIn, modelOf } from "./models/model.ts";
export { observe, observeActive, observeForSession } from "./models/observers.ts";
export type { Readable, Source } from "./models/readable.ts";
export { requestModel } from "./models/request-model.ts";
export {
  localStorageValue,
  removeLocalStorageValues,
  setLocalStorageValues,
  userValue,
} from "./models/stored-values.ts";
export { timer } from "./models/timer.ts";
export type { DialogValues } from "./models/values.ts";
export { newId } from "./new-id.ts";
export { offlineAction, offlineSource } from "./offline/declaration.ts";
export { answersItself, realKeyOf } from "./offline/offline-session.ts";
export { askToSendAgain, sendPhotosBeside } from "./offline/photos.ts";
export {
  type OfflineSessionOptions,
  startOfflineSession,
} from "./offline/start-offline-session.ts";
export { sendClientLogAction } from "./preferences/logs.ts";
export { openUserPreferences } from "./preferences/user-preferences.ts";
export * from "./texts/locale.ts";
export { matchesSearch } from "./texts/search.ts";
export * from "./views/buttons.ts";
export * from "./views/choices.ts";
export * from "./views/containers.ts";
export type {
  Content,
  Control,
  ControlOptions,
  InputOptions,
  ScanInputType,
} from "./views/control.ts";
export * from "./views/display.ts";
export * from "./views/icons.ts";
export * from "./views/inputs.ts";
export * from "./views/lists.ts";
export * from "./views/maps.ts";
export * from "./views/media.ts";
export type {
  ChoiceOptions,
  GroupedSelectOptions,
  Items,
  ItemText,
  ManyChoicesOptions,
} from "./views/offer.ts";
export * from "./views/photos.ts";
export * from "./views/pictures.ts";
export * from "./views/places.ts";
export { whileMissing } from "./views/reads.ts";
export * from "./views/scans.ts";
export * from "./views/signatures.ts";
export * from "./views/view.ts";
