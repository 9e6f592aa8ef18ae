#pragma once

#include <any>
#include <string>
#include <string_view>
#include <vector>

#include "engine/behaviour/behaviour_tree_asset.h"

namespace engine {

// An object's own run of a behaviour tree. It moves only when someone ticks it.
class BehaviourTree : public Component {
public:
    static void Describe(TypeBuilder<BehaviourTree>& type);

    // From the beginning. Tasks that were active are forgotten without their end, variables are unset.
    // Start and Stop from inside a task take effect when the tick is over.
    void Start();
    void Stop();    // active tasks end
    void Enable();  // starts the tree unless it runs
    bool IsRunning() const { return m_running; }
    void Tick();  // nothing when it doesn't run

    // Every task in the order of the asset, active or not.
    const std::vector<std::unique_ptr<BehaviourTask>>& Tasks();
    template <class T>
    std::vector<T*> FindTasks();

    // Values that tasks, conditions and code share by name. Null when unset or of another type.
    template <class T>
    const T* FindVariable(std::string_view name) const;
    template <class T>
    void SetVariable(std::string_view name, T value);

    BehaviourTreeAsset* GetAsset() const { return m_tree.Get(); }
    void SetAsset(BehaviourTreeAsset& asset);  // before it is first started

private:
    friend class BehaviourTask;

    struct Node {
        BehaviourNode::Kind kind;
        int firstCondition;             // up to the next node's
        int end = 0;                    // the first node that doesn't lie below; the children come right after this one
        BehaviourTask* task = nullptr;  // of a task node
        int child = 0;                  // of a sequence or selector: whose turn it is
        bool running = false;
        bool succeeded = false;  // in the current run of the parallel node above
    };
    struct Condition {
        Ref<Component> component;
        const MemberInfo* member = nullptr;
        std::string variable;  // of the tree, where there is no component
    };
    struct Variable {
        std::string name;
        std::any value;
    };
    enum class Request { None, Start, Stop };

    void Build();
    void AddNode(const BehaviourNode& node);
    BehaviourTask* AddTask(const BehaviourTask& pattern);
    Condition FindCondition(const std::string& name) const;
    bool Holds(const Condition& condition) const;
    bool ConditionsHold(int node) const;

    BehaviourStatus Run(int node);
    BehaviourStatus Continue(int node);
    BehaviourStatus RunInOrder(int node, BehaviourStatus goOn);
    BehaviourStatus RunParallel(int node);
    void EndBetween(int first, int end);

    Ref<BehaviourTreeAsset> m_tree;
    std::vector<Node> m_nodes;  // depth first; the last one only closes the list
    std::vector<Condition> m_conditions;
    std::vector<std::unique_ptr<BehaviourTask>> m_tasks;
    std::vector<Variable> m_variables;
    bool m_running = false;
    bool m_ticking = false;
    Request m_request = Request::None;
};

// A task's setting that is a value of its own, or the tree's variable where content says { "variable": "NAME" }
// (with a "value" that holds until the variable is set).
template <class T>
struct Shared {
    T value{};
    std::string variable;

    Shared() = default;
    Shared(T own) : value(std::move(own)) {}
    const T& In(const BehaviourTree& tree) const;
};

}  // namespace engine

#include "engine/behaviour/behaviour_tree_impl.h"
