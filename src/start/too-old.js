// Tells whoever has a web view in which nothing else of the app runs. The page loads it by itself, untranslated.
{
  const [, chromium] = /Chrome\/(\d+)/.exec(navigator.userAgent) || [];
  const isTooOld = chromium ? Number(chromium) < 78 : !("HTMLDialogElement" in window);
  const notice = document.querySelector(".loading");
  if (isTooOld && notice) {
    notice.textContent =
      "This device's web view is too old. Update Android System WebView, or iOS.";
    notice.parentElement.replaceWith(notice); // where some of the app does run, it finds no place to begin
  }
}
