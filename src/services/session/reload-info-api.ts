/*
 * Declares one call that answers with times in seconds, each for one item. `straighten` looks
 * `item` up in `ReloadInfoItem`, so readers may compare it with ===.
 */
import { type NoInput, operation, service } from "#platform/backend/request.ts";
import { members, type Value } from "../enumeration.ts";

export interface ReloadInfo {
  item: ReloadInfoItem;
  /** Seconds. */
  time: number;
}

export const ReloadInfoItem = members("AVAILABLEORDERS", "PASSIGNEDORDERS", "DELIVERYOVERVIEW");
export type ReloadInfoItem = Value<typeof ReloadInfoItem>;

export const ReloadInfoApi = service("ReloadInfoApi", {
  getReloadInfo: operation<NoInput, ReloadInfo[]>(),
});
