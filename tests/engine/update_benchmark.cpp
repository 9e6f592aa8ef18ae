// What the frame loop's updates cost above bare virtual calls. Build with the release preset; at most 2 is asked for.

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <vector>

#include "engine/objects/object_life.h"

using namespace engine;

namespace {

class Counter : public Component {
public:
    static void Describe(TypeBuilder<Counter>& type) { type.Class<Component>("Counter"); }
    void OnUpdate() override { ++m_count; }

private:
    int m_count = 0;
};

template <class Pass>
double BestMilliseconds(const Pass& pass) {
    double best = 1e9;
    for (int i = 0; i < 200; ++i) {
        const auto start = std::chrono::steady_clock::now();
        pass();
        const std::chrono::duration<double, std::milli> taken = std::chrono::steady_clock::now() - start;
        best = std::min(best, taken.count());
    }
    return best;
}

}  // namespace

int main() {
    constexpr int count = 100'000;
    std::vector<Component*> components;
    for (int i = 0; i < count; ++i) components.push_back(&SceneObject::New("counter").AddComponent<Counter>());
    ObjectLife::RunStarted();

    const double bare = BestMilliseconds([&] {
        for (Component* component : components) component->OnUpdate();
    });
    const double frame = BestMilliseconds([] { ObjectLife::RunUpdates(); });
    std::printf("%d components: %.3f ms a frame, %.3f ms in bare virtual calls, ratio %.2f\n", count, frame, bare,
                frame / bare);
    return frame / bare <= 2 ? 0 : 1;
}
