// What a frame of a screen costs with and without a thousand bindings and tweeners that have nothing to do.

#include <benchmark/benchmark.h>

#include "engine/base/reset.h"
#include "engine/objects/scene.h"
#include "engine/time/loop.h"
#include "game/client/gallery/lists.h"
#include "game/client/gallery/stage.h"
#include "game/client/start_up.h"
#include "game/ui/text/ui_text.h"
#include "game/ui/tweens/kinds/placement.h"

namespace {

// Works on one screen whose rival's rank is already on show. Arg(0) times that screen alone, and
// Arg(1000) the same screen with a thousand extra objects, so a thousandth of the difference is
// what one idle object costs a frame.
void FrameWithIdleBindingsAndTweeners(benchmark::State& state) {
    StartClientProcess();
    UIStage::Open(QM::Language::en_GB, 1920, 1080);
    UIStage::Show("gallery/lists");
    GalleryRival& rival = *engine::Scenes::FindFirst<GalleryRival>();
    UIText* const label = rival.sceneObject().FindChild("Rank")->GetComponent<UIText>();
    for (int i = 0; i < state.range(0); ++i) {
        engine::SceneObject& idle = engine::SceneObject::New("Idle", &rival.sceneObject());
        // Kept off while the components go on, so the binding has both its source and its target
        // before the object is active.
        idle.SetActive(false);
        idle.AddComponent<engine::RectTransform>();
        idle.AddComponent<TweenScale>();
        DataBinding& binding = idle.AddComponent<DataBinding>();
        binding.Source() = {&rival, "Rank"};
        binding.Target() = {label, "text"};
        idle.SetActive(true);
    }
    // Done before the timed loop, so the first work after so many activations isn't counted as
    // idle cost.
    UIStage::Settle();
    for (auto _ : state) engine::Loop::RunFrame(1.0 / 60);
    engine::ResetProcess();
}
BENCHMARK(FrameWithIdleBindingsAndTweeners)->Arg(0)->Arg(1000)->Unit(benchmark::kMicrosecond);

}  // namespace
