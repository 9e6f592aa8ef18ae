/*
 * Reads behaviour nodes from content into BehaviourNode. Load finds the one member that names the
 * node's kind, then passes its content to LoadTask or to LoadChildren, which calls Load again for
 * the nodes below. What is wrong is reported through Loading, and a task whose class can't be used
 * stays empty, so that it fails when a tree runs it.
 */
#include "engine/behaviour/behaviour_tree_asset.h"

#include "engine/content/loading.h"

namespace engine {

namespace {

struct KindName {
    std::string_view member;
    BehaviourNode::Kind kind;
    // Whether the member holds a list of nodes or a single one.
    bool takesList;
};
constexpr KindName kinds[] = {
    {"task", BehaviourNode::Kind::Task, false},
    {"sequence", BehaviourNode::Kind::Sequence, true},
    {"selector", BehaviourNode::Kind::Selector, true},
    {"parallel", BehaviourNode::Kind::Parallel, true},
    {"invert", BehaviourNode::Kind::Invert, false},
    {"repeat", BehaviourNode::Kind::Repeat, false},
    {"untilSuccess", BehaviourNode::Kind::UntilSuccess, false},
};

const KindName* FindKind(std::string_view member) {
    for (const KindName& kind : kinds) {
        if (kind.member == member) return &kind;
    }
    return nullptr;
}

// `fields` is the node's object, or none where the task is written as its class alone.
void LoadTask(const ContentNode& name, const ContentNode* fields, BehaviourNode& value, Loading& loading) {
    const TypeInfo* type = name.IsText() ? TypeRegistry::Find(name.Text()) : nullptr;
    if (!type) return loading.Fault("no class \"" + name.Text() + "\"");
    if (!type->IsA(TypeInfo::Of<BehaviourTask>()) || type->IsAbstract()) {
        return loading.Fault("\"" + name.Text() + "\" is no task that a behaviour tree can run");
    }
    // The check above makes the cast valid, here and in BehaviourTree::AddTask, which casts what
    // the same type creates.
    value.task.reset(static_cast<BehaviourTask*>(type->Create().release()));
    Object* object = value.task.get();
    // "task" and "if" belong to the node and are no settings of the task.
    if (fields) loading.LoadFields(*type, object, *fields, {"task", "if"});
}

void LoadConditions(const ContentNode& node, BehaviourNode& value, Loading& loading) {
    const Loading::Place place(loading, "if");
    const auto add = [&](const ContentNode& condition) {
        if (condition.IsText()) return value.conditions.push_back(condition.Text());
        loading.Fault("a condition is the name of a member");
    };
    if (!node.IsList()) return add(node);
    for (const ContentNode& condition : node.Items()) add(condition);
}

void LoadChildren(const ContentNode& node, const KindName& kind, BehaviourNode& value, Loading& loading) {
    const Loading::Place place(loading, kind.member);
    // The child is added before it is read, so even a faulty one leaves a node at the place where
    // the tree looks for it.
    if (!kind.takesList) return FieldKind<BehaviourNode>::Load(node, value.children.emplace_back(), loading);
    if (!node.IsList()) return loading.Fault("not a list of nodes");
    for (std::size_t i = 0; i < node.Items().size(); ++i) {
        const Loading::Place item(loading, i);
        FieldKind<BehaviourNode>::Load(node.Items()[i], value.children.emplace_back(), loading);
    }
}

}  // namespace

void FieldKind<BehaviourNode>::Load(const ContentNode& node, BehaviourNode& value, Loading& loading) {
    value = {};
    if (node.IsText()) return LoadTask(node, nullptr, value, loading);

    const KindName* kind = nullptr;
    for (const auto& [member, content] : node.Members()) {
        const KindName* found = FindKind(member);
        // The loop goes on after the first match, so that a second kind is found instead of
        // ignored.
        if (found && kind) return loading.Fault("a node is either \"" + member + "\" or the other, not both");
        if (found) kind = found;
    }
    if (!kind) return loading.Fault("not a node: it needs a \"task\", a \"sequence\", a \"selector\" or the like");

    value.kind = kind->kind;
    // Never null: the loop has just met this member.
    const ContentNode& content = *node.Find(kind->member);
    if (const ContentNode* conditions = node.Find("if")) LoadConditions(*conditions, value, loading);
    // A task's other members are its own settings, so the check for unknown ones at the end is for
    // the other kinds alone.
    if (value.kind == BehaviourNode::Kind::Task) return LoadTask(content, &node, value, loading);
    LoadChildren(content, *kind, value, loading);
    for (const auto& [member, other] : node.Members()) {
        if (member != "if" && member != kind->member) loading.Fault("no member \"" + member + "\" in such a node");
    }
}

void BehaviourTreeAsset::Describe(TypeBuilder<BehaviourTreeAsset>& type) {
    type.Class<Asset>("BehaviourTreeAsset");
    type.Field("root", &BehaviourTreeAsset::m_root);
}

}  // namespace engine
