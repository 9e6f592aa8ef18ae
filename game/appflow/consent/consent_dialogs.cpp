/*
 * Runs the consent prompt and the legal pages that can be read from it. Continue records the
 * acceptance and closes the prompt; a page button closes it too, but queues a web view whose
 * result brings up a new prompt. The web view copies what it needs from its definition in Setup,
 * starts the fetch in OnShow, and swaps its placeholder for the page's text if one arrives.
 */
#include "game/appflow/consent/consent_dialogs.h"

#include "game/appflow/consent/legal_page.h"
#include "game/online/session/s3_file_retriever.h"
#include "game/platform/privacy/compliance.h"
#include "game/ui/text/ui_text.h"
#include "services/pages/html.h"

void UIDialog_GDPRConfirmation::Describe(engine::TypeBuilder<UIDialog_GDPRConfirmation>& type) {
    type.Class<UIDialog>("UIDialog_GDPRConfirmation");
    type.Operation("Continue", &UIDialog_GDPRConfirmation::Continue);
    type.Operation("OpenPrivacyPolicyPage", &UIDialog_GDPRConfirmation::OpenPrivacyPolicyPage);
    type.Operation("OpenTermsOfUsePage", &UIDialog_GDPRConfirmation::OpenTermsOfUsePage);
}

void UIDialog_GDPRConfirmation::Continue() {
    // A tap on a prompt that is no longer visible must not record consent.
    if (!IsCurrentlyVisible()) return;
    Compliance::SetGDPRAccepted(true);
    CloseNow();
}

void UIDialog_GDPRConfirmation::OpenPage(const std::string& title, const std::string& path) {
    if (!IsCurrentlyVisible()) return;  // a second tap, while it goes
    CloseNow();
    DialogDefinition_GDPRWebView(false, title, "STR_OK", "", path, GDPRDownloadMethod::S3)
        .EnqueueNow(&OnWebViewDialogResult);
}

void UIDialog_GDPRConfirmation::OnWebViewDialogResult(const DialogChoice& choice) {
    // A page closed without a choice doesn't bring the prompt back from here.
    if (choice && !choice->empty()) DialogDefinition_GDPRConfirmation().EnqueueNow();
}

void UIDialog_GDPRWebView::Describe(engine::TypeBuilder<UIDialog_GDPRWebView>& type) {
    type.Class<UIDialog>("UIDialog_GDPRWebView");
    ENGINE_FIELDS(m_titleText, m_bodyText, m_button1Text, m_button2Text, m_button1, m_button2);
}

void UIDialog_GDPRWebView::Setup(const DialogDefinition_Base<>& definition) {
    UIDialog::Setup(definition);
    // A definition of another kind gets the base setup alone, and leaves the address and the
    // method as they were.
    const auto* const page = dynamic_cast<const DialogDefinition_GDPRWebView*>(&definition);
    if (!page) return;

    PopulateText(m_titleText, Localize(page->PageTitle));
    // Stays on show until the text arrives, and for good if the fetch fails.
    PopulateText(m_bodyText, "...");
    PopulateOptionalText(m_button1Text, m_button1, Localize(page->Button1Text));
    PopulateOptionalText(m_button2Text, m_button2, Localize(page->Button2Text));
    m_downloadMethod = page->DownloadMethod;
    m_url = page->Url;
}

void UIDialog_GDPRWebView::OnShow() {
    UIDialog::OnShow();
    // The answer may come after the dialog has gone, so the callback tests a reference instead of
    // using a bare this.
    const auto downloaded = [self = engine::Ref(this)](const services::WebRequest* request) {
        if (self) self->OnFileDownloaded(request);
    };
    if (m_downloadMethod == DownloadMethod::Webpage) {
        // Here the size of the answer is capped, and the request is kept in a member.
        m_webpageRequest =
            services::WebRequest::Get(m_url, [=](const services::WebRequest& request) { downloaded(&request); },
                                      {.maxBytes = services::c_largestPage});
    } else {
        S3FileRetriever::S3Request_GET(
            m_url, [=](const S3FileRetriever::S3Response& response) { downloaded(response.WebResponse.get()); });
    }
}

void UIDialog_GDPRWebView::OnFileDownloaded(const services::WebRequest* request) {
    // Null when the S3 response carries no web request; it is treated like a failed one.
    if (!request || !request->Error().empty()) return;
    if (const std::optional<std::string> text = LegalPageText(request->Body())) PopulateText(m_bodyText, *text);
}
