#pragma once

#include <memory>
#include <string>

#include "engine/canvas/canvas_component.h"
#include "engine/canvas/image.h"
#include "engine/objects/scene_object.h"
#include "engine/types/type_info.h"
#include "services/web_view.h"

// A web page over the screen, from the top of its rectangle down, with the game's own back button and loading bar.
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
    void OnPageLoaded();

    engine::Ref<engine::SceneObject> m_backButton;
    engine::Ref<engine::Image> m_progressBar;
    std::string c_openExternalPrefix = "openExternal:";
    std::string m_audioOnStarted = "UI_Click";

    std::unique_ptr<services::WebView> m_webView;
};
