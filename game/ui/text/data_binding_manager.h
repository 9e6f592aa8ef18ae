#pragma once

#include <cstdint>
#include <vector>

#include "game/core/services/singleton.h"
#include "game/ui/text/data_binding.h"

// Refreshes the bindings of the sources that were marked: each once, after all updates of the frame. A frame without
// marks costs nothing, however many bindings there are.
class DataBindingManager : public QM::Singleton<DataBindingManager> {
public:
    static void Describe(engine::TypeBuilder<DataBindingManager>& type);
    static void Init();  // makes it before its first use

    void MarkChanged(const engine::Object& source);  // during the refresh: for the next frame
    void Add(DataBinding& binding);                  // not one without a source
    void Remove(const DataBinding& binding);

    // One that is enabled and has never refreshed, or none.
    DataBinding* GetNextDataBindingPendingRefresh() const;
    bool HasAnyDataBindingPendingRefresh() const { return GetNextDataBindingPendingRefresh() != nullptr; }

    void OnLateUpdate() override;

private:
    struct ActiveDataBinding {
        std::uint64_t SourceObjectInstanceID = 0;
        engine::Ref<DataBinding> DataBindingComponent;
    };
    std::vector<engine::Ref<DataBinding>> TakeChangedBindings();

    std::vector<std::uint64_t> m_changedObjectInstanceIDs;
    std::vector<ActiveDataBinding> m_activeDataBindings;
    bool m_didActiveBindingsOrderChange = false;
};
