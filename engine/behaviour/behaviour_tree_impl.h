/*
 * Finds tasks by class, keeps the tree's named variables and gives Shared settings their value.
 */
#pragma once

// Part of behaviour_tree.h.

#include "engine/behaviour/behaviour_tree.h"
#include "engine/content/loading.h"

namespace engine {

template <class T>
std::vector<T*> BehaviourTree::FindTasks() {
    std::vector<T*> found;
    for (const auto& task : Tasks()) {
        // Classes derived from T match too.
        if (T* match = dynamic_cast<T*>(task.get())) found.push_back(match);
    }
    return found;
}

template <class T>
const T* BehaviourTree::FindVariable(std::string_view name) const {
    for (const Variable& variable : m_variables) {
        // The type must be exactly the stored one: a value set as int isn't found as float. The
        // pointer must not be kept past the next SetVariable or start.
        if (variable.name == name) return std::any_cast<T>(&variable.value);
    }
    return nullptr;
}

template <class T>
void BehaviourTree::SetVariable(std::string_view name, T value) {
    for (Variable& variable : m_variables) {
        if (variable.name != name) continue;
        // The new value may have another type than the old.
        variable.value = std::move(value);
        return;
    }
    m_variables.push_back({std::string(name), std::move(value)});
}

template <class T>
const T& Shared<T>::In(const BehaviourTree& tree) const {
    // An unset variable, or one of another type, falls back to the setting's own value.
    const T* shared = variable.empty() ? nullptr : tree.FindVariable<T>(variable);
    return shared ? *shared : value;
}

template <class T>
struct FieldKind<Shared<T>> {
    static void Load(const ContentNode& node, Shared<T>& shared, Loading& loading) {
        const ContentNode* variable = node.Find("variable");
        if (!variable) return FieldKind<T>::Load(node, shared.value, loading);
        shared.variable = variable->Text();
        // Without a "value" the setting keeps the one it had.
        const ContentNode* value = node.Find("value");
        if (value) FieldKind<T>::Load(*value, shared.value, loading);
    }
    static void Copy(const Shared<T>& from, Shared<T>& to, const CopyMap& copies) {
        to.variable = from.variable;
        FieldKind<T>::Copy(from.value, to.value, copies);
    }
};

}  // namespace engine
