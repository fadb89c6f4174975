import { service } from "../request.ts";
import { ownTrainInspectionOperations } from "./own-operations.ts";

export const TrainInspectionApi = service("TrainInspectionApi", {
  ...ownTrainInspectionOperations,
});
