export { log as Logger } from "#platform";
