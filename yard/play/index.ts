import type { Desk } from "../desk.ts";
import { breaks } from "./breaks.ts";
import { finishing } from "./finishing.ts";
import { maps } from "./maps.ts";
import { messages } from "./messages.ts";
import { newOrders } from "./new-orders.ts";
import { orderPapers } from "./order-papers.ts";
import { orders } from "./orders.ts";
import { people } from "./people.ts";

const subjects = [breaks, finishing, maps, messages, newOrders, orderPapers, orders, people];

type Handler = (asked: unknown, desk: Desk) => unknown;

/** By "ResourceApi.startBreak". A use case that needs more adds its module here. */
export const handlers = new Map<string, Handler>();

for (const subject of subjects)
  for (const [service, operations] of Object.entries(subject))
    for (const [operation, handler] of Object.entries(operations)) {
      const name = `${service}.${operation}`;
      if (handlers.has(name)) throw new Error(`${name} is played twice`);
      handlers.set(name, handler as Handler);
    }
