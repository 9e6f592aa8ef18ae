#pragma once

#include <string>

#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text_label.h"
#include "game/social/ui/feed/feed_event_panel.h"

// What somebody has written, in a bubble as large as the text. A tap opens the writer's profile.
class FeedEventPanel_Chat : public FeedEventPanel {
public:
    static void Describe(engine::TypeBuilder<FeedEventPanel_Chat>& type);

    void Refresh() override;
    void OnClicked();

private:
    void MeasureTemplate();
    void FitBubble(const std::string& message);

    static constexpr float c_snapToMaxWidthThreshold = 16;

    engine::Ref<engine::TextLabel> m_playerName;
    engine::Ref<engine::TextLabel> m_chatMessage;  // without markup; it fills the bubble, less its margin
    engine::Ref<engine::RectTransform> m_chatMessageBox;
    float m_chatBoxWidth = 880;                 // where the text wraps
    float m_chatBoxHeightMinusTextHeight = 44;  // of the whole panel
    float m_minWidth = 200;

    std::string m_playerId;
    bool m_initialised = false;
    float m_boxMarginTotalWidth = 0;
    float m_maxWidth = 0;
};
