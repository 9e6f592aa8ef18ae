#include "game/social/ui/panels/chat_line.h"

#include <algorithm>

#include "engine/text/utf8.h"
#include "game/social/ui/page/social_screen.h"

namespace {

// With a line feed where each further line begins, so that the label breaks where it was measured.
std::string WithLineBreaks(const std::string& text, const std::vector<engine::TextLine>& lines) {
    std::string broken;
    std::size_t line = 1;
    int place = 0;
    for (const char32_t character : engine::CharactersOf(text)) {
        if (line < lines.size() && lines[line].begin == place) {
            broken += '\n';
            ++line;
        }
        engine::AppendCharacter(broken, character);
        ++place;
    }
    return broken;
}

}  // namespace

void FeedEventPanel_Chat::Describe(engine::TypeBuilder<FeedEventPanel_Chat>& type) {
    type.Class<FeedEventPanel>("FeedEventPanel_Chat");
    ENGINE_FIELDS(m_playerName, m_chatMessage, m_chatMessageBox, m_chatBoxWidth, m_chatBoxHeightMinusTextHeight,
                  m_minWidth);
    type.Operation("OnClicked", &FeedEventPanel_Chat::OnClicked);
}

void FeedEventPanel_Chat::Refresh() {
    FeedEventPanel::Refresh();
    if (!m_initialised) MeasureTemplate();
    const auto* const line = EventAs<FeedEventChat>();
    if (!line) return;
    m_playerId = line->PlayerId();
    m_playerName->SetText(line->PlayerDisplayName());
    FitBubble(line->ChatMessage());
}

void FeedEventPanel_Chat::MeasureTemplate() {
    m_initialised = true;
    m_maxWidth = m_chatMessageBox->GetRect().width;
    m_boxMarginTotalWidth = m_maxWidth - engine::RectTransform::Of(m_chatMessage->sceneObject())->GetRect().width;
}

void FeedEventPanel_Chat::FitBubble(const std::string& message) {
    m_chatMessageBox->SetSize(engine::Axis::Horizontal, m_chatBoxWidth + m_boxMarginTotalWidth);
    m_chatMessage->SetText(message);
    m_chatMessage->LayOutNow();
    const engine::TextLayout& layout = m_chatMessage->Layout();
    RootLayoutElement()->SetPreferredHeight(layout.size.y + m_chatBoxHeightMinusTextHeight);
    float width = m_maxWidth;
    if (layout.lines.size() > 1) {
        m_chatMessage->SetText(WithLineBreaks(message, layout.lines));
    } else {
        width = std::clamp(layout.size.x + m_boxMarginTotalWidth, m_minWidth, m_maxWidth);
        if (width > m_maxWidth - c_snapToMaxWidthThreshold) width = m_maxWidth;
    }
    m_chatMessageBox->SetSize(engine::Axis::Horizontal, width);
}

void FeedEventPanel_Chat::OnClicked() {
    if (!m_playerId.empty()) SocialScreen::ShowGuildMemberProfile(m_playerId);
}
