import type { NoInput } from "#platform/backend/request.ts";
import { operation, service } from "#platform/backend/request.ts";
import type { UserSession } from "./session.ts";

export interface LoginResourceRequest {
  userRole: string;
  position: string;
  profile?: string;
  driverName?: string;
  engineHours?: number;
}

export const LoginApi = service("LoginApi", {
  /** `key` and `profile` are the codes of resource and profile. */
  loginResource: operation<{ key: string; request: LoginResourceRequest }, void>(),

  // Named by this project; a backend that calls them otherwise is fitted here.
  /** A refused sign-in is a failed request. The password is kept and logged nowhere. */
  login: operation<{ request: { userName: string; password: string } }, UserSession>(),
  /** Ends the session. */
  logout: operation<NoInput, void>(),
});
