// What the way to the backend needs from the first answer on: the form before that stands sooner without it.
export { straighten } from "#services/spelling.ts";
export { CommandSocket } from "./command-socket.ts";
export { StandingSocket } from "./standing-socket.ts";
