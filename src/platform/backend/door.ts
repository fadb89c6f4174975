import { app } from "../app.ts";
import { tell } from "../feedback.ts";
import { type BackendRequest, type Failure, type Outcome, resolveRecord } from "./request.ts";

/** The one way out: whoever asks for something asks here. */
export async function send<Answer>(request: BackendRequest<Answer>): Promise<Outcome<Answer>> {
  const plain = { ...request, record: resolveRecord(request.record) };
  try {
    return (await app.around.send(plain)) as Outcome<Answer>;
  } catch (error) {
    app.log("error", `${request.service}.${request.operation}: ${error}`);
    return { failure: {} };
  }
}

/** What a user reads of a failure that nobody handles. */
export function report({ message }: Failure) {
  tell({ message: app.around.texts.translate(message || "zib.serverError"), type: "ERROR" });
}
