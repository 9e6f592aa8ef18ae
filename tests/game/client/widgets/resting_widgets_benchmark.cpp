#include <benchmark/benchmark.h>
#include <chrono>

#include "engine/base/reset.h"
#include "engine/base/work_done.h"
#include "engine/content/content.h"
#include "engine/objects/scene.h"
#include "engine/objects/scene_object.h"
#include "engine/time/loop.h"
#include "game/client/gallery/stage.h"
#include "game/client/start_up.h"
#include "game/core/text/languages.h"
#include "game/online/requests/server_time.h"
#include "game/widgets/currency/timers/front_end_timer.h"
#include "game/widgets/display/bars/smooth_fill_bar.h"
#include "game/widgets/display/fitters/aspect_fitters.h"
#include "game/widgets/display/rarity/recursive_saturation.h"

// What a resting frame of the widget gallery costs with and without 200 each of running timers, bars, fitters and
// saturation roots. All frames together take a twentieth of a second of the game's time, in which no timer changes: the
// run fails if anything is laid out, built or written.

namespace {

constexpr int c_frames = 5000;

void FrameWithRestingWidgets(benchmark::State& state) {
    StartClientProcess();
    UIStage::Open(QM::Language::en_GB, 1920, 1080);
    UIStage::Show("WidgetGallery");
    engine::SceneObject* const page = engine::Scenes::FindObject("HomePage");
    const auto make = [&](const char* path) -> engine::SceneObject& {
        return engine::Instantiate(*dynamic_cast<engine::SceneObject*>(engine::Content::Load(path)), page);
    };
    for (int i = 0; i < state.range(0); ++i) {
        engine::SceneObject& timer = make("ui/widgets/timer");
        timer.GetComponent<FrontEndTimer>()->Start(ServerTime::UTCTimeNow() + std::chrono::hours(2));
        timer.AddComponent<RecursiveSaturation>().SetSaturation(0);
        engine::SceneObject& bar = make("ui/widgets/fill_bar");
        bar.GetComponentBelow<SmoothFillBar>()->FillToTargetValue(0.5f);
        bar.AddComponent<ContentPanelScaler>();
    }
    UIStage::Settle();
    engine::Loop::RunFrame(0.1);  // that took whole seconds: the timers were just about to change

    const engine::WorkDone before = engine::WorkDone::SoFar();
    for (auto _ : state) engine::Loop::RunFrame(0.05 / c_frames);
    const engine::WorkDone done = engine::WorkDone::Since(before);
    state.counters = {
        {"layouts", done.layouts}, {"meshes", done.meshes}, {"texts", done.textsFormatted + done.textsSet}};
    if (done != engine::WorkDone{}) state.SkipWithError("the screen doesn't rest");
    engine::ResetProcess();
}
BENCHMARK(FrameWithRestingWidgets)->Arg(0)->Arg(200)->Iterations(c_frames)->Unit(benchmark::kMicrosecond);

}  // namespace
