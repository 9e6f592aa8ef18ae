#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/behaviour/behaviour_task.h"
#include "engine/content/content.h"

namespace engine {

// A node as written in content, with what lies below it.
struct BehaviourNode {
    enum class Kind {
        Task,
        Sequence,      // its nodes in order, until one fails
        Selector,      // its nodes in order, until one succeeds
        Parallel,      // all at once: fails with the first that fails, succeeds when all have succeeded
        Invert,        // success for failure
        Repeat,        // again and again, at most one pass a tick
        UntilSuccess,  // the same, until a pass succeeds
    };

    Kind kind = Kind::Task;
    // Asked when the node is entered, never while it runs: where one doesn't hold, the node fails.
    std::vector<std::string> conditions;
    std::vector<BehaviourNode> children;
    std::shared_ptr<BehaviourTask> task;  // the pattern from which each tree gets its own
};

// How a kind of unit or bot decides. A node is an object with its kind as a member, a task alone may be just its class:
//
//     { "asset": "BehaviourTreeAsset", "root": { "sequence": [
//         "Spawn",
//         { "repeat": { "selector": [
//             { "if": "UnitBase.IsDead", "task": "Death" },
//             { "if": ["IsCharging", "IsClose"], "task": "ChargeAttack", "m_strength": 2 },
//             { "if": "tree.mayWander", "sequence": ["ChoosePlace", "Walk"] } ] } } ] } }
//
// A condition is a member that a component on the owner has: the first that has it, or the one of the class named
// before the dot. "tree.NAME" is a variable of the tree, and doesn't hold until a task or code sets it to true.
class BehaviourTreeAsset : public Asset {
public:
    static void Describe(TypeBuilder<BehaviourTreeAsset>& type);

    const BehaviourNode& Root() const { return m_root; }

private:
    BehaviourNode m_root;
};

template <>
struct FieldKind<BehaviourNode> : PlainField<BehaviourNode> {
    static void Load(const ContentNode& node, BehaviourNode& value, Loading& loading);
};

}  // namespace engine
