#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/ui/dialogs/dialog.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/controls/web_view.h"
#include "services/web_request.h"

// Above the news button: shows it once the feed has come, with the number of items that this device has not seen.
class NewsFeedParent : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<NewsFeedParent>& type);
    static constexpr const char* c_playerPrefKey = "SeenNewsGUIDs";

    static std::string WithLanguage(const std::string& address);

    void OnNewsFeedButtonClicked();

    void OnStarted() override;
    void OnEnabled() override;
    void OnDisabled() override { m_request.reset(); }

private:
    void Fetch();
    void OnFetched(const services::WebRequest& request);
    void UpdateNotificationCount();
    void MarkAllSeen();

    engine::Ref<engine::SceneObject> m_newsFeedButton, m_notificationRoot;
    engine::Ref<UIText> m_notificationLabel;

    std::vector<std::string> m_newNewsIDs;
    std::shared_ptr<services::WebRequest> m_request;
    bool m_hasStarted = false;
};

// A web page inside the game. Any other kind of address leaves it empty.
class UIDialog_EmbeddedWebView : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_EmbeddedWebView>& type);

    void Setup(const DialogDefinition_Base<>& definition) override;
    void OnShow() override;
    void OnDismiss() override;

private:
    engine::Ref<UIText> m_titleText;
    engine::Ref<CorvaneWebView> m_sampleWebView;

    std::string m_url;
};
