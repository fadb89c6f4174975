import {
  bound,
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
import { noteKeys, noteLastOf, notePainted } from "./painted.ts";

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
            ({ key }: Vehicle) =>
              key.includes(search),
        ),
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

installSampleApp();
turn(() => begin("view", {}, openDialog({ dialog: RowsDialog as never, transition: "root" })));
mount(document.getElementById("app")!);
notePainted();
noteLastOf(500);
noteKeys();
