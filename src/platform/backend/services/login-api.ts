import { operation, service } from "../request.ts";
import { ownLoginOperations } from "./own-operations.ts";

export interface LoginResourceRequest {
  userRole: string;
  position: string;
  profile?: string;
  driverName?: string;
  engineHours?: number;
}

export const LoginApi = service("LoginApi", {
  ...ownLoginOperations,
  /** `key` and `profile` are the codes of resource and profile. */
  loginResource: operation<{ key: string; request: LoginResourceRequest }, void>(),
});
