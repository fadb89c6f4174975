import {
  type Action,
  bound,
  type Control,
  callbackAction,
  confirmation,
  type DialogValues,
  type Failure,
  imageDocumentCard,
  listItem,
  openUrl,
  pdfDocumentCard,
  photoGallery,
  reloadDialogValue,
  requestModel,
  row,
  runRequest,
  type Step,
  setDialogValue,
  showToast,
  type Tab,
  text,
  titledSection,
} from "#platform";
import type { DocumentationType } from "#services/basics.ts";
import { JobApi } from "#services/jobs/job-api.ts";
import type { Attachment, Job } from "#services/jobs/jobs.ts";

export interface AttachmentsValues {
  getAttachmentsResponse?: { attachments: Attachment[] };
}
type Values = DialogValues<AttachmentsValues>;

export function attachmentsTab(values: Values, job: Job): Tab {
  const { getAttachmentsResponse: response } = values;
  const { key: jobKey, jobClassification } = job;
  values.getAttachmentsResponse = requestModel(
    JobApi.getAttachmentsByJob({ jobKey, jobClassification }),
  );
  const ofType = (...types: DocumentationType[]) =>
    bound([response], (answer) =>
      types.flatMap((type) =>
        (answer?.attachments ?? []).filter(({ documentationType }) => documentationType === type),
      ),
    );
  const documents = ofType("PDF", "URL");
  const photos = ofType("PHOTO");
  return {
    id: "attachments",
    title: "zib.job-attachments-fragment.segments.job-attachments.title",
    count: bound([documents, photos], (some, others) => some.length + others.length),
    content: [
      titledSection({
        id: "document-attachment-group",
        title: "zib.job-attachments-fragment.segments.job-attachments.header",
        hidden: bound([documents], (all) => !all.length),
        content: row({ content: bound([documents], (all) => all.map(attachmentCard)) }),
      }),
      titledSection({
        id: "photo-attachment-group",
        title: "zib.job-attachments-fragment.segments.job-attachments.photos.header",
        content: photoGallery({
          id: "photos",
          photos: bound([photos], (all) => all.map(({ key: id, content: data }) => ({ id, data }))),
          onAdd: (photo) => addPhoto(values, job, photo),
          onDelete: ({ id }) => deletePhoto(values, job, id!),
        }),
      }),
    ],
  };
}

/** Documents and pictures are seen here, a page beside the app. */
export function attachmentCard({ key, documentationType, message, content }: Attachment): Control {
  const id = `card-${key}`;
  if (documentationType === "URL")
    return listItem({
      id,
      icon: "document",
      title: message,
      subTitle: content,
      action: openUrl({ url: content }),
    });
  const card = documentationType === "PDF" ? pdfDocumentCard : imageDocumentCard;
  return card({ id, description: message, data: content });
}

const uploadFailed = "zib.job-attachments-fragment.toast.error.photo-upload-failed";

function addPhoto(values: Values, job: Job, content: string): Step {
  const { key: jobKey, jobClassification } = job;
  return runRequest({
    request: JobApi.addJobAttachment({
      jobKey,
      attachment: { attachmentType: "PHOTO", attachmentData: content, jobClassification },
    }),
    onSuccess: (added) =>
      added?.key
        ? change(values, (all) => [...all, { key: added.key, documentationType: "PHOTO", content }])
        : reloadDialogValue(values.getAttachmentsResponse),
    // Taken anew it would be another one, and perhaps the first has arrived.
    onError: (failure) =>
      failure.unreachable
        ? [
            confirmation({
              title: uploadFailed,
              confirmLabel: "zib.job-attachments-fragment.send-again",
              cancelLabel: "zib.job-attachments-fragment.discard-photo",
              onSuccess: callbackAction(() => addPhoto(values, job, content)),
            }),
            reloadDialogValue(values.getAttachmentsResponse),
          ]
        : tell(uploadFailed, failure),
  });
}

const deletePhoto = (
  values: Values,
  { key: jobKey, jobClassification }: Job,
  attachmentId: string,
) =>
  runRequest({
    request: JobApi.deleteJobAttachment({ attachmentId, jobKey, jobClassification }),
    onSuccess: change(values, (all) => all.filter(({ key }) => key !== attachmentId)),
    onError: (failure) => [
      tell("zib.job-attachments-fragment.toast.error.photo-deletion-failed", failure),
      failure.unreachable && reloadDialogValue(values.getAttachmentsResponse),
    ],
  });

/** Photos are large: what has changed is known without reading all of them again. */
const change = (
  { getAttachmentsResponse: response }: Values,
  changed: (all: readonly Attachment[]) => Attachment[],
): Action =>
  callbackAction(() =>
    response.value
      ? setDialogValue(response, { attachments: changed(response.value.attachments ?? []) })
      : reloadDialogValue(response),
  );

const tell = (what: string, { message: reason }: Failure): Step =>
  showToast({
    message: bound([text(what), text(reason)], (...parts) => parts.filter(Boolean).join(" ")),
    type: "ERROR",
  });
