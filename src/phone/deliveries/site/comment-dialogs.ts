// Photos of a delivery, each with a word about it.

import { refusalText } from "#library/commands.ts";
import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import {
  bound,
  button,
  closeDialog,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  imageGallery,
  imageView,
  openDialog,
  paragraph,
  reportFailure,
  requestModel,
  runRequest,
  setDialogValue,
  showToast,
  textInput,
} from "#platform";
import type { UserComment } from "#services/deliveries/deliveries.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";

export function DeliveryCommentsDialog(
  values: DialogValues<{ lastAddedImage?: string; userComments?: UserComment[] }>,
  { deliveryKey }: { deliveryKey: string },
): DialogView {
  const { lastAddedImage, userComments } = values;
  values.userComments = requestModel(DeliveryApi.getUserComments({ delivery: deliveryKey }));
  return dialogView({
    id: "delivery-show-comments-dialog",
    header: { title: "zib.photos" },
    reads: [userComments],
    // A photo that was kept stands among the others now.
    onShow: () => setDialogValue(lastAddedImage, undefined),
    content: imageGallery({
      id: "delivery-photos",
      images: bound([userComments], (comments) => comments?.map(({ picture }) => picture)),
      lastAddedImage,
      action: openDialog({
        dialog: DeliveryUploadCommentDialog,
        parameter: { photo: lastAddedImage, deliveryKey },
      }),
    }),
  });
}

interface UploadValues extends CreatingValues {
  comment?: string | null;
}

export function DeliveryUploadCommentDialog(
  values: DialogValues<UploadValues>,
  { photo, deliveryKey }: { photo: DataModel<string | undefined>; deliveryKey: string },
): DialogView {
  const { comment, unanswered } = values;
  return dialogView({
    id: "delivery-upload-comment-dialog",
    readonly: unanswered,
    header: {
      title: "zib.photos",
      right: button({
        ...creatingButton(values, {
          id: "delivery-upload-comment-right",
          label: "zib.save",
          primary: true,
          create: runRequest({
            request: DeliveryApi.createUserComment({
              createUserCommentRequest: {
                delivery: deliveryKey,
                picture: bound([photo], (picture) => picture ?? ""),
                comment: bound([comment], (remark) => remark ?? ""),
              },
            }),
            onSuccess: [
              showToast({
                message:
                  "zib.delivery-upload-comment-dialog.delivery-upload-comment-right.success.message",
              }),
              closeDialog({ closeModalSession: true }),
            ],
            onError: (failure) =>
              reportFailure({
                ...failure,
                message: refusalText(
                  "zib.delivery-upload-comment-dialog.delivery-upload-comment-right.error.message",
                  failure.message,
                ),
              }),
          }),
        }),
        description: undefined, // no room for it beside the title
      }),
    },
    content: [
      paragraph({
        id: "unanswered",
        text: "form.unanswered",
        hidden: bound([unanswered], (sent) => !sent?.isLost),
      }),
      textInput({ id: "comment-input", label: "zib.remark", data: comment }),
      imageView({ id: "upload-image", image: photo }),
    ],
  });
}
