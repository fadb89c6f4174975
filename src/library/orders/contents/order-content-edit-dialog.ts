// The codes of what an order carries along.
import {
  type Action,
  actionListItem,
  bound,
  callbackAction,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  does,
  list,
  readBeside,
  reportFailure,
  requestModel,
  runRequest,
  scanInput,
  searchField,
  setDialogValue,
  showToast,
  text,
  textLabel,
} from "#platform";
import type { OrderContent } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";

interface OrderContentValues {
  orderContents?: OrderContent[];
  contentScan?: string | null;
  search?: string | null;
  focusScan?: boolean;
}
export interface OrderContentParameters {
  /** Of an order that the backend has: each change goes there at once. */
  orderKey?: string;
  /** Else those of a form, which are changed in place. */
  orderContents?: DataModel<OrderContent[] | undefined>;
}

/** How contents are read, added and taken out. */
interface Contents {
  all: DataModel<OrderContent[] | undefined>;
  add: (code: string) => Action;
  remove: (content: OrderContent) => Action;
}

const refused = (message: Parameters<typeof text>[0], ...parameters: string[]) =>
  showToast({ message: text(message, ...parameters), type: "ERROR" });

function contentsOfForm(all: DataModel<OrderContent[] | undefined>): Contents {
  const isSame = (one: string, other: string) => one.toUpperCase() === other.toUpperCase();
  return {
    all,
    add: (code) =>
      all.value?.some((one) => isSame(one.code, code))
        ? refused("zib.content-orderedit.dialog.error.alreadyAssigned", code)
        : setDialogValue(all, [...(all.value ?? []), { code }]),
    remove: (content) =>
      does(() => {
        all.value = all.value?.filter((one) => one !== content);
      }),
  };
}

function contentsOfOrder(key: string, all: DataModel<OrderContent[] | undefined>): Contents {
  const change = (request: ReturnType<typeof ResourceApi.addContentToOrder>, failed: string) =>
    runRequest({
      request,
      onSuccess: readBeside,
      onError: ({ message, unreachable }) =>
        reportFailure({ message: message || failed, unreachable }),
    });
  return {
    all,
    add: (code) =>
      change(
        ResourceApi.addContentToOrder({ key, content: { code } }),
        "zib.content-orderedit.dialog.error.addContentNotPossible",
      ),
    remove: ({ code }) =>
      change(
        ResourceApi.deleteContentFromOrder({ key, contentId: code }),
        "zib.content-orderedit.dialog.error.deleteContentNotPossible",
      ),
  };
}

export function OrderContentEditDialog(
  values: DialogValues<OrderContentValues>,
  { orderKey, orderContents }: OrderContentParameters,
): DialogView {
  const { contentScan, search, focusScan } = values;
  values.orderContents =
    orderContents ?? requestModel(ResourceApi.getContentForOrder({ key: orderKey ?? "" }));
  const contents = orderKey
    ? contentsOfOrder(orderKey, values.orderContents)
    : contentsOfForm(values.orderContents);
  return dialogView({
    id: "content-orderedit-dialog",
    header: { title: "zib.content-orderedit.dialog.title" },
    reads: orderKey ? [values.orderContents] : undefined,
    onShow: () => setDialogValue(focusScan, true),
    content: [
      scanInput({
        id: "content-orderedit-scan",
        label: "zib.content-orderedit.dialog.scan.label",
        instruction: "zib.content-orderedit.dialog.scan.instruction",
        data: contentScan,
        fillsList: true,
        inTurn: true,
        focus: focusScan,
        action: callbackAction(() => {
          const code = contentScan.value?.trim();
          return code ? contents.add(code) : undefined;
        }),
      }),
      textLabel({
        id: "content-orderedit-list-header",
        text: "zib.content-orderedit.dialog.list.header",
        count: bound([contents.all], (all) => all?.length ?? 0),
      }),
      searchField({ id: "content-orderedit-list-search", data: search }),
      list<OrderContent>({
        id: "content-orderedit-list",
        data: contents.all,
        filter: bound([search], (wanted) => (content: OrderContent) => holds(content, wanted)),
        listItem: (content) =>
          actionListItem({
            title: content.code,
            subTitle: content.contentDescription,
            actions: [
              {
                id: `delete-content-${content.code}`,
                icon: "remove",
                label: "zib.delete",
                destructive: true,
                action: contents.remove(content),
              },
            ],
          }),
      }),
    ],
  });
}

/** Letter by letter: "a1" is not what stands on a label "A1". */
const holds = ({ code, contentDescription }: OrderContent, wanted: string | null | undefined) =>
  !wanted || code.includes(wanted) || !!contentDescription?.includes(wanted);
