/*
 * Sets the alpha of a graphic, at once or step by step over several frames.
 */
#include "engine/canvas/cross_fade.h"

#include "engine/time/clock.h"

namespace engine {

void SetAlpha(Graphic& graphic, float alpha) {
    Color color = graphic.GetColor();
    color.a = alpha;
    graphic.SetColor(color);
}

Routine CrossFadeAlpha(Ref<Graphic> graphic, float alpha, float seconds) {
    const float from = graphic->GetColor().a;
    for (float time = 0; time < seconds && graphic; time += Clock::UnscaledDeltaTime()) {
        SetAlpha(*graphic, Lerp(from, alpha, time / seconds));
        co_await NextFrame{};
    }
    // The loop stops before the share reaches 1; this sets the exact end value.
    if (graphic) SetAlpha(*graphic, alpha);
}

}  // namespace engine
