#pragma once

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "game/core/services/singleton.h"

// Fades the whole screen to black (amount 1) and back (0), by real time. Black that lasts longer than a blink shows
// that the game is alive. Dialogs lie above it.
class ScreenFade : public QM::Singleton<ScreenFade> {
public:
    static void Describe(engine::TypeBuilder<ScreenFade>& type);

    enum class Direction { In, Out };  // towards clear, towards black
    enum class Style { FadeToBlack };

    static constexpr const char* k_templateLocation = "ScreenFade\\[QM.ScreenFade]";

    // Takes one from the loaded scenes, or makes one from the template. The UI cameras must be there by then.
    static void Init();
    static engine::Ref<ScreenFade> Instance();  // none without a template
    static engine::Image* FadeQuad();
    static float FadeAmount();
    static void SetFadeAmount(float value);

    bool IsFadeActive() const { return m_fadeRate != 0; }
    bool IsFadedOut() const { return m_fadeAmount >= 1; }

    // A rate is the amount for each second. Clearing begins two frames late: what was loaded is not seen in its first.
    void StartScreenFade(float from, float to, Style style, float fadeRate);
    void StartScreenFade(Direction dir, Style style, float fadeRate);
    void StartScreenFadeWithDuration(float from, float to, Style style, float fadeDuration);
    void StartScreenFadeWithDuration(Direction dir, Style style, float fadeDuration);
    void FadeIn();
    void FadeInIfNeeded();  // only from full black
    void FadeOut();
    void FadeOutAndWait();  // raises OnFadeFinish once it is black
    void FadeOutImmediate() { ForceToFadedOut(Style::FadeToBlack); }
    void ForceToFadedOut(Style style);

    // At once. It does not stop there: the fade takes the speed of this change, and keeps its target.
    void SetFade(float value);

    engine::Event<>& OnFadeFinish() { return m_onFadeFinish; }

    void OnCreated() override;
    void OnUpdate() override;

private:
    static constexpr int c_frameDelayForFadeIn = 2;
    static constexpr float c_usualRate = 5;

    void JumpTo(float amount);
    void Step(float seconds);
    void UpdateQuad();
    void ShowSignOfLife(float seconds);

    engine::Ref<engine::Image> m_fadeQuad;
    engine::Ref<engine::CanvasGroup> m_signOfLife;

    float m_fadeAmount = 0;
    float m_fadeTarget = 0;
    float m_fadeRate = 0;
    Direction m_fadeDir = Direction::Out;
    int m_fadeDelay = 0;
    float m_secondsBlack = 1;  // at first there is nothing else to see
    bool m_fadingOut = false;
    engine::Event<> m_onFadeFinish;
};
