#include <benchmark/benchmark.h>

#include "engine/engine.h"
#include "engine/window/gl_renderer.h"
#include "engine/window/window.h"

using namespace engine;

namespace {

// A screen of 2,000 small rectangles of which that many change in each frame. The window is tiny: this is about what is
// sent and asked for, not about how fast the machine fills pixels.
void DrawGraphics(benchmark::State& state) {
    RegisterEngineTypes();
    Window::Open({.width = 16, .height = 16, .offscreen = true});
    {
        GlRenderer renderer;
        VertexStream stream;
        stream.AddQuad({0, 0}, {1, 1}, {}, {}, {1, 1});
        DrawnView screen;
        for (std::uint64_t i = 1; i <= 2000; ++i) {
            DrawnMesh& mesh = screen.meshes.emplace_back();
            mesh.graphic = &stream;
            mesh.owner = i;
            mesh.placements.emplace_back();
        }
        std::uint64_t version = 0;
        for (auto _ : state) {
            ++version;
            for (std::int64_t i = 0; i < state.range(0); ++i)
                screen.meshes[static_cast<std::size_t>(i)].version = version;
            renderer.Draw({&screen, 1});
            glFinish();
        }
    }
    Window::Close();
}
BENCHMARK(DrawGraphics)->Arg(0)->Arg(20)->Arg(2000)->Unit(benchmark::kMicrosecond);

}  // namespace
