// The loading sites by their groups: how many trucks each takes, and which are locked.

import { displayNameOf } from "#library/formatters.ts";
import { asListed } from "#library/one-of-a-list.ts";
import {
  actionBar,
  bound,
  button,
  callbackAction,
  card,
  closeDialog,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  groupedSelect,
  heading,
  list,
  listItem,
  numberInput,
  openDialog,
  requestModel,
  row,
  runRequest,
  showToast,
  text,
  textInput,
} from "#platform";
import type { Color } from "#services/basics.ts";
import type { LoadingSite, LoadingSiteGroup } from "#services/deliveries/deliveries.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import { hasOtherSlots, slotColor, slotDescription } from "./slots.ts";

interface GroupValues {
  loadingSiteGroups?: LoadingSiteGroup[];
}
interface SiteValues {
  loadingSites?: LoadingSite[];
}
interface GroupParameters {
  loadingSiteGroup: string;
  title: string;
}
const parametersOf = (group: LoadingSiteGroup): GroupParameters => ({
  loadingSiteGroup: group.code,
  title: displayNameOf(group),
});

// ---- Slots

export function SelectLoadingSiteGroupDialog(values: DialogValues<GroupValues>): DialogView {
  const { loadingSiteGroups } = values;
  values.loadingSiteGroups = requestModel(DeliveryApi.getLoadingSiteGroups({}));
  const chooseSites = (lock: boolean) =>
    openDialog({ dialog: SelectMultiLoadingSiteGroupDialog, parameter: { lock } });
  return dialogView({
    id: "select-loadingsite-group-dialog",
    header: {
      title: "zib.SelectLoadingSiteGroup.title",
      contextMenu: {
        actions: [
          {
            id: "lock-loading-sites",
            label: "zib.LockLoadingSites",
            destructive: true,
            action: chooseSites(true),
          },
          {
            id: "unlock-loading-sites",
            label: "zib.UnlockLoadingSites",
            action: chooseSites(false),
          },
        ],
      },
    },
    reads: [loadingSiteGroups],
    content: list<LoadingSiteGroup>({
      id: "loadingsite-group-list",
      data: loadingSiteGroups,
      listItem: (group) =>
        listItem({
          id: "loadingsite-group",
          title: displayNameOf(group),
          action: openDialog({ dialog: GroupLoadingSitesDialog, parameter: parametersOf(group) }),
        }),
    }),
  });
}

export function GroupLoadingSitesDialog(
  values: DialogValues<SiteValues>,
  { loadingSiteGroup, title }: GroupParameters,
): DialogView {
  const { loadingSites } = values;
  values.loadingSites = requestModel(DeliveryApi.getGroupLoadingSites({ key: loadingSiteGroup }));
  return dialogView({
    id: "select-loadingsite-group-dialog",
    header: { title },
    reads: [loadingSites],
    content: list<LoadingSite>({
      id: "loadingsite-groups-list",
      data: loadingSites,
      listItem: (loadingSite) =>
        listItem({
          id: "loadingsite",
          title: displayNameOf(loadingSite),
          longText: slotDescription(loadingSite),
          highlighted: hasOtherSlots(loadingSite),
          highlightColor: slotColor(loadingSite),
          action: openDialog({
            dialog: EditLoadingSiteDialog,
            parameter: { loadingSites, loadingSite, group: title },
          }),
        }),
    }),
  });
}

interface EditValues {
  currentSlots?: number | null;
  validCurrentSlots?: boolean;
  reason?: string | null;
}

/** Changes for a while how many trucks the site takes. */
export function EditLoadingSiteDialog(
  { currentSlots, validCurrentSlots, reason }: DialogValues<EditValues>,
  {
    loadingSites,
    loadingSite,
    group,
  }: {
    loadingSites: DataModel<LoadingSite[] | undefined>;
    loadingSite: LoadingSite;
    group: string;
  },
): DialogView {
  const { code } = loadingSite;
  const site = asListed(loadingSites, loadingSite);
  currentSlots.value = loadingSite.currentSlots ?? loadingSite.slots;
  reason.value = loadingSite.currentSlotsReason;
  const save = callbackAction(() =>
    runRequest({
      request: DeliveryApi.loadingSiteChangeSlots({
        loadingSiteChangeSlotsRequest: {
          code,
          currentSlots: currentSlots.value!,
          currentSlotsReason: reason.value ?? undefined,
        },
      }),
      onSuccess: closeDialog({ userFeedback: { message: "zib.changeSlotsSuccess" } }),
    }),
  );
  return dialogView({
    id: "edit-loadingsite-dialog",
    header: { title: "zib.EditLoadingsiteDialog.title" },
    reads: [loadingSites],
    content: [
      heading({ id: "loadingsite-description", text: "zib.loadingsite", style: "form-header" }),
      card({
        id: "loadingSite",
        title: `${group}, ${displayNameOf(loadingSite)}`,
        longText: text(
          "zib.basedataNumberSlots",
          bound([site], ({ slots }) => slots),
        ),
      }),
      heading({
        id: "loadingsite-changeslots",
        text: "zib.editSlotSettings",
        style: "form-header",
      }),
      numberInput({
        id: "loadingsite-newcurrentslots",
        label: "zib.newCurrentSlots",
        data: currentSlots,
        min: 0,
        decimals: 0,
        required: true,
        isValid: validCurrentSlots,
      }),
      textInput({ id: "loadingsite-reason", label: "zib.reason", data: reason }),
    ],
    footer: row({
      justify: "space-around",
      paddedItems: false,
      content: button({
        id: "loadingsite-save",
        label: "zib.save",
        primary: true,
        isEnabled: validCurrentSlots,
        action: save,
      }),
    }),
  });
}

