/*
 * Holds the event whose theme is shown and tells bindings when to read it again. The view shares
 * ownership of the event it is given. It refreshes when another is set and, while enabled, when a
 * player's entry changes.
 */
#pragma once

#include <memory>

#include "engine/types/enum_table.h"
#include "game/core/messages/listening.h"
#include "game/ui/text/data_binding.h"
#include "game/widgets/display/effects/event_ui_config.h"

struct PlayerEventRecord;

enum class TimedEventUIType { Unknown, Generic, Banner };

// The numbers follow the order of the enumerators, so Banner is 2 in both. Change them together.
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

// Offers the texts and the rules' pictures of a theme to bindings.
class GenericEventUIView : public DataBindingView {
public:
    static void Describe(engine::TypeBuilder<GenericEventUIView>& type);

    const GenericEventUIPtr& EventUI() const { return m_eventUI; }
    // The new event is stored before the refresh, because the getters read it through EventUI().
    // Null is allowed and empties the bound texts.
    void SetEventUI(GenericEventUIPtr eventUI) {
        m_eventUI = std::move(eventUI);
        RefreshBindings();
    }

    void OnEnabled() override;
    void OnDisabled() override { m_listening.Stop(); }

private:
    void OnEntryUpdated(const std::shared_ptr<PlayerEventRecord>& /*entry*/) { RefreshBindings(); }

    GenericEventUIPtr m_eventUI;
    QM::Listening m_listening;
};
