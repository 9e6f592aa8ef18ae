#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/shown/motion/curve.h"
#include "engine/shown/motion/timeline.h"
#include "game/audio/playback/audio_id.h"
#include "game/ui/text/ui_text.h"

// What a counting number sounds like.
class UITextNumberTickerAudioType : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<UITextNumberTickerAudioType>& type);

    AudioID AudioID_TickerStart;
    AudioID AudioID_TickerEnd;
    AudioID AudioID_TickUpSound;
    AudioID AudioID_TickDownSound;
    engine::Curve AudioPitchCurve = engine::Curve::EaseInOut(0, 0.8f, 1, 1.2f);  // from the lower number to the higher
};

// Counts the number in a label towards a new one, in game time.
class UITextNumberTicker : public engine::Component {
public:
    enum class AnimateDirection { Both, Increasing, Decreasing };

    static void Describe(engine::TypeBuilder<UITextNumberTicker>& type);

    // From the number shown now. Instantly: without sound or animation; a count that is running still takes its time.
    void TickToValue(std::int64_t targetValue, bool instant);
    std::int64_t CompareAgainstCurrentValue(std::int64_t checkedValue) const { return checkedValue - m_currentValue; }
    bool IsTicking() const { return m_targetValue != m_currentValue; }
    float TickDuration() const { return m_tickDuration; }
    std::int64_t TargetValue() const { return m_targetValue; }

    void OnEnabled() override;
    void OnUpdate() override;

private:
    bool AnimatesThisCount() const;
    void Advance(float seconds);
    void PlayTick(float progress) const;
    void Show(std::int64_t value);

    engine::Ref<UIText> m_text;
    float m_tickDuration = 0;
    engine::Ref<UITextNumberTickerAudioType> m_tickerAudioType;
    engine::Ref<engine::TimelinePlayer> m_tickAnimDirector;
    AnimateDirection m_animateDirection = AnimateDirection::Both;

    std::optional<float> m_tickTimer;  // while it counts
    std::int64_t m_startValue = 0;
    std::int64_t m_targetValue = 0;
    std::int64_t m_currentValue = 0;
};
const engine::EnumTable& EnumTableOf(UITextNumberTicker::AnimateDirection);
