#include <benchmark/benchmark.h>

#include <fstream>

#include "engine/behaviour/behaviour_tree.h"
#include "engine/behaviour/behaviour_types.h"
#include "engine/device/data_folder.h"

namespace engine {
namespace {

class Body : public Component {
public:
    static void Describe(TypeBuilder<Body>& type) {
        type.Class<Component>("Body");
        type.Member("IsDead", &Body::isDead);
    }
    bool isDead = false;
};

// Runs for as many ticks as it is told.
class Work : public BehaviourTask {
public:
    static void Describe(TypeBuilder<Work>& type) {
        type.Class<BehaviourTask>("Work");
        ENGINE_FIELDS(m_ticks);
    }
    void OnStarted() override { m_left = m_ticks; }
    BehaviourStatus OnUpdated() override { return --m_left > 0 ? BehaviourStatus::Running : BehaviourStatus::Success; }

private:
    int m_ticks = 1;
    int m_left = 0;
};

// One simulated frame's share of 200 units, each with a tree like a unit's. The argument: how many ticks a task takes.
void TickTwoHundredTrees(benchmark::State& state) {
    RegisterBehaviourTypes();
    TypeRegistry::Add<Work>();
    std::ofstream(DataFolder::Path() / "unit.json") << R"({"asset": "BehaviourTreeAsset", "root": {"sequence": [
        {"selector": ["Work"]}, {"repeat": {"selector": [{"if": "IsDead", "task": "Work"}, {"if": "IsDead", "task": "Work"},
        {"if": "IsDead", "task": "Work"}, {"if": "IsDead", "task": "Work"}, {"sequence": ["Work", {"selector": [
        {"if": "IsDead", "task": "Work"}, {"task": "Work", "m_ticks": )"
                                                    << state.range(0) << "}]}]}]}}]}}";
    Content::Open(DataFolder::Path());
    std::vector<BehaviourTree*> trees;
    for (int i = 0; i < 200; ++i) {
        SceneObject& unit = SceneObject::New("unit");
        unit.AddComponent<Body>();
        trees.push_back(&unit.AddComponent<BehaviourTree>());
        trees.back()->SetAsset(dynamic_cast<BehaviourTreeAsset&>(*Content::Load("unit")));
        trees.back()->Start();
    }
    for (auto _ : state) {
        for (BehaviourTree* tree : trees) tree->Tick();
    }
}
BENCHMARK(TickTwoHundredTrees)->Arg(1)->Arg(30);

}  // namespace
}  // namespace engine
