// What a frame of a screen with 1,000 labels costs: alone, and with an idle binding and tweener on each.

#include <benchmark/benchmark.h>

#include "engine/base/reset.h"
#include "engine/time/loop.h"
#include "game/ui/text/data_binding.h"
#include "game/ui/text/ui_text.h"
#include "game/ui/tweens/kinds/color.h"
#include "game/ui/ui_types.h"

namespace {

void FrameOfAScreen(benchmark::State& state, bool bound) {
    RegisterUITypes();
    engine::SceneObject& screen = engine::SceneObject::New("Screen");
    screen.AddComponent<engine::RectTransform>();
    screen.AddComponent<engine::Canvas>();
    auto& view = screen.AddComponent<DataBindingView>();
    for (int i = 0; i < 1000; ++i) {
        engine::SceneObject& object = engine::SceneObject::New("Label", &screen);
        object.SetActive(false);
        object.AddComponent<engine::RectTransform>();
        auto& label = object.AddComponent<UIText>();
        label.SetText("True");
        if (bound) {
            auto& binding = object.AddComponent<DataBinding>();
            binding.Source() = {view, "enabled"};
            binding.Target() = {label, "text"};
            object.AddComponent<TweenAlpha>();
        }
        object.SetActive(true);
    }
    engine::Loop::RunFrame(0.016);
    for (auto _ : state) engine::Loop::RunFrame(0.016);
    engine::ResetProcess();
}
BENCHMARK_CAPTURE(FrameOfAScreen, alone, false);
BENCHMARK_CAPTURE(FrameOfAScreen, with_idle_bindings_and_tweeners, true);

}  // namespace
