/*
 * These tweens work on the label of their own object: they count a number, fade the text or reveal
 * it. Init finds the label, and ApplyValue does nothing without one. The number tween remembers
 * its last text to know when to tick. The reveal tween keeps a character count, which is
 * provisional until the label has been laid out.
 */
#include "game/ui/tweens/kinds/text.h"

#include <cmath>

#include "engine/text/utf8.h"
#include "engine/time/clock.h"
#include "game/audio/playback/audio_controller.h"
#include "game/audio/playback/audio_object.h"
#include "game/core/utilities/extension_methods.h"
#include "game/ui/text/label_format.h"

void TweenNumberValue::Describe(engine::TypeBuilder<TweenNumberValue>& type) {
    type.Class<SmoothTweener>("TweenNumberValue");
    type.Field("m_startValue", &TweenNumberValue::StartValue);
    type.Field("m_endValue", &TweenNumberValue::EndValue);
    ENGINE_FIELDS(m_textFormat, m_overrideInitialValue, m_initialValue);
    type.Field("m_tweenAudio", &TweenNumberValue::TweenAudio);
    ENGINE_FIELDS(m_tweenAudioPitchCurve, m_curveUseNormalisedValue);
    type.Member("StartValue", &TweenNumberValue::StartValue, &TweenNumberValue::StartValue);
    type.Member("EndValue", &TweenNumberValue::EndValue, &TweenNumberValue::EndValue);
    type.Operation("SkipToValue", &TweenNumberValue::SkipToValue);
}

void TweenNumberValue::SkipToValue(double value) {
    // Set before the skip, which shows the end value. StartValue stays as it was.
    EndValue = value;
    Skip(Direction::Forward);
}

void TweenNumberValue::ForceText(std::string text) {
    if (auto* const label = GetComponent<engine::TextLabel>()) label->SetText(std::move(text));
}

void TweenNumberValue::Init() {
    // The plain tag is treated as the default one. This happens only here, so a format set later
    // is used as given until the next Init.
    if (m_textFormat == "{0}") m_textFormat = c_valueTag;
    m_text = GetComponent<engine::TextLabel>();
    // Forgets the last run, so that its final text can't silence the first tick of this one.
    m_previousTextValue.clear();
}

void TweenNumberValue::ApplyValue() {
    if (!m_text) return;
    // Computed in double, as a float can't hold every whole number above 16,777,216. At 1 the
    // result is exactly EndValue.
    const double number = std::lerp(StartValue, EndValue, static_cast<double>(ClampedValue()));
    const bool atStart = GetTweenValue() == 0;
    const std::string text = atStart && m_overrideInitialValue ? m_initialValue : FormatLabel(m_textFormat, number);
    // Texts are compared, not numbers: if 12.1 and 12.3 both read 12, the second is silent. The
    // start neither ticks nor is remembered.
    if (!atStart && text != m_previousTextValue) {
        PlayTick(number);
        m_previousTextValue = text;
    }
    m_text->SetText(text);
}

void TweenNumberValue::PlayTick(double number) const {
    AudioObject* const sound = AudioController::Play(TweenAudio);
    // Without a playing sound there is nothing to tune, and an empty curve leaves the pitch alone.
    if (!sound || m_tweenAudioPitchCurve.IsEmpty()) return;
    sound->SetPitch(
        m_tweenAudioPitchCurve.Evaluate(m_curveUseNormalisedValue ? ClampedValue() : static_cast<float>(number)));
}

void TweenTextAlpha::Describe(engine::TypeBuilder<TweenTextAlpha>& type) {
    type.Class<SmoothTweener>("TweenTextAlpha");
    ENGINE_FIELDS(m_alphaStart, m_alphaEnd);
}

void TweenTextAlpha::Init() {
    m_text = GetComponent<engine::TextLabel>();
}

void TweenTextAlpha::ApplyValue() {
    if (!m_text) return;
    QM::ExtensionMethods::SetAlpha(*m_text, TweenerUtil::LerpUnclamped(m_alphaStart, m_alphaEnd, ClampedValue()));
}

void TweenTextReveal::Describe(engine::TypeBuilder<TweenTextReveal>& type) {
    type.Class<SmoothTweener>("TweenTextReveal");
}

void TweenTextReveal::Play(Direction direction) {
    // The count below needs the label that Init finds.
    InitialiseIfNeeded();
    RefreshCharacterCount();  // first: a play that ends at once shows all of the new text
    SmoothTweener::Play(direction);
}

void TweenTextReveal::Init() {
    m_text = GetComponent<engine::TextLabel>();
    RefreshCharacterCount();
}

void TweenTextReveal::RefreshCharacterCount() {
    if (!m_text) return;
    if (m_text->HasPendingChanges()) {
        // With changes pending, the label's own count would belong to the old text. The raw text
        // also counts markup: two letters in bold tags make nine characters.
        m_numberOfChars = static_cast<int>(engine::CharactersOf(m_text->Text()).size());
        m_frameCountOfIncorrectLength = engine::Clock::FrameCount();
    } else {
        m_numberOfChars = m_text->CharacterCount();
        m_frameCountOfIncorrectLength.reset();
    }
}

void TweenTextReveal::ApplyValue() {
    if (!m_text) return;
    // Waits for a later frame than the one of the provisional count, then replaces it with the
    // real one.
    if (m_frameCountOfIncorrectLength && *m_frameCountOfIncorrectLength < engine::Clock::FrameCount()) {
        if (m_text->HasPendingChanges()) m_text->LayOutNow();  // an inactive label is still waiting for it
        m_numberOfChars = m_text->CharacterCount();
        m_frameCountOfIncorrectLength.reset();
    }
    // Rounds to the nearest whole character: 10 characters at 0.26 show 3, and at 1 the full count
    // is shown.
    m_text->SetMaxVisibleCharacters(
        static_cast<int>(std::nearbyint(static_cast<float>(m_numberOfChars) * ClampedValue())));
}
