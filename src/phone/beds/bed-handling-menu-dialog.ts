/*
 * Shows a menu of four reports, each an icon button that is hidden unless the user has the right
 * for it. Three of them first open the scan dialog, which asks the backend about the bed and hands
 * its answer to the report. The report of an unknown bed opens at once, as there is no bed to ask
 * about.
 */
import {
  type Action,
  type Control,
  column,
  type DialogView,
  dialogView,
  type Glyph,
  hiddenUnlessRight,
  iconButton,
  openDialog,
} from "#platform";
import type { AccessRight } from "#services/session/session.ts";
import { DefectBedDialog } from "./bed-defects.ts";
import { CleanBedDialog, ReleaseBedDialog, UnknownBedDialog } from "./bed-reports.ts";
import { ScanBedDialog, type ScanBedParameters } from "./scan-bed-dialog.ts";

/**
 * The id is part of the text key too: "dirty-bed" is labelled by
 * "zib.bedhandling-menu-dialog.dirty-bed.button", so a new id needs a text of its own.
 */
const report = (id: string, icon: Glyph, right: AccessRight, action: Action): Control =>
  iconButton({
    id,
    label: `zib.bedhandling-menu-dialog.${id}.button`,
    icon,
    hidden: hiddenUnlessRight(right),
    action,
  });

/**
 * The report travels as a parameter, so it must be a dialog that takes BedParameters.
 */
const afterScan = (title: string, nextDialog: ScanBedParameters["nextDialog"]) =>
  openDialog({ dialog: ScanBedDialog, parameter: { title, nextDialog } });

/** What there is to report about a bed. */
export const BedHandlingMenuDialog = (): DialogView =>
  dialogView({
    id: "bedhandling-menu-dialog",
    header: { title: "zib.bedhandling-menu-dialog.title" },
    content: column({
      content: [
        report(
          "dirty-bed",
          "flag",
          "ZIB.BEDHANDLING.DIRTYBED",
          afterScan("zib.scan-bed-dialog.dirtybed.title", CleanBedDialog),
        ),
        report(
          "release-bed",
          "check",
          "ZIB.BEDHANDLING.RELEASEBED",
          afterScan("zib.scan-bed-dialog.releasebed.title", ReleaseBedDialog),
        ),
        report(
          "defect-bed",
          "damage",
          "ZIB.BEDHANDLING.CHECKBED",
          afterScan("zib.scan-bed-dialog.defectbed.title", DefectBedDialog),
        ),
        report(
          "unknown-bed",
          "unknown",
          "ZIB.BEDHANDLING.UNKNOWNBED",
          openDialog({ dialog: UnknownBedDialog }),
        ),
      ],
    }),
  });
