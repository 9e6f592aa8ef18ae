/*
 * Decides when a toast about available card upgrades is worth showing. Messages about the
 * inventory, the player's data and upgrades request a refresh, and DetermineMessageToShow then
 * weighs the current count against the required number and against the count last told. While
 * match results are displayed, the toast is suppressed and gives no message.
 */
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
    ENGINE_FIELDS(m_numUpgradesRequired);
}

void SquadNotificationToast::OnCreated() {
    AbstractNotificationToast::OnCreated();
    // Kept in a listener of its own, since OnDisabled stops m_listening and the count must follow
    // upgrades made meanwhile.
    m_counting.To(Messages::OnUpgradeProcessed, this, &SquadNotificationToast::CountWhatIsLeft);
}

void SquadNotificationToast::OnEnabled() {
    using Self = SquadNotificationToast;
    AbstractNotificationToast::OnEnabled();
    m_listening.To(Messages::OnInventoryChanged, this, &Self::OnCardsChanged);
    m_listening.To(Messages::OnPlayerDataRefreshed, this, &Self::OnCardsChanged);
    m_listening.To(Messages::OnUpgradeComplete, this, &Self::OnUpgradeComplete);
    m_listening.To(Messages::OnRequestTriggerTutorial, this, &Self::OnRequestTriggerTutorial);
    m_listening.To(Messages::OnResultsDisplayOnHomeScreen, this, &Self::OnResultsDisplayOnHomeScreen);
    RequestRefreshUI();
}

void SquadNotificationToast::OnDisabled() {
    m_listening.Stop();
    // The message that ends the results isn't heard while disabled, so a flag left true could
    // block the toast after it is enabled again.
    m_resultsAreDisplayed = false;
    AbstractNotificationToast::OnDisabled();
}

// Every refresh of the player's data asks again, also in the middle of the results. What was told is no news.
std::optional<std::string> SquadNotificationToast::DetermineMessageToShow() {
    const int upgrades = AvailableUpgrades();
    // With 3 required and 4 available, the first request tells and stores 4. A later one with 4 is
    // no news, unless the toast is still shown: then it gets its text again.
    const bool isNews = upgrades > m_upgradesTold || IsShown();
    if (m_resultsAreDisplayed || upgrades < m_numUpgradesRequired || !isNews) return std::nullopt;
    m_upgradesTold = upgrades;
    return QM::Text::Get("STR_NAVIGATION_SQUADS_TOAST_UPGRADE");
}

void SquadNotificationToast::CountWhatIsLeft() {
    // Only ever lowers the mark. If 4 were told and 2 remain, the mark drops to 2, so a third
    // available upgrade is news again.
    m_upgradesTold = std::min(m_upgradesTold, AvailableUpgrades());
}

int SquadNotificationToast::AvailableUpgrades() {
    const PlayerInventory* const inventory =
        PlayerManager::IsInstanceValid() ? PlayerManager::Player().Inventory() : nullptr;
    // Without a player or an inventory the count is 0, which CountWhatIsLeft then takes as the new
    // mark.
    if (!inventory) return 0;
    return static_cast<int>(
        std::ranges::count_if(inventory->unitList, &PlayerInventory::InventoryItem::LevelUpgradeAvailable));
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
