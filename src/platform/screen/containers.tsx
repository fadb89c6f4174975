import { DrawAll, type Drawing } from "./draw.tsx";

const Column: Drawing = ({ control }) => (
  <div class="column" data-id={control.id}>
    <DrawAll controls={control.inside("content")} />
  </div>
);

export const containerDrawings = { column: Column };
