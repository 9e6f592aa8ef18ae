#include "game/widgets/controls/web_view.h"

#include <cmath>

#include "engine/canvas/canvas.h"
#include "game/audio/playback/audio_controller.h"
#include "game/platform/performance/performance_manager_qm.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/screens/show_request.h"
#include "game/widgets/parts.h"
#include "services/address_opener.h"

void WebPageBlock::Describe(engine::TypeBuilder<WebPageBlock>& type) {
    type.Class<engine::Component>("WebPageBlock");
    ENGINE_FIELDS(m_text, m_mark);
    type.Operation("OnClicked", &WebPageBlock::OnClicked);
}

void WebPageBlock::Show(const services::PageBlock& block, std::function<void()> onClicked) {
    m_onClicked = std::move(onClicked);
    m_text->SetText(block.text);
    if (m_mark) m_mark->SetText(block.mark);
}

void CorvaneWebView::Describe(engine::TypeBuilder<CorvaneWebView>& type) {
    type.Class<engine::CanvasComponent>("CorvaneWebView");
    ENGINE_FIELDS(m_backButton, m_progressBar, c_openExternalPrefix, m_audioOnStarted);
    ENGINE_FIELDS(m_page, m_contents, m_loading, m_unavailable, m_blockTemplates);
    type.Operation("Load", &CorvaneWebView::Load);
    type.Operation("Unload", &CorvaneWebView::Unload);
    type.Operation("OnClickWebBack", &CorvaneWebView::OnClickWebBack);
}

void CorvaneWebView::Load(const std::string& url) {
    m_webView = std::make_unique<services::WebView>(services::WebView::Options{
        .onMessage = [this](const std::string& message) { OnPageMessage(message); },
        .onError = [this](const std::string&) { OnPageFailed(); },
        .onHttpError = [this](const std::string&) { OnPageFailed(); },
        .onLoaded = [this](const std::string&) { OnPageLoaded(); },
        .onStarted = [this](const std::string&) { OnPageStarted(); },
    });
    m_webView->SetMargins({.top = TopMargin()});
    m_webView->SetVisibility(false);
    std::string address;
    for (const char character : url) address += character == ' ' ? "%20" : std::string(1, character);
    m_webView->LoadURL(address);
}

int CorvaneWebView::TopMargin() const {
    const auto* const scaler = sceneObject().GetComponentAbove<engine::CanvasScaler>(engine::Inactive::Include);
    if (!scaler || scaler->ReferenceResolution().y <= 0) return 0;
    const auto screenHeight = static_cast<float>(PhysicalScreenResolution::OfDevice().height);
    return static_cast<int>(
        std::lround(-rectTransform().OffsetMax().y * screenHeight / scaler->ReferenceResolution().y));
}

void CorvaneWebView::OnPageStarted() {
    AudioController::Play(m_audioOnStarted);
    ShowParts(true, false);
}

void CorvaneWebView::OnPageFailed() {
    ShowParts(false, true);
}

void CorvaneWebView::ShowParts(bool loads, bool hasFailed) {
    ShowPart(m_loading, loads);
    ShowPart(m_unavailable, hasFailed);
    ShowPart(m_page, !loads && !hasFailed);
}

void CorvaneWebView::FillPage() {
    for (const engine::Ref<engine::SceneObject>& old : m_contents->Children()) engine::Destroy(old.Get());
    for (const services::PageBlock& block : m_webView->Page()) {
        const auto& original = m_blockTemplates.at(static_cast<std::size_t>(block.kind));
        // The page stays in sight for a moment when it has been unloaded.
        const auto follow = [this, block] {
            if (m_webView) m_webView->Follow(block);
        };
        engine::Instantiate(*original, m_contents.Get()).Show(block, follow);
    }
}

void CorvaneWebView::OnPageLoaded() {
    m_webView->SetVisibility(true);
    FillPage();
    ShowParts(false, false);
    m_webView->EvaluateScript("game.postMessage('ua=' + navigator.userAgent)");
}

// The opener refuses whatever could name a file or a program.
void CorvaneWebView::OnPageMessage(const std::string& message) const {
    if (!message.starts_with(c_openExternalPrefix)) return;
    const std::string address = message.substr(c_openExternalPrefix.size());
    if (!address.starts_with("corvane://")) return services::AddressOpener::Open(address);
    if (ScreenManager::Instance()) ScreenManager::Instance()->OnURLSchemeReceived(address, StackInteraction::PushOnto);
}

void CorvaneWebView::OnClickWebBack() {
    if (m_webView) m_webView->GoBack();
}

void CorvaneWebView::OnUpdate() {
    if (!m_webView) return;
    ShowPart(m_backButton, m_webView->CanGoBack());
    if (m_progressBar) m_progressBar->SetFillAmount(static_cast<float>(m_webView->Progress()) / 100);
}
