/*
 * Runs a queue of announcements and shows one at a time. The QueueMessage overloads build a
 * HUDMessage and pass it to Queue, which may reject it or let it displace waiting ones. OnUpdate
 * then retires the active message, picks the next once its delay has run out, and asks HasEnded
 * whether it is over. A Tweener message ends by its own clock and a reverse tween, while the other
 * animations last as long as their animator bool stays true.
 */
#include "game/battleview/notices/messages.h"

#include <algorithm>
#include <utility>

#include "engine/time/clock.h"
#include "game/audio/playback/audio_controller.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/widgets/parts.h"

// The unnamed parameter only selects the overload. ShowMessage and HasEnded use the enum names as
// animator parameters, so a renamed member needs a bool of the same name in the animator.
const engine::EnumTable& EnumTableOf(HUDMessageAnimation) {
    static constexpr engine::EnumMember members[] = {
        {"FastCountdown", 0}, {"SlowCountdown", 1}, {"SuddenDeath", 2}, {"MatchOver", 3}, {"Tweener", 4}};
    static constexpr engine::EnumTable table{"HUDMessageAnimation", members};
    return table;
}

void HUDMessages::Describe(engine::TypeBuilder<HUDMessages>& type) {
    type.Class<engine::Component>("HUDMessages");
    ENGINE_FIELDS(m_messageText, m_messageTextShadow, m_root, m_messageElements, m_negativeMessageElements,
                  m_positiveMessageElements, m_numberMessageElements, m_numberImages, m_numberGlows, m_numberGlowsAlt,
                  m_messageTweener, m_animator, m_numberIconData);
}

void HUDMessages::HUDNumberIconData::Describe(engine::TypeBuilder<HUDNumberIconData>& type) {
    type.Record("HUDNumberIconData");
    ENGINE_FIELDS(m_number, m_numberIcons, m_glowColor, m_altGlowColor);
}

void HUDMessages::Init() {
    m_messages.clear();
    HideMessage();
    m_animator->SetEnabled(false);
}

void HUDMessages::QueueMessage(std::string msg, HUDInfoMessageStyle style, HUDMessageAnimation anim, float delay,
                               std::string audioId, bool allowAfterGameEnd) {
    // This overload takes no duration, so a tweened text gets c_usualDuration, 3 seconds.
    if (anim == HUDMessageAnimation::Tweener)
        return QueueMessage(std::move(msg), c_usualDuration, delay, style, std::move(audioId), false);
    // The values are matched by position, so they must follow the field order of HUDMessage.
    Queue({std::move(audioId), delay, anim, allowAfterGameEnd, std::move(msg), style});
}

void HUDMessages::QueueMessage(std::string msg, float duration, float delay, HUDInfoMessageStyle style,
                               std::string audioId, bool allowAfterGameEnd) {
    Queue(
        {std::move(audioId), delay, HUDMessageAnimation::Tweener, allowAfterGameEnd, std::move(msg), style, duration});
}

void HUDMessages::QueueMessage(int value, HUDMessageAnimation anim, float delay, std::string audioId,
                               bool allowAfterGameEnd) {
    Queue({.m_audioId = std::move(audioId),
           .m_delay = delay,
           .m_anim = anim,
           .m_allowAfterGameEnd = allowAfterGameEnd,
           .m_value = value});
}

// Asked on queuing, at the front of the queue and during display, so a message accepted before the
// match ended can still be dropped later.
bool HUDMessages::IsTooLate(const HUDMessage& message) {
    return !message.m_allowAfterGameEnd && LockstepManager::MatchHasEnded();
}

void HUDMessages::Queue(HUDMessage message) {
    // Tested first, so that a rejected message neither clears the queue nor displaces a waiting
    // number.
    if (IsTooLate(message)) return;
    // Empties only the queue. A text on screen still runs to its end before this one appears.
    if (message.m_anim == HUDMessageAnimation::MatchOver) m_messages.clear();
    // The next number overtakes one that still waits.
    if (message.m_value)
        std::erase_if(m_messages, [](const HUDMessage& waiting) { return waiting.m_value.has_value(); });
    m_messages.push_back(std::move(message));
}

std::string HUDMessages::Showing() const {
    if (!m_activeMessage) return {};
    return m_activeMessage->m_value ? std::to_string(*m_activeMessage->m_value) : m_activeMessage->m_messageText;
}

void HUDMessages::HideMessage() {
    m_root->SetActive(false);
    m_activeMessage.reset();
    m_isTweeningOut = false;
}

