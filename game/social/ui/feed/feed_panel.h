#pragma once

#include <string>

#include "game/social/ui/feed/feed_event_panel.h"
#include "game/ui/dialogs/dialog.h"
#include "game/ui/panels/panel.h"
#include "game/widgets/dialogs/message_box.h"

// A feed as a list of panels, the newest at the bottom: the guild's chat, or what has happened to the player.
class UIPanel_Feed : public UIPanel {
public:
    static void Describe(engine::TypeBuilder<UIPanel_Feed>& type);

    // Only events of that kind; the same word again, and all are shown.
    void ApplyEventFilter(const std::string& eventType);
    void ClearEventFilter() { ApplyEventFilter({}); }

    void ScrollToBottom();
    void SendUserMessage();                         // what stands in the field
    void OnElementExpanded(FeedEventPanel& panel);  // its height is about to change

    // World heights, between which a panel can be seen.
    float FeedCullingTop() const { return m_contentsCullingYMax; }
    float FeedCullingBottom() const { return m_contentsCullingYMin; }

private:
    float m_contentsCullingYMax = 0;
    float m_contentsCullingYMin = 0;
};

// The player's own feed. What its panels ask, they ask in its message box, as a queued dialog would come after it.
class UIDialog_PlayerFeed : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_PlayerFeed>& type);

    UIMessageBox* MessageBox() const { return m_messageBox.Get(); }

private:
    engine::Ref<UIMessageBox> m_messageBox;
};