// ---- Locks

/** Shows where something is locked, for whoever wants to unlock it. */
const lockColor = (
  { openPositionsCount, closedPositionsCount = 0 }: LoadingSiteGroup,
  lock: boolean,
): Color => {
  if (lock) return "neutral";
  if (openPositionsCount === 0) return "error";
  return closedPositionsCount > 0 ? "warning" : "neutral";
};

export function SelectMultiLoadingSiteGroupDialog(
  values: DialogValues<GroupValues>,
  { lock }: { lock: boolean },
): DialogView {
  const { loadingSiteGroups } = values;
  values.loadingSiteGroups = requestModel(DeliveryApi.getLoadingSiteGroups({}));
  return dialogView({
    id: "select-multi-loadingsite-group-dialog",
    header: {
      title: "zib.SelectLoadingSiteGroup.title",
      right: button({
        id: "select-multi-loadingsite-group-done",
        label: "zib.done",
        action: openDialog({ dialog: SelectLoadingSiteGroupDialog, transition: "root" }),
      }),
    },
    reads: [loadingSiteGroups],
    content: list<LoadingSiteGroup>({
      id: "multi-loadingsite-group-list",
      data: loadingSiteGroups,
      listItem: (group) =>
        listItem({
          id: "loadingsite-group",
          title: displayNameOf(group),
          highlighted: !lock && !!group.closedPositionsCount,
          highlightColor: lockColor(group, lock),
          action: openDialog({
            dialog: SelectMultiLoadingSitesDialog,
            parameter: { ...parametersOf(group), lock },
          }),
        }),
    }),
  });
}

interface ChosenSitesValues extends SiteValues {
  selectedLoadingSites?: LoadingSite[] | null;
}

export function SelectMultiLoadingSitesDialog(
  values: DialogValues<ChosenSitesValues>,
  { loadingSiteGroup, title, lock }: GroupParameters & { lock: boolean },
): DialogView {
  const { loadingSites, selectedLoadingSites } = values;
  values.loadingSites = requestModel(DeliveryApi.getGroupLoadingSites({ key: loadingSiteGroup }));
  /** A site that the office has taken away meanwhile can't be taken back on the screen. */
  const sites = bound([loadingSites, selectedLoadingSites], (offered, chosen) =>
    (chosen ?? [])
      .map(({ code }) => code)
      .filter((code) => offered?.some((site) => site.code === code)),
  );
  return dialogView({
    id: "select-multi-loadingsite-group-dialog",
    header: { title },
    reads: [loadingSites],
    content: groupedSelect<LoadingSite>({
      id: "loadingsite-list",
      items: loadingSites,
      title: displayNameOf,
      group: () => loadingSiteGroup,
      data: selectedLoadingSites,
      required: true,
    }),
    footer: actionBar({
      id: "delivery-action-bar",
      actions: [
        {
          id: "select-multi-loading-sites",
          label: lock ? "zib.lock" : "zib.unlock",
          primary: true,
          destructive: lock,
          isEnabled: bound([sites], (codes) => codes.length > 0),
          action: runRequest({
            request: (lock ? DeliveryApi.lockLoadingSites : DeliveryApi.unlockLoadingSites)({
              loadingSites: { sites },
            }),
            onSuccess: [
              openDialog({ dialog: SelectLoadingSiteGroupDialog, transition: "root" }),
              showToast({ message: lock ? "zib.lockSuccessfull" : "zib.unlockSuccessfull" }),
            ],
          }),
        },
      ],
    }),
  });
}