// A number on screen is hidden as soon as anything waits, even if the waiting message still has a
// delay to run. Hiding comes before picking, so the successor can start in the same frame.
void HUDMessages::OnUpdate() {
    if (m_activeMessage && (IsTooLate(*m_activeMessage) || (m_activeMessage->m_value && !m_messages.empty())))
        HideMessage();
    if (!m_activeMessage) PickNextMessage();
    if (m_activeMessage && HasEnded(*m_activeMessage)) HideMessage();
}

void HUDMessages::PickNextMessage() {
    while (!m_messages.empty() && IsTooLate(m_messages.front())) m_messages.pop_front();
    if (m_messages.empty()) return;
    // Only the front message counts down, in unscaled time. One that reaches zero in this frame is
    // shown on the next update.
    if (m_messages.front().m_delay > 0) {
        m_messages.front().m_delay -= engine::Clock::UnscaledDeltaTime();
        return;
    }
    // Moved out before pop_front, which destroys the front element. ShowMessage then reads the
    // stored copy.
    m_activeMessage = std::move(m_messages.front());
    m_messages.pop_front();
    ShowMessage(*m_activeMessage);
}

bool HUDMessages::HasEnded(HUDMessage& message) {
    // ShowMessage sets this bool and nothing in this class clears it, so the animator's side has
    // to do that to end the message.
    if (message.m_anim != HUDMessageAnimation::Tweener) return !m_animator->GetBool(engine::EnumName(message.m_anim));
    if (m_isTweeningOut) return !m_messageTweener->IsTweening();
    message.m_timeLeft -= engine::Clock::DeltaTime();
    // The reverse tween starts in the frame where the time runs out. From the next call on, only
    // the end of that tween counts.
    m_isTweeningOut = message.m_timeLeft <= 0;
    if (m_isTweeningOut) m_messageTweener->PlayReverse();
    return false;
}

void HUDMessages::ShowMessage(const HUDMessage& message) {
    m_root->SetActive(true);
    ShowPart(m_negativeMessageElements, message.m_style == HUDInfoMessageStyle::Negative);
    ShowPart(m_positiveMessageElements, message.m_style == HUDInfoMessageStyle::Positive);
    ShowPart(m_numberMessageElements, message.m_value.has_value());
    ShowPart(m_messageElements, !message.m_value);
    m_messageText->SetText(message.m_messageText);
    if (m_messageTextShadow) m_messageTextShadow->SetText(message.m_messageText);
    if (message.m_value) ShowDigits(*message.m_value);

    const bool tweened = message.m_anim == HUDMessageAnimation::Tweener;
    m_animator->SetEnabled(!tweened);
    if (tweened) {
        m_messageTweener->SkipReverse();
        m_messageTweener->Play(Tweener::Direction::Forward);
    } else {
        // An earlier message may have left the tweener reversed, so it is put at its forward end
        // before the animator takes over.
        m_messageTweener->Skip(Tweener::Direction::Forward);
        m_animator->SetBool(engine::EnumName(message.m_anim), true);
    }
    AudioController::Play(message.m_audioId);
}

void HUDMessages::ShowDigits(int value) {
    // The fallback below takes the first entry, so the table must not be empty.
    if (m_numberIconData.empty()) return;
    const auto tint = [](const std::vector<engine::Ref<engine::Image>>& glows, engine::Color color) {
        // Takes over red, green and blue only and keeps the glow's present alpha.
        for (const engine::Ref<engine::Image>& glow : glows)
            glow->SetColor({color.r, color.g, color.b, glow->GetColor().a});
    };
    auto entry = std::ranges::find(m_numberIconData, value, &HUDNumberIconData::m_number);
    if (entry == m_numberIconData.end()) {
        // A number without an entry borrows the icons of the first one, and the glows keep their
        // colours.
        entry = m_numberIconData.begin();
    } else {
        tint(m_numberGlows, entry->m_glowColor);
        tint(m_numberGlowsAlt, entry->m_altGlowColor);
    }
    for (std::size_t i = 0; i < m_numberImages.size(); ++i) {
        // Images beyond the icons are cleared and hidden: with three images and two icons, the
        // third goes dark.
        const engine::Ref<engine::Sprite> digit = i < entry->m_numberIcons.size() ? entry->m_numberIcons[i] : nullptr;
        m_numberImages[i]->SetSprite(digit);
        ShowPart(m_numberImages[i], static_cast<bool>(digit));
    }
}
