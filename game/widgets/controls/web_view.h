#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/canvas/canvas_component.h"
#include "engine/canvas/image.h"
#include "engine/objects/scene_object.h"
#include "engine/types/type_info.h"
#include "game/ui/text/ui_text.h"
#include "services/pages/web_view.h"

// A part of a web page, as its template shows it.
class WebPageBlock : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<WebPageBlock>& type);

    void Show(const services::PageBlock& block, std::function<void()> onClicked);
    void OnClicked() { m_onClicked(); }

private:
    engine::Ref<UIText> m_text, m_mark;  // the mark is optional
    std::function<void()> m_onClicked;
};

// A web page below the top of its rectangle, with the game's own back button and loading bar.
class CorvaneWebView : public engine::CanvasComponent {
public:
    static void Describe(engine::TypeBuilder<CorvaneWebView>& type);

    void Load(const std::string& url);  // seen once it has loaded; a page before it is unloaded
    void Unload() { m_webView.reset(); }
    void OnClickWebBack();
    services::WebView* WebView() const { return m_webView.get(); }  // or none

    void OnUpdate() override;
    void OnDestroyed() override { Unload(); }

private:
    int TopMargin() const;
    void OnPageMessage(const std::string& message) const;
    void OnPageStarted();
    void OnPageLoaded();
    void OnPageFailed();
    void ShowParts(bool loads, bool hasFailed);
    void FillPage();

    engine::Ref<engine::SceneObject> m_backButton;
    engine::Ref<engine::Image> m_progressBar;
    std::string c_openExternalPrefix = "openExternal:";
    std::string m_audioOnStarted = "UI_Click";

    engine::Ref<engine::SceneObject> m_page, m_contents, m_loading, m_unavailable;
    std::vector<engine::Ref<WebPageBlock>> m_blockTemplates;  // in the order of PageBlock::Kind

    std::unique_ptr<services::WebView> m_webView;
};
