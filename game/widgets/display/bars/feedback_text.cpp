/*
 * Shows one status message at a time and steps it through fade-in, display and fade-out. A request
 * made while the state is Off is revealed at once. In any other state it is stored as pending, and
 * the current message is sent into its fade-out if it isn't there yet. OnUpdate moves the state on
 * as the fade tween ends or the display time comes, and picks up the pending message once the
 * state is Off again.
 */
#include "game/widgets/display/bars/feedback_text.h"

#include <algorithm>

#include "game/core/text/text.h"

void UIColoredFeedbackText::MessageDef::Describe(engine::TypeBuilder<MessageDef>& type) {
    type.Record("UIColoredFeedbackText.MessageDef");
    ENGINE_FIELDS(ID, StringID, Color);
}

void UIColoredFeedbackText::Describe(engine::TypeBuilder<UIColoredFeedbackText>& type) {
    type.Class<engine::Component>("UIColoredFeedbackText");
    ENGINE_FIELDS(m_text, m_fadeTweener, m_textRevealTweener, m_messages);
    type.Operation("Clear", &UIColoredFeedbackText::Clear);
    type.Operation("HideCurrentMsg", &UIColoredFeedbackText::HideCurrentMsg);
}

void UIColoredFeedbackText::OnCreated() {
    // A message set before creation has already left Off, and clearing the label here would wipe
    // it.
    if (m_displayState != State::Off) return;
    m_text->SetText({});
    m_text->SetEnabled(false);
}

void UIColoredFeedbackText::SetFeedbackState(const std::string& messageId, float displayDuration) {
    const auto found = std::ranges::find(m_messages, messageId, &MessageDef::ID);
    const bool known = found != m_messages.end() || messageId == MessageDef::CLEAR_ID;
    m_text->SetEnabled(known);
    if (!known) return;

    const MessageDef message = found != m_messages.end() ? *found : MessageDef{};
    if (m_displayState == State::Off) return Reveal(message, displayDuration);
    // There is one pending slot, so of several requests made during a fade the last one wins.
    m_pendingMsg = message;
    m_pendingDuration = displayDuration;
    if (m_displayState != State::TweenOut) HideCurrentMsg();
}

void UIColoredFeedbackText::HideCurrentMsg() {
    m_fadeTweener->PlayReverse();
    m_displayState = State::TweenOut;
}

void UIColoredFeedbackText::Reveal(const MessageDef& message, float duration) {
    // Without this, OnUpdate would reveal the same message again as soon as its own fade-out
    // ended.
    m_pendingMsg.reset();
    if (message.ID == MessageDef::CLEAR_ID) {
        m_text->SetText({});
        m_hideMsgTime.reset();
        // The state stays Off after a clear, so the next message needn't wait for a fade.
        return;
    }
    m_text->SetText(QM::Text::GetIfNotNullOrEmpty(message.StringID));
    m_text->SetColor(message.Color);
    m_fadeTweener->Play(Tweener::Direction::Forward);
    if (m_textRevealTweener) m_textRevealTweener->Play(Tweener::Direction::Forward);
    // The time counts from the start of the fade-in. If it is shorter than the fade, the message
    // is hidden right after the fade ends.
    m_hideMsgTime = engine::Moment::InGameTime(duration);
    m_displayState = State::TweenIn;
}

void UIColoredFeedbackText::OnUpdate() {
    switch (m_displayState) {
        case State::Off:
            // Takes a copy, because Reveal resets m_pendingMsg while it still reads the message it
            // was given.
            if (const std::optional<MessageDef> pending = m_pendingMsg) Reveal(*pending, m_pendingDuration);
            break;
        case State::TweenIn:
            if (!m_fadeTweener->IsTweening()) m_displayState = State::Displayed;
            break;
        case State::Displayed:
            if (m_hideMsgTime && m_hideMsgTime->HasCome()) HideCurrentMsg();
            break;
        case State::TweenOut:
            if (!m_fadeTweener->IsTweening()) m_displayState = State::Off;
            break;
    }
}
