/** What a stock check is done for. All dialogs of the stack know it. */
export const StockCheckUseCase = { ADHOC_MOVE: 0 } as const;
export type StockCheckUseCase = (typeof StockCheckUseCase)[keyof typeof StockCheckUseCase];

declare module "#platform/dialogs/navigation.ts" {
  interface DialogContext {
    /** Absent for an ordinary check. */
    useCase?: StockCheckUseCase;
  }
}
