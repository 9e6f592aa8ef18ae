#pragma once

#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text_input.h"
#include "game/social/ui/feed/feed_panel.h"

// Lifts the guild's chat above the on-screen keyboard while the player writes.
class GuildChatButton : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GuildChatButton>& type);

    void OnStarted() override;
    void OnUpdate() override;

private:
    bool IsWriting() const;
    void Begin();
    void Raise();
    void MoveTowards(float height);
    static float GetKeyboardHeightAsPercentage();

    engine::Ref<engine::TextInput> m_inputField;
    engine::Ref<engine::TextLabel> m_inputFieldText;
    engine::Ref<engine::RectTransform> m_scrollPanel;
    engine::Ref<engine::RectTransform> m_fullScreenTransform;
    engine::Ref<UIPanel_Feed> m_feedPanel;
    engine::Ref<engine::RectTransform> m_feedBottomPadding;

    // Heights of the panel in the world, once the player has written.
    float m_defaultScrollPanelY = 0;
    float m_raisedScrollPanelY = 0;
    float m_currentScrollPanelY = 0;
    bool m_initialized = false;
    bool m_inputFieldFocused = false;
};
