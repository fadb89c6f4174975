/*
 * Shows a home dialog whose button opens a list of 500 vehicles with a search field above it. The
 * field and the list's filter share `values.search`: what is typed goes in there, and the filter
 * bound to it keeps the vehicles whose text contains it.
 */
import {
  bound,
  button,
  type DialogValues,
  dialogView,
  list,
  listItem,
  openDialog,
  searchField,
} from "#platform";
import { turn } from "#platform/actions/runs.ts";
import { begin } from "#platform/dialogs/surface.ts";
import { mount } from "#platform/screen/mount.ts";
import { installSampleApp } from "../src/gallery/sample-app.ts";
import { type Vehicle, vehicles } from "../src/gallery/samples.ts";

const RowsDialog = (values: DialogValues<{ search: string }>) =>
  dialogView({
    id: "rows",
    header: { title: "My orders" },
    content: [
      searchField({ id: "search", data: values.search, placeholder: "Filter" }),
      list({
        data: vehicles(500),
        filter: bound(
          [values.search],
          (search = "") =>
            ({ key, model, lane, due }: Vehicle) =>
              `${lane} ${key} ${model} ${due}`.includes(search),
        ),
        // The filter looks at the vehicle's own four fields. The identifier, `R03-2` and the tag
        // are the same in each row and are not part of the text it searches.
        listItem: ({ key, model, lane, due }) =>
          listItem({
            identifier: "4711-0832",
            title: `${lane} → R03-2`,
            subTitle: key,
            shortText: model,
            timeInfo: due,
            tags: [{ value: "High priority", color: "orange" }],
            action: [],
          }),
      }),
    ],
  });
const DoorDialog = () =>
  dialogView({
    id: "door",
    header: { title: "Home" },
    content: [
      button({ id: "open", label: "My orders", action: openDialog({ dialog: RowsDialog }) }),
    ],
  });

installSampleApp();
turn(() => begin("view", {}, openDialog({ dialog: DoorDialog, transition: "root" })));
mount(document.getElementById("app")!);
