/*
 * Declares the deck's upgrade toast, which remembers how many upgrades it last told of so that
 * repeated refreshes don't repeat the news.
 */
#pragma once

#include <optional>
#include <string>

#include "game/core/messages/listening.h"
#include "game/player/catalogue/upgrade_method.h"
#include "game/ui/tooltips/notification_toast.h"

// Points to the deck when several cards can be upgraded.
class SquadNotificationToast : public AbstractNotificationToast<> {
public:
    static void Describe(engine::TypeBuilder<SquadNotificationToast>& type);

    std::string ToastId() const override { return "SquadToast"; }

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

protected:
    std::optional<std::string> DetermineMessageToShow() override;
    ScreenType AssociatedScreen() const override { return engine::TypeRegistry::Find("DeckScreen"); }

private:
    static int AvailableUpgrades();
    void OnCardsChanged() { RequestRefreshUI(); }
    void OnUpgradeComplete(UpgradeMethod /*method*/) { RequestRefreshUI(); }
    void CountWhatIsLeft();
    void OnRequestTriggerTutorial(const std::string& trigger);
    void OnResultsDisplayOnHomeScreen(bool displayed);

    // The least number of upgradeable cards that brings a message; exactly this many is enough.
    int m_numUpgradesRequired = 3;
    // Raised when a message is given and lowered by CountWhatIsLeft after upgrades, so that only a
    // rise above it is news.
    int m_upgradesTold = 0;
    QM::Listening m_listening;
    QM::Listening m_counting;  // always: cards are upgraded where the toast is out of sight
    // Follows OnResultsDisplayOnHomeScreen while enabled; OnDisabled resets it.
    bool m_resultsAreDisplayed = false;
};
