/*
 * Collects marks during a frame and refreshes the bindings concerned in OnLateUpdate. Marks are
 * kept as instance ids, and active bindings are listed with the id of their source.
 * TakeChangedBindings sorts both lists and matches them by binary search. Adding a binding only
 * notes that the order is broken, so the sorting waits until a mark needs it.
 */
#include "game/ui/text/data_binding_manager.h"

#include <algorithm>
#include <utility>

#include "engine/base/guard.h"
#include "game/core/services/persist_across_scenes_manager.h"

void DataBindingManager::Describe(engine::TypeBuilder<DataBindingManager>& type) {
    type.Class<QM::Singleton<DataBindingManager>>("DataBindingManager");
}

void DataBindingManager::Init() {
    if (IsInstanceCreated()) return;
    engine::SceneObject& object = engine::SceneObject::New("DataBinding Manager");
    // The component has to be in place before CreateInstance looks for it.
    object.AddComponent<DataBindingManager>();
    QM::PersistAcrossScenesManager::PersistAcrossScenes(object);
    CreateInstance();  // finds it
}

void DataBindingManager::MarkChanged(const engine::Object& source) {
    // The same source may be marked many times in a frame. Duplicates are dropped later, in one
    // go.
    m_changedObjectInstanceIDs.push_back(source.InstanceId());
}

void DataBindingManager::Add(DataBinding& binding) {
    if (!binding.SourceObject()) return;
    m_activeDataBindings.push_back({binding.SourceObject()->InstanceId(), binding});
    m_didActiveBindingsOrderChange = true;
}

void DataBindingManager::Remove(const DataBinding& binding) {
    // Compares ids, without following the stored reference. Erasing keeps the others in order, so
    // no new sorting is needed.
    const auto found = std::ranges::find_if(m_activeDataBindings, [&](const ActiveDataBinding& active) {
        return active.DataBindingComponent.TargetId() == binding.InstanceId();
    });
    if (found != m_activeDataBindings.end()) m_activeDataBindings.erase(found);
}

DataBinding* DataBindingManager::GetNextDataBindingPendingRefresh() const {
    for (const auto& [source, binding] : m_activeDataBindings) {
        if (binding && !binding->HasAppliedValue()) return binding.Get();
    }
    return nullptr;
}

void DataBindingManager::OnLateUpdate() {
    if (m_changedObjectInstanceIDs.empty()) return;
    for (const engine::Ref<DataBinding>& binding : TakeChangedBindings()) {
        // Tested just before its turn, as an earlier refresh may have destroyed this binding.
        if (binding) engine::Guarded(binding.Get(), "the refresh of a binding", [&] { binding->Refresh(); });
    }
}

// In the order in which their sources were made. A list of its own: a refresh may enable, disable and mark others.
std::vector<engine::Ref<DataBinding>> DataBindingManager::TakeChangedBindings() {
    constexpr auto source = &ActiveDataBinding::SourceObjectInstanceID;
    if (std::exchange(m_didActiveBindingsOrderChange, false))
        std::ranges::stable_sort(m_activeDataBindings, {}, source);
    std::vector<std::uint64_t> changed = std::exchange(m_changedObjectInstanceIDs, {});
    std::ranges::sort(changed);
    // std::unique drops only equal neighbours and so relies on the sorting above: marks 7, 3, 7
    // become 3, 7, 7 and then 3, 7.
    changed.erase(std::unique(changed.begin(), changed.end()), changed.end());

    std::vector<engine::Ref<DataBinding>> bindings;
    for (const std::uint64_t id : changed) {
        // Relies on the list being sorted by source. With sources 3, 3, 7, the id 3 finds two
        // bindings, and an id without bindings finds none.
        for (const ActiveDataBinding& active : std::ranges::equal_range(m_activeDataBindings, id, {}, source)) {
            bindings.push_back(active.DataBindingComponent);
        }
    }
    return bindings;
}
