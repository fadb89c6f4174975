import { operation, service } from "../request.ts";
import type { UserRole } from "./records/session.ts";

export const UserRoleApi = service("UserRoleApi", {
  getUserRoles: operation<{ appIdentifier: string }, UserRole[]>(),
  setUserRole: operation<{ userRole: string }, void>(),
});
