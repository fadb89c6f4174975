import {
  type Action,
  type Control,
  type DialogView,
  dialogView,
  type Glyph,
  hiddenUnlessRight,
  iconButton,
  openDialog,
} from "#platform";
import type { AccessRight } from "#services/session/session.ts";
import { BundleUseCase } from "#services/units/unit-requests.ts";
import {
  UpdateContainerCreateOrderDialog,
  UpdateContainerDestinationDialog,
} from "../containers/container-updates.ts";
import { PrepareBundleDialog } from "./bundle-dialogs.ts";
import { RemovePackageDialog, SelectContainerDialog } from "./package-dialogs.ts";

const choice = (
  id: string,
  label: string,
  icon: Glyph,
  action: Action,
  right?: AccessRight,
): Control => iconButton({ id, label, icon, hidden: right && hiddenUnlessRight(right), action });

/** What there is to do with parcels and their containers. */
export const SelectAddOrRemovePackageDialog = (): DialogView =>
  dialogView({
    id: "select-add-or-remove-package-dialog",
    header: { title: "zib.select-add-or-remove-package.dialog.title" },
    content: [
      choice(
        "update-finaldestination-button",
        "zib.select-add-or-remove-package.dialog.update-finaldestination-button",
        "flag",
        openDialog({ dialog: UpdateContainerDestinationDialog }),
        "ZIB.UPDATE_CONTAINER_DESTINATION",
      ),
      choice(
        "add-package-button",
        "zib.select-add-or-remove-package.dialog.add-package.button",
        "cargo-in",
        openDialog({ dialog: SelectContainerDialog }),
      ),
      choice(
        "remove-package-button",
        "zib.select-add-or-remove-package.dialog.remove-package.button",
        "cargo-out",
        openDialog({ dialog: RemovePackageDialog }),
      ),
      choice(
        "deliver-bundle-button",
        "zib.mainmenu.prepare-bundle.DELIVER.label",
        "sign",
        openDialog({
          dialog: PrepareBundleDialog,
          parameter: { useCase: BundleUseCase.DELIVER },
        }),
        "ZIB.DELIVER_BUNDLE",
      ),
      choice(
        "update-container-create-order-button",
        "zib.mainmenu.update-container-create-order.label",
        "order",
        openDialog({ dialog: UpdateContainerCreateOrderDialog }),
        "ZIB.CREATE_ORDER_FROM_CONTAINER",
      ),
    ],
  });
