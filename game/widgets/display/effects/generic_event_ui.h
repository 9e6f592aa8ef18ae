#pragma once

#include <memory>

#include "engine/types/enum_table.h"
#include "game/ui/text/data_binding.h"
#include "game/widgets/display/effects/event_ui_config.h"

enum class TimedEventUIType { Unknown, Generic, Banner };

inline const engine::EnumTable& EnumTableOf(TimedEventUIType) {
    static constexpr engine::EnumMember members[] = {{"Unknown", 0}, {"Generic", 1}, {"Banner", 2}};
    static constexpr engine::EnumTable table{"TimedEventUIType", members};
    return table;
}

// Whatever offers a theme: the timed events.
class IGenericEventUI {
public:
    virtual ~IGenericEventUI() = default;

    virtual TimedEventUIType UIType() const = 0;
    virtual const GenericEventUIConfig* GenericEventUIDescription() const = 0;  // none for a banner
};
using GenericEventUIPtr = std::shared_ptr<const IGenericEventUI>;

// Shows the texts of a theme.
class GenericEventUIView : public DataBindingView {
public:
    static void Describe(engine::TypeBuilder<GenericEventUIView>& type) {
        type.Class<DataBindingView>("GenericEventUIView");
    }

    const GenericEventUIPtr& EventUI() const { return m_eventUI; }
    void SetEventUI(GenericEventUIPtr eventUI) {
        m_eventUI = std::move(eventUI);
        RefreshBindings();
    }

private:
    GenericEventUIPtr m_eventUI;
};
