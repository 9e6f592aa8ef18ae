/*
 * Binds the texts and the rules' pictures of an event's theme to member names. Each name is paired
 * with a slot of the theme, and its getter looks that slot up through the view's current event
 * whenever it is read, so the view keeps no copy. Without an event or a theme the getters give
 * empty text. While the view is enabled, a changed player entry makes it refresh its bindings.
 */
#include "game/widgets/display/effects/generic_event_ui.h"

#include "game/widgets/widget_surroundings.h"

namespace {

// Empty without a theme.
template <std::string (GenericEventUIConfig::*Read)(const std::string&) const>
auto FromTheme(const char* key) {
    // Only the pointer is captured, so the key must outlive the binding. The static tables in
    // Describe see to that.
    return [key](const GenericEventUIView& view) {
        const GenericEventUIConfig* const theme =
            view.EventUI() ? view.EventUI()->GenericEventUIDescription() : nullptr;
        return theme ? (theme->*Read)(key) : std::string();
    };
}

}  // namespace

void GenericEventUIView::Describe(engine::TypeBuilder<GenericEventUIView>& type) {
    type.Class<DataBindingView>("GenericEventUIView");
    static constexpr const char* c_texts[][2] = {{"EventTitle", "title"},
                                                 {"EventGroupTitle", "groupTitle"},
                                                 {"EventDescription", "description"},
                                                 {"EventRulesTitleA", "rulesATitle"},
                                                 {"EventRulesBodyA", "rulesABody"},
                                                 {"EventRulesTitleB", "rulesBTitle"},
                                                 {"EventRulesBodyB", "rulesBBody"},
                                                 {"EventRulesTitleC", "rulesCTitle"},
                                                 {"EventRulesBodyC", "rulesCBody"}};
    for (const auto& [member, slot] : c_texts) type.Member(member, FromTheme<&GenericEventUIConfig::GetString>(slot));
    static constexpr const char* c_pictures[][2] = {
        {"EventRulesIconA", "rulesIconA"}, {"EventRulesIconB", "rulesIconB"}, {"EventRulesIconC", "rulesIconC"}};
    // Pictures are bound as paths in text, not as loaded textures.
    for (const auto& [member, slot] : c_pictures)
        type.Member(member, FromTheme<&GenericEventUIConfig::GetTexturePath>(slot));
}

void GenericEventUIView::OnEnabled() {
    m_listening.To(Messages::OnTimedEventPlayerEntryUpdated, this, &GenericEventUIView::OnEntryUpdated);
}
