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
double Milliseconds(const Pass& pass) {
    const auto start = std::chrono::steady_clock::now();
    pass();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

}  // namespace

int main() {
    constexpr int count = 100'000;
    std::vector<Component*> components;
    for (int i = 0; i < count; ++i) components.push_back(&SceneObject::New("counter").AddComponent<Counter>());
    ObjectLife::RunStarted();

    // In turns and the best of many, so that a busy machine disturbs both alike.
    double bare = 1e9, frame = 1e9;
    for (int i = 0; i < 300; ++i) {
        bare = std::min(bare, Milliseconds([&] {
                            for (Component* component : components) component->OnUpdate();
                        }));
        frame = std::min(frame, Milliseconds(ObjectLife::RunUpdates));
    }
    std::printf("%d components: %.3f ms a frame, %.3f ms in bare virtual calls, ratio %.2f\n", count, frame, bare,
                frame / bare);
    return frame / bare <= 2 ? 0 : 1;
}
