#include "game/frontend/notices/squad_toast.h"

#include <algorithm>

#include "game/core/services/tutorial_progress.h"
#include "game/core/text/text.h"
#include "game/frontend/pages/messages.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_messages.h"
#include "game/player/ui/levels/upgrade_dialog.h"

void SquadNotificationToast::Describe(engine::TypeBuilder<SquadNotificationToast>& type) {
    type.Class<AbstractNotificationToast<>>("SquadNotificationToast");
    type.Field("m_numUpgradesRequired", &SquadNotificationToast::m_numUpgradesRequired);
}

template <class Visit>
void SquadNotificationToast::ForEachMessage(Visit visit) {
    visit(Messages::OnInventoryChanged, &SquadNotificationToast::OnCardsChanged);
    visit(Messages::OnPlayerDataRefreshed, &SquadNotificationToast::OnCardsChanged);
    visit(Messages::OnUpgradeComplete, &SquadNotificationToast::OnUpgradeComplete);
    visit(Messages::OnRequestTriggerTutorial, &SquadNotificationToast::OnRequestTriggerTutorial);
    visit(Messages::OnResultsDisplayOnHomeScreen, &SquadNotificationToast::OnResultsDisplayOnHomeScreen);
}

void SquadNotificationToast::OnEnabled() {
    AbstractNotificationToast::OnEnabled();
    ForEachMessage([this](const auto& message, auto method) { Messaging::AddListener(message, this, method); });
    RequestRefreshUI();
}

void SquadNotificationToast::OnDisabled() {
    ForEachMessage([this](const auto& message, auto method) { Messaging::RemoveListener(message, this, method); });
    m_resultsAreDisplayed = false;
    AbstractNotificationToast::OnDisabled();
}

// The page allows its toast again with every refresh of the player's data, also in the middle of the results.
std::optional<std::string> SquadNotificationToast::DetermineMessageToShow() {
    if (m_resultsAreDisplayed || !ShouldDisplayUpgradeToast()) return std::nullopt;
    return QM::Text::Get("STR_NAVIGATION_SQUADS_TOAST_UPGRADE");
}

bool SquadNotificationToast::ShouldDisplayUpgradeToast() const {
    const PlayerInventory* const inventory =
        PlayerManager::IsInstanceValid() ? PlayerManager::Player().Inventory() : nullptr;
    return inventory &&
           std::ranges::count_if(inventory->unitList, &PlayerInventory::InventoryItem::LevelUpgradeAvailable) >=
               m_numUpgradesRequired;
}

void SquadNotificationToast::OnRequestTriggerTutorial(const std::string& trigger) {
    if (trigger != "EnterDeckScreen" || !ToastSeen()) return;
    SetToastSuppressed(true);
    SetVisible(false);  // a refresh does nothing on its own page, where it would cover the cards
}

void SquadNotificationToast::OnResultsDisplayOnHomeScreen(bool displayed) {
    m_resultsAreDisplayed = displayed;
    SetToastSuppressed(displayed);
    RequestRefreshUI();
}
