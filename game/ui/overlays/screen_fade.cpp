/*
 * Moves one black image between clear and opaque. Starting a fade sets the amount, target, rate
 * and direction; OnUpdate then steps towards the target in unscaled time and recolours the image.
 * JumpTo skips the steps and ends the fade. The instance is found or made on demand through Init,
 * and a fade that someone waits for raises its event from OnUpdate.
 */
#include "game/ui/overlays/screen_fade.h"

#include <algorithm>

#include "engine/content/content.h"
#include "engine/objects/scene.h"
#include "engine/time/clock.h"

void ScreenFade::Describe(engine::TypeBuilder<ScreenFade>& type) {
    type.Class<Singleton>("ScreenFade");
    ENGINE_FIELDS(m_fadeQuad, m_signOfLife);
}

// Either kind makes itself the instance when it is created.
void ScreenFade::Init() {
    if (IsInstanceCreated() || IsApplicationQuitting()) return;
    // Registers the one found at once, without waiting for its own OnCreated.
    if (auto* const inScene = engine::Scenes::FindFirst<ScreenFade>()) return inScene->OnAwake(inScene);
    if (const auto* const original = engine::Resources::Load<ScreenFade>(k_templateLocation)) {
        engine::Instantiate(*original);
    }
}

engine::Ref<ScreenFade> ScreenFade::Instance() {
    Init();
    return IsInstanceValid() ? Singleton::Instance() : nullptr;
}

engine::Image* ScreenFade::FadeQuad() {
    // The check comes first, so that asking for the image does not create a fade.
    return IsInstanceValid() ? Instance()->m_fadeQuad.Get() : nullptr;
}

float ScreenFade::FadeAmount() {
    return IsInstanceValid() ? Singleton::Instance()->m_fadeAmount : 0;
}

void ScreenFade::SetFadeAmount(float value) {
    if (Instance()) Instance()->SetFade(value);
}

void ScreenFade::OnCreated() {
    OnAwake(this);
    UpdateQuad();
}

// --- Starting

void ScreenFade::StartScreenFade(float from, float to, Style, float fadeRate) {
    m_fadeAmount = from;
    m_fadeTarget = to;
    m_fadeRate = fadeRate;
    m_fadeDir = from < to ? Direction::Out : Direction::In;
    // Shows the starting amount right away without moving on from it.
    Step(0);
    // Set after Step(0), which would otherwise use up one of the two frames.
    if (from > to) m_fadeDelay = c_frameDelayForFadeIn;
}

void ScreenFade::StartScreenFade(Direction dir, Style style, float fadeRate) {
    // Starts from the present amount, so turning round midway does not jump. At a rate of 5, going
    // from 0.4 to black takes 0.12 seconds.
    StartScreenFade(m_fadeAmount, dir == Direction::Out ? 1 : 0, style, fadeRate);
}

void ScreenFade::StartScreenFadeWithDuration(float from, float to, Style style, float fadeDuration) {
    if (fadeDuration <= 0) return JumpTo(to);
    // The duration is that of a full fade between 0 and 1. With 2 seconds the rate is 0.5, so
    // going from 0.5 to 1 takes 1 second.
    StartScreenFade(from, to, style, 1 / fadeDuration);
}

void ScreenFade::StartScreenFadeWithDuration(Direction dir, Style style, float fadeDuration) {
    StartScreenFadeWithDuration(m_fadeAmount, dir == Direction::Out ? 1 : 0, style, fadeDuration);
}

void ScreenFade::FadeIn() {
    StartScreenFade(Direction::In, Style::FadeToBlack, c_usualRate);
}

void ScreenFade::FadeInIfNeeded() {
    // A screen that is only partly dark is left as it is.
    if (IsFadedOut()) FadeIn();
}

void ScreenFade::FadeOut() {
    StartScreenFade(Direction::Out, Style::FadeToBlack, c_usualRate);
}

void ScreenFade::FadeOutAndWait() {
    FadeOut();
    // If the screen is black already, the event comes with the next update, not from within this
    // call.
    m_fadingOut = true;
}

void ScreenFade::ForceToFadedOut(Style) {
    JumpTo(1);
}

void ScreenFade::JumpTo(float amount) {
    m_fadeAmount = m_fadeTarget = amount;
    m_fadeRate = 0;
    m_fadeDelay = 0;
    UpdateQuad();
}

void ScreenFade::SetFade(float value) {
    const float seconds = engine::Clock::DeltaTime();
    if (seconds > 0) m_fadeRate = (value - m_fadeAmount) / seconds;
    m_fadeDir = m_fadeAmount < value ? Direction::Out : Direction::In;
    m_fadeAmount = value;
    UpdateQuad();
}

// --- Each frame

void ScreenFade::OnUpdate() {
    Step(engine::Clock::UnscaledDeltaTime());
    ShowSignOfLife(engine::Clock::UnscaledDeltaTime());
    if (!m_fadingOut || !IsFadedOut()) return;
    // Cleared before the event, so that a listener can ask for another fade and wait for it.
    m_fadingOut = false;
    m_onFadeFinish.Raise();
}

void ScreenFade::Step(float seconds) {
    constexpr float c_longestStep = 0.1f;
    if (m_fadeDelay > 0) {
        --m_fadeDelay;
    } else if (m_fadeRate > 0) {
        // A long frame counts as 0.1 seconds at most. At a rate of 5 it moves the amount by no
        // more than 0.5, so a hitch does not swallow the whole fade.
        const float step = std::clamp(seconds, 0.0f, c_longestStep) * m_fadeRate;
        // The bounds land exactly on the target, which the equality test below relies on to end
        // the fade.
        m_fadeAmount = m_fadeDir == Direction::Out ? std::min(m_fadeAmount + step, m_fadeTarget)
                                                   : std::max(m_fadeAmount - step, m_fadeTarget);
        if (m_fadeAmount == m_fadeTarget) m_fadeRate = 0;
    }
    UpdateQuad();
}

void ScreenFade::UpdateQuad() {
    if (!m_fadeQuad) return;
    m_fadeQuad->sceneObject().SetActive(m_fadeAmount > 0);
    m_fadeQuad->SetColor({0, 0, 0, m_fadeAmount});
}

// It goes with the black around it.
void ScreenFade::ShowSignOfLife(float seconds) {
    constexpr float c_blink = 0.2f;
    constexpr float c_secondsToAppear = 0.25f;
    if (!m_signOfLife) return;
    // Time counts only at full black but is reset only at full clear, so the sign stays while the
    // black recedes and dims with it.
    if (IsFadedOut()) m_secondsBlack += seconds;
    if (m_fadeAmount == 0) m_secondsBlack = 0;
    // Nothing shows for the first 0.2 seconds. After 0.325 seconds the sign is at half strength,
    // and from 0.45 seconds at full.
    const float appeared = std::clamp((m_secondsBlack - c_blink) / c_secondsToAppear, 0.0f, 1.0f);
    m_signOfLife->sceneObject().SetActive(appeared > 0);
    m_signOfLife->SetAlpha(appeared * m_fadeAmount);
}
