/*
 * Counts a label from one whole number to another over a set time, with sounds and an optional
 * timeline. TickToValue records the goal and starts m_tickTimer. While that holds a value, each
 * OnUpdate passes the frame's time to Advance, which interpolates, plays a tick and hands the
 * number to Show. Advance clears the timer at the end. Show alone changes m_currentValue, so the
 * next count starts from the number last shown.
 */
#include "game/ui/text/number_ticker.h"

#include <algorithm>
#include <cmath>

#include "engine/time/clock.h"
#include "game/audio/playback/audio_controller.h"
#include "game/audio/playback/audio_object.h"
#include "game/core/text/text_format.h"

const engine::EnumTable& EnumTableOf(UITextNumberTicker::AnimateDirection) {
    static constexpr engine::EnumMember members[] = {{"Both", 0}, {"Increasing", 1}, {"Decreasing", 2}};
    static constexpr engine::EnumTable table{"UITextNumberTicker.AnimateDirection", members};
    return table;
}

void UITextNumberTickerAudioType::Describe(engine::TypeBuilder<UITextNumberTickerAudioType>& type) {
    type.Class<engine::Asset>("UITextNumberTickerAudioType");
    ENGINE_FIELDS(AudioID_TickerStart, AudioID_TickerEnd, AudioID_TickUpSound, AudioID_TickDownSound, AudioPitchCurve);
}

void UITextNumberTicker::Describe(engine::TypeBuilder<UITextNumberTicker>& type) {
    type.Class<engine::Component>("UITextNumberTicker");
    ENGINE_FIELDS(m_text, m_tickDuration, m_tickerAudioType, m_tickAnimDirector, m_animateDirection);
    type.Member("TickDuration", &UITextNumberTicker::TickDuration);
    type.Member("TargetValue", &UITextNumberTicker::TargetValue);
}

void UITextNumberTicker::TickToValue(std::int64_t targetValue, bool instant) {
    m_targetValue = targetValue;
    m_startValue = instant ? targetValue : m_currentValue;
    if (instant) return Show(targetValue);

    m_tickTimer = 0;
    if (m_tickAnimDirector && AnimatesThisCount()) m_tickAnimDirector->Play();
    if (m_tickerAudioType) AudioController::Play(m_tickerAudioType->AudioID_TickerStart);
    // Without a duration the goal appears within this call, end sound included, rather than at the
    // next update.
    if (m_tickDuration <= 0) Advance(0);
}

// Decides only whether the timeline plays; the number counts and sounds in either direction.
bool UITextNumberTicker::AnimatesThisCount() const {
    if (m_startValue == m_targetValue) return false;
    const auto direction = m_startValue < m_targetValue ? AnimateDirection::Increasing : AnimateDirection::Decreasing;
    return m_animateDirection == AnimateDirection::Both || m_animateDirection == direction;
}

void UITextNumberTicker::OnEnabled() {
    if (!m_tickAnimDirector) return;
    m_tickAnimDirector->SetTime(0);
    // Applies the timeline's first moment, which then holds until TickToValue plays it.
    m_tickAnimDirector->Evaluate();
    m_tickAnimDirector->Pause();
}

void UITextNumberTicker::OnUpdate() {
    if (m_tickTimer) Advance(engine::Clock::DeltaTime());
}

void UITextNumberTicker::Advance(float seconds) {
    *m_tickTimer += seconds;
    const bool ends = *m_tickTimer >= m_tickDuration;
    // The end is tested first, so a duration of 0 is never divided by.
    const float progress = ends ? 1 : *m_tickTimer / m_tickDuration;
    const double between =
        std::lerp(static_cast<double>(m_startValue), static_cast<double>(m_targetValue), double{progress});
    // From 100 to 200 in 2 seconds, after 0.5: progress is 0.25 and the value 125. The goal itself
    // is taken as an integer, because not every whole number above 2^53 fits a double.
    const std::int64_t value = ends || m_startValue == m_targetValue ? m_targetValue : std::llrint(between);

    // Must come before Show, which overwrites the m_currentValue compared here. Updates that round
    // to the number already shown make no tick.
    if (m_tickerAudioType && value != m_currentValue) PlayTick(progress);
    Show(value);
    if (!ends) return;
    m_tickTimer.reset();
    if (m_tickerAudioType) AudioController::Play(m_tickerAudioType->AudioID_TickerEnd);
}

void UITextNumberTicker::PlayTick(float progress) const {
    const UITextNumberTickerAudioType& sounds = *m_tickerAudioType;
    const bool rises = m_startValue < m_targetValue;
    AudioObject* const sound = AudioController::Play(rises ? sounds.AudioID_TickUpSound : sounds.AudioID_TickDownSound);
    // A falling count reads the curve backwards: from 200 to 100 at progress 0.25 the number is
    // 175, three quarters of the way up, so the curve is read at 0.75.
    if (sound) sound->SetPitch(sounds.AudioPitchCurve.Evaluate(rises ? progress : 1 - progress));
}

void UITextNumberTicker::Show(std::int64_t value) {
    m_currentValue = value;
    if (m_text) m_text->SetText(QM::Format("{0:N0}", value));
}
