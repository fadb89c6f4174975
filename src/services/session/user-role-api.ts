/*
 * Lists the user roles for one app identifier and sets a role by its string, answering nothing.
 */
import { operation, service } from "#platform/backend/request.ts";
import type { UserRole } from "./session.ts";

export const UserRoleApi = service("UserRoleApi", {
  getUserRoles: operation<{ appIdentifier: string }, UserRole[]>(),
  setUserRole: operation<{ userRole: string }, void>(),
});
