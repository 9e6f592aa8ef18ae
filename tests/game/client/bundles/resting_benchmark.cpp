// A frame in which nothing downloads, by the number of bundles in the manifest: it should make no difference.

#include <benchmark/benchmark.h>

#include "engine/base/reset.h"
#include "engine/device/data_folder.h"
#include "engine/time/loop.h"
#include "game/appflow/downloads/bundled_content_manager.h"
#include "game/client/game_types.h"

namespace {

// Writes a manifest with as many bundles as the argument says, then lets the manager come to rest
// before the timing begins.
void RestingFrame(benchmark::State& state) {
    RegisterGameTypes();
    const std::filesystem::path folder = engine::DataFolder::Path() / "content";
    std::string ids;
    for (int i = 0; i < state.range(0); ++i) ids += "\"" + std::to_string(i) + "\",";
    engine::WriteFileSafely(folder / "source.json", R"({"asset": "AssetBundleSource_PackagedAssets"})");
    engine::WriteFileSafely(folder / "resources/BundleContents.json",
                            R"({"asset": "BundleContents", "m_manifestSource": "source",
        "m_rules": [{"bundle": "units/{id}", "group": "Units", "ids": [)" +
                                ids + "]}]}");
    engine::Content::Open(folder);
    auto& downloads = engine::SceneObject::New("downloads").AddComponent<BundledContentManager>();
    downloads.Begin();
    while (!downloads.IsIdle()) engine::Loop::RunFrame(0.01);
    // Only this loop is timed; writing, opening and the first frames are done by now.
    for (auto _ : state) engine::Loop::RunFrame(0.01);
    // The library may call the function several times in one process, and each call registers and
    // opens everything anew.
    engine::ResetProcess();
}
// A cost per bundle would show as a time up to a hundred times longer for 500 than for 5.
BENCHMARK(RestingFrame)->Arg(5)->Arg(500);

}  // namespace
