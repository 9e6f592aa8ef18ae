#include "game/social/ui/page/guild_chat_button.h"

#include <algorithm>
#include <cmath>

#include "engine/time/clock.h"
#include "game/ui/input/input_field.h"

namespace {

constexpr float c_snapThreshold = 0.001f;
constexpr float c_speed = 12;

float WorldHeight(const engine::RectTransform& area) {
    const auto corners = area.WorldCorners();
    return corners[1].y - corners[0].y;
}

}  // namespace

void GuildChatButton::Describe(engine::TypeBuilder<GuildChatButton>& type) {
    type.Class<engine::Component>("GuildChatButton");
    ENGINE_FIELDS(m_inputField, m_inputFieldText, m_scrollPanel, m_fullScreenTransform, m_feedPanel,
                  m_feedBottomPadding);
}

// The keyboard brings a line of its own, in which the text is seen.
void GuildChatButton::OnStarted() {
    if (engine::OnScreenKeyboard::IsSupported()) m_inputFieldText->SetColor({0, 0, 0, 0});
}

void GuildChatButton::OnUpdate() {
    if (IsWriting()) {
        if (!m_inputFieldFocused) Begin();
        Raise();
        MoveTowards(m_raisedScrollPanelY);
    } else {
        m_inputFieldFocused = false;
        if (m_initialized) MoveTowards(m_defaultScrollPanelY);
    }
}

bool GuildChatButton::IsWriting() const {
    const auto* const wrapper = m_inputField->GetComponent<InputFieldEventWrapper>();
    return m_inputField->IsEditing() || (wrapper && wrapper->Keyboard());
}

void GuildChatButton::Begin() {
    m_inputFieldFocused = true;
    if (!m_initialized)
        m_defaultScrollPanelY = m_raisedScrollPanelY = m_currentScrollPanelY = m_scrollPanel->Position().y;
    m_initialized = true;
    if (m_feedPanel) m_feedPanel->ScrollToBottom();
}

// Never lower while the player writes: the keyboard may shrink and grow with what it offers.
void GuildChatButton::Raise() {
    const float bottom = m_fullScreenTransform->WorldCorners()[0].y;
    const float covered = WorldHeight(*m_fullScreenTransform) * std::clamp(GetKeyboardHeightAsPercentage(), 0.0f, 1.0f);
    m_raisedScrollPanelY =
        std::max({m_raisedScrollPanelY, m_defaultScrollPanelY, bottom + covered - WorldHeight(*m_feedBottomPadding)});
}

void GuildChatButton::MoveTowards(float height) {
    const float before = m_currentScrollPanelY;
    m_currentScrollPanelY = std::lerp(before, height, std::min(engine::Clock::DeltaTime() * c_speed, 1.0f));
    if (std::abs(m_currentScrollPanelY - height) < c_snapThreshold) m_currentScrollPanelY = height;
    if (m_currentScrollPanelY == before) return;
    const engine::Vec3 place = m_scrollPanel->Position();
    m_scrollPanel->SetPosition({place.x, m_currentScrollPanelY, place.z});
}

// With some room for the line above the keyboard. 0 where there is none.
float GuildChatButton::GetKeyboardHeightAsPercentage() {
    constexpr float c_lineAbove = 0.15f;
    return engine::OnScreenKeyboard::IsSupported() ? engine::OnScreenKeyboard::CoveredPart() + c_lineAbove : 0;
}
