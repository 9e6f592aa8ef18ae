#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/canvas/text_label.h"
#include "game/audio/playback/audio_id.h"
#include "game/ui/tweens/tweener.h"

// Counts the number in the label on its object, with a tick for each change of its digits.
class TweenNumberValue : public SmoothTweener {
public:
    static constexpr const char* c_valueTag = "{0:N0}";

    static void Describe(engine::TypeBuilder<TweenNumberValue>& type);

    void SkipToValue(double value);  // the new end, shown at once
    void ChangeFormatText(std::string text) { m_textFormat = std::move(text); }
    void ForceText(std::string text);  // until the next step

    double StartValue = 0;
    double EndValue = 200;
    AudioID TweenAudio;

protected:
    void Init() override;
    void ApplyValue() override;

private:
    void PlayTick(double number) const;

    std::string m_textFormat = c_valueTag;
    bool m_overrideInitialValue = false;  // at the start it shows the next field instead of a number
    std::string m_initialValue = "-";
    engine::Curve m_tweenAudioPitchCurve = engine::Curve::EaseInOut(0, 1, 1, 1.5f);
    bool m_curveUseNormalisedValue = true;  // else the curve is read at the number itself

    engine::Ref<engine::TextLabel> m_text;
    std::string m_previousTextValue;
};

class TweenTextAlpha : public SmoothTweener {
public:
    static void Describe(engine::TypeBuilder<TweenTextAlpha>& type);

    float m_alphaStart = 0;
    float m_alphaEnd = 1;

protected:
    void Init() override;
    void ApplyValue() override;

private:
    engine::Ref<engine::TextLabel> m_text;
};

// Writes the label's text out, character by character.
class TweenTextReveal : public SmoothTweener {
public:
    static void Describe(engine::TypeBuilder<TweenTextReveal>& type);
    void Play(Direction direction) override;

protected:
    void Init() override;
    void ApplyValue() override;

private:
    void RefreshCharacterCount();

    engine::Ref<engine::TextLabel> m_text;
    int m_numberOfChars = 999;
    std::optional<std::int64_t> m_frameCountOfIncorrectLength;  // when it was counted before the layout, markup and all
};
