#pragma once

#include "game/core/services/singleton.h"
#include "game/platform/deep_links.h"

// Leads the player to a place in the menus: opens its screen, waits until that rests, and points at what he looks for
// there. Title and text of each tooltip are text ids; without them there is none.
class DeepLinkingManager : public QM::Singleton<DeepLinkingManager>, public DeepLinks {
public:
    static void Describe(engine::TypeBuilder<DeepLinkingManager>& type);

    void JumpToDeepLinkWithID(const std::string& id, const std::string& title, const std::string& tooltip,
                              const std::string& locationId, const std::string& iconId) override;
    bool IsBusy() const override { return false; }
    void SetActivityFeed(engine::Ref<PinnableFeed> feed) override { m_activityFeed = feed; }

    void JumpToCarouselScreen(const std::string& screenName, const std::string& title, const std::string& tooltip,
                              const std::string& locationId, const std::string& iconId);
    void JumpToUnitDetails(const std::string& unitId, const std::string& title, const std::string& tooltip,
                           const std::string& locationId, const std::string& iconId);
    void JumpToAchievementsPanel(const std::string& title, const std::string& tooltip, const std::string& locationId,
                                 const std::string& iconId);
    void JumpToEditDeck(int deckIndex, const std::string& title, const std::string& tooltip,
                        const std::string& locationId, const std::string& iconId);
    void JumpToLeaderboardScreen(const std::string& tabName, const std::string& title, const std::string& tooltip,
                                 const std::string& locationId, const std::string& iconId);
    void JumpToStoreScreen(const std::string& tabName, const std::string& title, const std::string& tooltip,
                           const std::string& locationId, const std::string& iconId);
    void JumpToSocialScreen(const std::string& title, const std::string& tooltip, const std::string& locationId,
                            const std::string& iconId);
    void JumpToPlayerProfile(const std::string& title, const std::string& tooltip, const std::string& locationId,
                             const std::string& iconId);
    void JumpToInviteFriends(const std::string& title, const std::string& tooltip, const std::string& iconId);
    void JumpToVictoryRewardProgressionScreen();

    void OnCreated() override;
    void OnDestroyed() override;

private:
    engine::Ref<PinnableFeed> m_activityFeed;
};
