// Check lists, and the data fields that orders and jobs ask for.
import type { CodeAndName } from "../basics.ts";
import { members, type Value } from "../enumeration.ts";
import type { SubOrderType } from "./orders.ts";

export interface CheckList {
  nr: number;
  code: string;
  checkListState: CheckListState;
  checkListItems: CheckListItem[];
}

export const CheckListState = members("OPEN", "PASSED", "FAILED", "CANCELLED");
export type CheckListState = Value<typeof CheckListState>;

export interface CheckListItem {
  nr: number;
  name: string;
  description?: string;
  /**
   * May be missing altogether, which differs from NOTCHECKED: that one is a result of its own.
   */
  checkListItemState?: CheckListItemResult;
  /** In deliveries. */
  attachedPhotos?: number;
  /** In orders and jobs. */
  hasAttachedPhotos?: boolean;
  requireCheckPlanItemResult?: boolean;
  checkPlanItemResult?: string;
  requiresRemark?: boolean;
  remark?: string;
  useNumeric?: boolean;
  numericRemark?: number;
  orderDataFields?: OrderDataField[];
}

export const CheckListItemResult = members("OK", "NOK", "NOTCHECKED");
export type CheckListItemResult = Value<typeof CheckListItemResult>;

export interface OrderDataField {
  key: string;
  label: string;
  type: OrderDataFieldType;
  mandatory?: boolean;
  enterBeforeFinish?: boolean;
  /**
   * `SubOrderType` comes from orders.ts, which in turn takes types from here. Both imports are
   * type-only and vanish at run time, so neither module loads the other.
   */
  subOrderType?: SubOrderType;
  items?: CodeAndName[];
  /**
   * Text whatever the `type` is, so the answer to a NUMBER or BOOLEAN field has to be converted
   * when it is read and when it is written.
   */
  value?: string;
}

export const OrderDataFieldType = members("INSTRUCTION", "TEXT", "NUMBER", "SELECT", "BOOLEAN");
export type OrderDataFieldType = Value<typeof OrderDataFieldType>;
