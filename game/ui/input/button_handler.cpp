/*
 * Sends a button's events out as messages, unless restrictions shared by the handlers forbid it.
 * MaybeBroadcastEvent settles the ID, asks IsButtonInteractionAllowed and dispatches two messages.
 * The static setters change the one shared record, so a limit applies to buttons created later as
 * well and lasts until it is replaced or cleared.
 */
#include "game/ui/input/button_handler.h"

#include <algorithm>
#include <utility>

#include "engine/base/process_state.h"
#include "game/core/text/text_format.h"

namespace {

struct ButtonRestrictions {
    bool allButtonsDisabled = false;
    // At most one of the two lists has entries, since setting one clears the other.
    std::vector<std::string> allowedIDs;
    std::vector<std::string> allowedObjectNames;
};

ButtonRestrictions& Restrictions() {
    return engine::ProcessState<ButtonRestrictions>();
}

// A call from content may come without an argument.
template <void (ButtonHandler::*operation)(const std::string&)>
void WithOptionalID(ButtonHandler& handler, const engine::Value& overrideID) {
    (handler.*operation)(engine::ValueAs<std::string>(overrideID).value_or(""));
}

}  // namespace

void ButtonHandler::Describe(engine::TypeBuilder<ButtonHandler>& type) {
    type.Class<QM::CachedComponent>("ButtonHandler");
    ENGINE_FIELDS(m_buttonID, NeverDisable);
    type.Member("ButtonID", &ButtonHandler::ButtonID, &ButtonHandler::SetButtonID);
    type.Operation("Clicked", &WithOptionalID<&ButtonHandler::Clicked>);
    type.Operation("PointerDown", &WithOptionalID<&ButtonHandler::PointerDown>);
    type.Operation("PointerUp", &WithOptionalID<&ButtonHandler::PointerUp>);
    type.Operation("PointerEnter", &WithOptionalID<&ButtonHandler::PointerEnter>);
    type.Operation("PointerExit", &WithOptionalID<&ButtonHandler::PointerExit>);
}

bool ButtonHandler::MaybeBroadcastEvent(std::string_view eventName, const std::string& idOverride) {
    // A copy, so that both messages carry the same ID even if a receiver of the first one renames
    // or destroys this button.
    const std::string id = idOverride.empty() ? m_buttonID : idOverride;
    if (!IsButtonInteractionAllowed(id)) return false;
    const engine::Ref<ButtonHandler> self = this;  // none in the second message, should a consumer destroy it at once
    Messaging::Dispatch(eventName, id, self.Get());
    Messaging::Dispatch(std::string(eventName) + "_NonConsumed", id, self.Get());
    return true;
}

// The first rule that applies decides: NeverDisable beats everything, then the general lock, then
// the list of IDs, then that of names. With neither list filled, the button is allowed. Names are
// compared with this object's own, whatever ID was passed.
bool ButtonHandler::IsButtonInteractionAllowed(std::string_view idToTest) const {
    const auto& [allDisabled, ids, names] = Restrictions();
    if (NeverDisable) return true;
    if (allDisabled) return false;
    if (!ids.empty()) return std::ranges::find(ids, idToTest) != ids.end();
    return names.empty() || std::ranges::find(names, Name()) != names.end();
}

void ButtonHandler::DisallowAllButtons() {
    // Setting a list of allowed buttons doesn't lift this; only ClearLimitations does.
    Restrictions().allButtonsDisabled = true;
}

// An empty list lifts the limits by ID and by name instead of forbidding all buttons; that is what
// DisallowAllButtons is for.
void ButtonHandler::SetAllowedButtonIDs(std::vector<std::string> allowed) {
    SanitizeAllowedList(allowed);
    Restrictions().allowedIDs = std::move(allowed);
    Restrictions().allowedObjectNames.clear();
}

void ButtonHandler::SetAllowedButtonObjectNames(std::vector<std::string> allowed) {
    SanitizeAllowedList(allowed);
    Restrictions().allowedObjectNames = std::move(allowed);
    Restrictions().allowedIDs.clear();
}

const std::vector<std::string>& ButtonHandler::AllowedButtonIDs() {
    return Restrictions().allowedIDs;
}

const std::vector<std::string>& ButtonHandler::AllowedButtonObjectNames() {
    return Restrictions().allowedObjectNames;
}

void ButtonHandler::SanitizeAllowedList(std::vector<std::string>& toSanitize) {
    std::erase(toSanitize, "");
}

void ButtonHandler::ClearLimitations() {
    Restrictions() = {};
}

bool ButtonHandler::TryParseButtonNameIntoIndex(std::string_view name, std::string_view prefix, int& parsedIndex) {
    // Callers find 0 here after a failure, so only the return value tells that from a parsed 0.
    parsedIndex = 0;
    if (!name.starts_with(prefix)) return false;
    std::string rest(name);
    // Removes the prefix wherever it occurs: with "Slot", "Slot1Slot2" becomes "1Slot2" and then
    // "12". The search goes on at the same place because the rest has moved up. An empty prefix
    // would be found again without end, hence the test.
    for (std::size_t at = 0; !prefix.empty() && (at = rest.find(prefix, at)) != std::string::npos;) {
        rest.erase(at, prefix.size());
    }
    const auto number = QM::ParseInteger(rest);
    // A number too large for an int counts as a failure rather than being cut down to a wrong
    // index.
    if (!number || !std::in_range<int>(*number)) return false;
    parsedIndex = static_cast<int>(*number);
    return true;
}
