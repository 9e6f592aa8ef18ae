#include "game/social/ui/feed/feed_panel.h"

void UIPanel_Feed::Describe(engine::TypeBuilder<UIPanel_Feed>& type) {
    type.Class<UIPanel>("UIPanel_Feed");
}

void UIDialog_PlayerFeed::Describe(engine::TypeBuilder<UIDialog_PlayerFeed>& type) {
    type.Class<UIDialog>("UIDialog_PlayerFeed");
    type.Field("m_messageBox", &UIDialog_PlayerFeed::m_messageBox);
}

// --- Not there yet

void UIPanel_Feed::ApplyEventFilter(const std::string& /*eventType*/) {}
void UIPanel_Feed::ScrollToBottom() {}
void UIPanel_Feed::SendUserMessage() {}
void UIPanel_Feed::OnElementExpanded(FeedEventPanel& /*panel*/) {}
