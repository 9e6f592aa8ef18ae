/*
 * Declares the two dialogs of the consent flow, the prompt and the page viewer. The prompt's page
 * buttons differ in title and path alone and share OpenPage. The viewer keeps the source of its
 * page from Setup until OnShow, which starts the fetch.
 */
#pragma once

#include <memory>
#include <string>

#include "game/ui/dialogs/dialog.h"
#include "game/widgets/dialogs/account_dialogs.h"
#include "game/widgets/dialogs/page_dialogs.h"
#include "services/web_request.h"

// Asks for the player's consent. There is no refusal: it leads on, or to a legal page and back.
class UIDialog_GDPRConfirmation : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_GDPRConfirmation>& type);

    // A path rather than a full address, since OpenPage asks for the S3 method.
    static constexpr const char* c_privacyPolicyFilePath = "legal/privacy-policy.html";
    static constexpr const char* c_termsOfUseFilePath = "legal/terms-of-service.html";

    void Continue();
    void OpenPrivacyPolicyPage() { OpenPage("STR_GDPR_PRIVACY_POLICY_TITLE", c_privacyPolicyFilePath); }
    void OpenTermsOfUsePage() { OpenPage("STR_GDPR_TERMS_OF_USE_TITLE", c_termsOfUseFilePath); }

private:
    void OpenPage(const std::string& title, const std::string& path);
    // Static because the prompt that opened the page is closed by the time the result comes.
    static void OnWebViewDialogResult(const DialogChoice& choice);
};

// A legal page, fetched each time that it is shown.
class UIDialog_GDPRWebView : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_GDPRWebView>& type);

    using DownloadMethod = GDPRDownloadMethod;

    void Setup(const DialogDefinition_Base<>& definition) override;
    void OnShow() override;

private:
    void OnFileDownloaded(const services::WebRequest* request);

    engine::Ref<UIText> m_titleText, m_bodyText, m_button1Text, m_button2Text;
    engine::Ref<engine::SceneObject> m_button1, m_button2;

    // Setup must run before OnShow, which reads this and m_url to choose how and what to fetch.
    DownloadMethod m_downloadMethod = DownloadMethod::S3;
    std::string m_url;
    std::shared_ptr<services::WebRequest> m_webpageRequest;
};
