#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/core/components/cached_component.h"
#include "game/core/messages/messaging.h"

class ButtonHandler;

// Each carries the button's id and its handler. The first of a pair is for consumers; the second is for listeners, and
// follows whatever the consumers answered.
namespace Messages {
using ButtonMessage = QM::Message<std::string, ButtonHandler*>;
inline constexpr ButtonMessage OnButtonClicked{"OnButtonClicked"};
inline constexpr ButtonMessage OnButtonClicked_NonConsumed{"OnButtonClicked_NonConsumed"};
inline constexpr ButtonMessage OnButtonDown{"OnButtonDown"};
inline constexpr ButtonMessage OnButtonDown_NonConsumed{"OnButtonDown_NonConsumed"};
inline constexpr ButtonMessage OnButtonUp{"OnButtonUp"};
inline constexpr ButtonMessage OnButtonUp_NonConsumed{"OnButtonUp_NonConsumed"};
inline constexpr ButtonMessage OnButtonEnter{"OnButtonEnter"};
inline constexpr ButtonMessage OnButtonEnter_NonConsumed{"OnButtonEnter_NonConsumed"};
inline constexpr ButtonMessage OnButtonExit{"OnButtonExit"};
inline constexpr ButtonMessage OnButtonExit_NonConsumed{"OnButtonExit_NonConsumed"};
}  // namespace Messages

// Tells the bus what happens to a button, under the button's id. A button that the restrictions refuse sends nothing.
class ButtonHandler : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<ButtonHandler>& type);

    const std::string& ButtonID() const { return m_buttonID; }
    void SetButtonID(std::string id) { m_buttonID = std::move(id); }

    // An override that isn't empty is tested and sent in place of the id.
    void Clicked(const std::string& overrideID = {}) { MaybeBroadcastEvent(Messages::OnButtonClicked.id, overrideID); }
    void PointerDown(const std::string& overrideID = {}) { MaybeBroadcastEvent(Messages::OnButtonDown.id, overrideID); }
    void PointerUp(const std::string& overrideID = {}) { MaybeBroadcastEvent(Messages::OnButtonUp.id, overrideID); }
    void PointerEnter(const std::string& overrideID = {}) {
        MaybeBroadcastEvent(Messages::OnButtonEnter.id, overrideID);
    }
    void PointerExit(const std::string& overrideID = {}) { MaybeBroadcastEvent(Messages::OnButtonExit.id, overrideID); }
    bool MaybeBroadcastEvent(std::string_view eventName, const std::string& idOverride);  // false when refused
    bool IsButtonInteractionAllowed(std::string_view idToTest) const;

    // --- Restrictions of all buttons. They outlast screens and scenes.
    static void DisallowAllButtons();  // until ClearLimitations, whatever is allowed in between
    // Each replaces both lists. One without a name restricts nothing.
    static void SetAllowedButtonIDs(std::vector<std::string> allowed);
    static void SetAllowedButtonObjectNames(std::vector<std::string> allowed);
    static const std::vector<std::string>& AllowedButtonIDs();
    static const std::vector<std::string>& AllowedButtonObjectNames();
    static void SanitizeAllowedList(std::vector<std::string>& toSanitize);  // drops what is empty
    static void ClearLimitations();

    // 3 for "slot3" and "slot". False, and 0, for anything but the prefix and a number.
    static bool TryParseButtonNameIntoIndex(std::string_view name, std::string_view prefix, int& parsedIndex);

    bool NeverDisable = false;  // no restriction holds for it

private:
    std::string m_buttonID;
};
