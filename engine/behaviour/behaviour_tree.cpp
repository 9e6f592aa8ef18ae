/*
 * Copies the nodes of an asset, depth first, into one flat list that belongs to this object, and
 * runs them by index. The first Start or Tasks builds the list, finding the conditions' members
 * and making the tasks. A tick calls Run on node 0, which enters a node, hands over to Continue
 * and ends the node once it no longer answers Running; Continue calls Run for the nodes below.
 * What a node remembers between ticks lies in its list entry, so the next tick finds the active
 * tasks again.
 */
#include "engine/behaviour/behaviour_tree.h"

#include "engine/base/guard.h"
#include "engine/base/log.h"
#include "engine/types/type_info.h"

namespace engine {

void BehaviourTask::Describe(TypeBuilder<BehaviourTask>& type) {
    type.Class<Object>("BehaviourTask");
}

// False inside OnStarted and OnEnded too: Run sets the flag after the first, and it is cleared
// before the second.
bool BehaviourTask::IsActive() const {
    return m_tree->m_nodes[m_node].running;
}

SceneObject& BehaviourTask::Owner() const {
    return m_tree->sceneObject();
}

void BehaviourTree::Describe(TypeBuilder<BehaviourTree>& type) {
    type.Class<Component>("BehaviourTree");
    ENGINE_FIELDS(m_tree);
}

// Nodes are built once and not replaced by a later asset, so this must also come before the first
// call of Tasks.
void BehaviourTree::SetAsset(BehaviourTreeAsset& asset) {
    m_tree = asset;
}

const std::vector<std::unique_ptr<BehaviourTask>>& BehaviourTree::Tasks() {
    if (m_nodes.empty()) Build();
    return m_tasks;
}

// --- The object's own copy of the tree

void BehaviourTree::Build() {
    AddNode(m_tree->Root());
    // The closing node gives ConditionsHold an end for the last real node's conditions.
    const int end = static_cast<int>(m_conditions.size());
    m_nodes.push_back({.kind = BehaviourNode::Kind::Task, .firstCondition = end});
}

void BehaviourTree::AddNode(const BehaviourNode& node) {
    // An index and not a reference, because adding the children can move the list. A sequence of
    // two tasks gets index 0 and end 3, its tasks the ends 2 and 3.
    const std::size_t index = m_nodes.size();
    m_nodes.push_back({.kind = node.kind, .firstCondition = static_cast<int>(m_conditions.size())});
    for (const std::string& condition : node.conditions) m_conditions.push_back(FindCondition(condition));
    if (node.task) m_nodes[index].task = AddTask(*node.task);
    for (const BehaviourNode& child : node.children) AddNode(child);
    m_nodes[index].end = static_cast<int>(m_nodes.size());
}

BehaviourTask* BehaviourTree::AddTask(const BehaviourTask& pattern) {
    // Answers with the original, so references in the settings go on pointing to the objects that
    // the pattern names.
    struct SharedReferences : CopyMap {
        Object* CopyOf(Object* original) const override { return original; }
    };
    const TypeInfo& type = pattern.Type();
    std::unique_ptr<BehaviourTask> task(static_cast<BehaviourTask*>(type.Create().release()));
    const Object* from = &pattern;
    Object* to = task.get();
    for (const FieldInfo* field : type.Fields()) field->Copy(from, to, SharedReferences());
    // The task has no tree yet at this point, so what runs after loading can't use Tree or Owner.
    type.RunAfterLoad(*task);
    task->m_tree = this;
    task->m_node = static_cast<int>(m_nodes.size()) - 1;
    return m_tasks.emplace_back(std::move(task)).get();
}

// Looks a condition up once, at build time: "UnitBase.IsDead" gives the owner "UnitBase" and the
// member "IsDead". A component that joins the object later isn't found.
BehaviourTree::Condition BehaviourTree::FindCondition(const std::string& name) const {
    const std::size_t dot = name.rfind('.');
    const std::string member = name.substr(dot + 1);  // all of it without a dot
    const std::string owner = dot == std::string::npos ? "" : name.substr(0, dot);
    if (owner == "tree") return {nullptr, nullptr, member};

    const TypeInfo* wanted = owner.empty() ? &TypeInfo::Of<Component>() : TypeRegistry::Find(owner);
    for (Component* component : sceneObject().Components()) {
        if (!wanted || !component->Type().IsA(*wanted)) continue;
        const MemberInfo* found = component->Type().FindMember(member);
        if (found) return {component, found, ""};
    }
    Log(LogLevel::Error, Name() + ": the behaviour tree \"" + m_tree->Name() + "\" asks for \"" + name +
                             "\", which no component has; it never holds");
    return {};
}

bool BehaviourTree::Holds(const Condition& condition) const {
    if (const Component* component = condition.component.Get()) {
        const Value value = condition.member->read(*component);
        const bool* holds = std::get_if<bool>(&value);
        return holds && *holds;
    }
    const bool* holds = FindVariable<bool>(condition.variable);
    return holds && *holds;
}

bool BehaviourTree::ConditionsHold(int node) const {
    // The conditions of all nodes lie in one list in node order, so the next node's first is this
    // one's end: with firsts 2 and 5, conditions 2, 3 and 4 are asked.
    const int end = m_nodes[node + 1].firstCondition;
    for (int i = m_nodes[node].firstCondition; i != end; ++i) {
        if (!Holds(m_conditions[i])) return false;
    }
    return true;
}

// --- Running

void BehaviourTree::Enable() {
    if (!m_running) Start();
}

// Runs no task yet; the next tick does. Variables set before a start are lost.
void BehaviourTree::Start() {
    if (m_ticking) {
        m_request = Request::Start;
        return;
    }
    if (m_nodes.empty()) Build();
    for (Node& node : m_nodes) node.running = node.succeeded = false;
    m_variables.clear();
    m_running = true;
}

void BehaviourTree::Stop() {
    if (m_ticking) {
        m_request = Request::Stop;
        return;
    }
    EndBetween(0, static_cast<int>(m_nodes.size()));
    m_running = false;
}

void BehaviourTree::Tick() {
    if (!m_running || m_ticking) return;
    m_ticking = true;
    try {
        m_running = Run(0) == BehaviourStatus::Running;
    } catch (...) {
        m_ticking = false;
        throw;
    }
    m_ticking = false;
    // Start sets m_running and puts itself off while m_ticking is set, so a request waits until
    // both were written above. Of several in one tick the last counts.
    const Request request = std::exchange(m_request, Request::None);
    if (request == Request::Start) Start();
    if (request == Request::Stop) Stop();
}

BehaviourStatus BehaviourTree::Run(int index) {
    if (m_request != Request::None) return BehaviourStatus::Running;  // a task has just ended or restarted all this
    Node& node = m_nodes[index];
    if (!node.running) {
        if (!ConditionsHold(index)) return BehaviourStatus::Failure;
        if (node.task) node.task->OnStarted();
        node.child = index + 1;
        node.running = true;
    }
    const BehaviourStatus status = Continue(index);
    if (status == BehaviourStatus::Running) return status;
    node.running = false;
    if (node.task) node.task->OnEnded();
    return status;
}

BehaviourStatus BehaviourTree::Continue(int index) {
    using enum BehaviourStatus;
    switch (m_nodes[index].kind) {
        case BehaviourNode::Kind::Task:
            if (!m_nodes[index].task) return Failure;  // its class was missing: the content check has said so
            return m_nodes[index].task->OnUpdated();
        case BehaviourNode::Kind::Sequence:
            return RunInOrder(index, Success);
        case BehaviourNode::Kind::Selector:
            return RunInOrder(index, Failure);
        case BehaviourNode::Kind::Parallel:
            return RunParallel(index);
        case BehaviourNode::Kind::Invert: {
            const BehaviourStatus status = Run(index + 1);
            return status == Running ? Running : status == Success ? Failure : Success;
        }
        case BehaviourNode::Kind::Repeat:
            Run(index + 1);
            return Running;
        case BehaviourNode::Kind::UntilSuccess:
            return Run(index + 1) == Success ? Success : Running;
    }
    return Failure;
}

// node.child outlasts the tick, so a later one goes on with the child that was running. Without
// children a sequence succeeds and a selector fails.
BehaviourStatus BehaviourTree::RunInOrder(int index, BehaviourStatus goOn) {
    Node& node = m_nodes[index];
    while (node.child != node.end) {
        const BehaviourStatus status = Run(node.child);
        if (status != goOn) return status;
        node.child = m_nodes[node.child].end;
    }
    return goOn;
}

// Children that succeeded sit out until the whole node ends: after Success, Running, Success the
// next tick runs only the second. One failure ends those still running.
BehaviourStatus BehaviourTree::RunParallel(int index) {
    const int end = m_nodes[index].end;
    BehaviourStatus together = BehaviourStatus::Success;
    for (int child = index + 1; child != end; child = m_nodes[child].end) {
        if (m_nodes[child].succeeded) continue;
        const BehaviourStatus status = Run(child);
        m_nodes[child].succeeded = status == BehaviourStatus::Success;
        if (status != BehaviourStatus::Success) together = status;
        if (status == BehaviourStatus::Failure) break;
    }
    if (together != BehaviourStatus::Running) EndBetween(index + 1, end);
    return together;
}

void BehaviourTree::EndBetween(int first, int end) {
    for (int i = first; i != end; ++i) {
        Node& node = m_nodes[i];
        node.succeeded = false;
        // Cleared before the call, so that a Stop from inside OnEnded doesn't end the task twice.
        if (!std::exchange(node.running, false) || !node.task) continue;
        Guarded(this, "ending a task", [&] { node.task->OnEnded(); });
    }
}

}  // namespace engine
