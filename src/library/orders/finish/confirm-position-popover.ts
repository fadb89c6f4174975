import {
  type Action,
  actionBar,
  bound,
  closePopover,
  conditionalAction,
  type DialogValues,
  openPopover,
  popoverView,
  type Step,
  setDialogValue,
} from "#platform";
import type { Position } from "#services/master-data/positions.ts";
import type { OrderCommandAnswer, OrderCommandResult } from "#services/orders/orders.ts";
import { positionSelect } from "../../selects.ts";
import { slotInput } from "../../yard/slot-input.ts";

export type PositionConfirmation = NonNullable<OrderCommandResult["confirmation"]>;
type Answer = OrderCommandAnswer | null;

/** The backend may answer a finish with the question where the unit really stands. */
export const confirmationOf = (answer: Answer | undefined): PositionConfirmation | undefined =>
  answer?.result?.[0]?.confirmation;

export interface ConfirmPositionOptions {
  confirmation: PositionConfirmation;
  /** What the order has planned. */
  position?: Position;
  slot?: number;
  /** Neither asks for the slot nor sends one. */
  hidesSlot?: boolean;
  /** Sends the finish again with these fields and hands on its answer. */
  finish: (
    confirmed: { confirmationKey: string; alternativeTarget?: string; alternativeSlot?: number },
    onAnswer: (answer: Answer) => Action,
  ) => Action;
  /** What follows a finish that asks no more. */
  onAnswer: (answer: Answer) => Action;
  /** Nothing was finished. */
  onDismissed?: Action;
}
interface Values {
  confirmation: PositionConfirmation;
  position?: Position | null;
  slot?: number | null;
}

/** Asks until the backend is content or the user gives up. */
export const confirmPositionPopOver = ({
  confirmation,
  position,
  slot,
  hidesSlot,
  finish,
  onAnswer,
  onDismissed,
}: ConfirmPositionOptions): Step => {
  const handleResponse =
    (values: DialogValues<Values>) =>
    (answer: Answer): Action => {
      const next = confirmationOf(answer);
      return next ? setDialogValue(values.confirmation, next) : [closePopover(), onAnswer(answer)];
    };
  return openPopover({
    popover: (values: DialogValues<Values>) => {
      values.confirmation.value = confirmation;
      values.position.value = position;
      values.slot.value = slot || undefined; // 0 stands for none
      return popoverView({
        id: "confirm-position-popover",
        header: {
          title: "zib.confirmPosition.title",
          description: bound([values.confirmation], ({ message }) => message),
        },
        content: [
          positionSelect({
            id: "confirm-position-select",
            label: "zib.position",
            data: values.position,
            required: true,
          }),
          !hidesSlot &&
            slotInput({
              id: "confirm-position-slot",
              label: "zib.newEndSlot",
              place: values.position.member("code"),
              data: values.slot,
            }),
        ],
        footer: actionBar({
          id: "confirm-position-actionbar",
          actions: [
            {
              id: "confirm-position-button",
              label: "zib.confirmPositionChange",
              primary: true,
              isEnabled: values.position,
              action: conditionalAction(
                [values.confirmation, values.position, values.slot],
                ({ confirmationKey }, chosen, chosenSlot) =>
                  finish(
                    {
                      confirmationKey,
                      alternativeTarget: chosen?.code,
                      ...(!hidesSlot && { alternativeSlot: chosenSlot ?? undefined }),
                    },
                    handleResponse(values),
                  ),
              ),
            },
          ],
        }),
      });
    },
    onError: onDismissed,
  });
};
