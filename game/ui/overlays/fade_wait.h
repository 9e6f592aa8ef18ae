#pragma once

#include <functional>

#include "game/ui/overlays/screen_fade.h"

// Fades the screen out and calls back once it is black: once, however often it was asked, and never after its own end.
class FadeWait {
public:
    FadeWait() = default;
    FadeWait(const FadeWait&) = delete;
    ~FadeWait() { Cancel(); }

    void FadeOutThen(std::function<void()> black) {
        Cancel();
        m_fade = ScreenFade::Instance();
        m_subscription = m_fade->OnFadeFinish().Add([this, black = std::move(black)] {
            Cancel();
            black();
        });
        m_fade->FadeOutAndWait();
    }

    void Cancel() {  // the fade goes on
        if (m_fade) m_fade->OnFadeFinish().Remove(m_subscription);
        m_fade = nullptr;
    }

private:
    engine::Ref<ScreenFade> m_fade;
    engine::Event<>::Token m_subscription = 0;
};
