import {
  type Action,
  actionSequence,
  conditionalAction,
  featureFlagModel,
  openDialog,
  setGlobalValues,
  setLocalStorageValues,
  timer,
} from "#platform";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import { FeatureFlag } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { LoginUserDialog } from "./login-user-dialog.ts";

const whenOn = (flag: FeatureFlag, action: Action): Action =>
  conditionalAction([featureFlagModel(flag)], (isOn) => isOn && action);

/** On the device, too. */
const keep = (values: Parameters<typeof setGlobalValues>[0]) => [
  setLocalStorageValues(values),
  setGlobalValues(values),
];

/**
 * From the sign-in to the choice of role. What the dialogs of the day rely on is there before the user can
 * go on; a load that fails is reported and holds up nobody.
 */
export const appStartupSequence: Action = actionSequence(
  [
    actionSequence(
      [
        whenOn(
          FeatureFlag.VINVALIDATION,
          conditionalAction([HandlingUnitApi.getVinValidators({})], (answer) =>
            keep({ vinValidators: answer?.vinValidators }),
          ),
        ),
        whenOn(
          FeatureFlag.GPSTRACKINGFORVIN,
          conditionalAction([MasterDataApi.getuseCaseProperties({})], (answer) =>
            keep({ useCaseProperties: answer?.useCaseProperties }),
          ),
        ),
        whenOn(
          FeatureFlag.HUADDITIONALINFORMATION,
          conditionalAction([HandlingUnitApi.getHandlingUnitAdditionalInformation({})], (answer) =>
            setGlobalValues({
              huActions: answer?.handlingUnitActions,
              huAdditionalInformation: answer?.additionalInformation,
            }),
          ),
        ),
      ],
      { parallel: true },
    ),
    setGlobalValues({ orderCheckLists: {} }),
    // Stays a live list, which nobody waits for.
    setGlobalValues({ positionList: MasterDataApi.getAllPositions({ includeVirtual: false }) }),
    openDialog({ dialog: LoginUserDialog, transition: "root" }),
    whenOn(
      FeatureFlag.CONNECTIONCHECK,
      setGlobalValues({ connectionCheckTimer: timer({ start: 0, duration: 0, interval: 60 }) }),
    ),
  ],
  { blocking: true },
);
