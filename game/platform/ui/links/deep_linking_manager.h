#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/time/routine.h"
#include "game/core/services/singleton.h"
#include "game/platform/deep_links.h"

// Leads the player to a place in the menus: opens its screen, waits until that rests, and points at what he looks for
// there. Title and text of each tooltip are text ids; without them there is none. Nobody can tap anything on the way;
// a way that is cut off ends at once, and one on which nothing moves after five seconds.
class DeepLinkingManager : public QM::Singleton<DeepLinkingManager>, public DeepLinks {
public:
    static void Describe(engine::TypeBuilder<DeepLinkingManager>& type);

    void JumpToDeepLinkWithID(const std::string& id, const std::string& title, const std::string& tooltip,
                              const std::string& locationId, const std::string& iconId) override;
    static bool IsKnown(const std::string& id);  // it would lead somewhere, if the player has what it names
    bool IsBusy() const override { return m_waysUnderway > 0; }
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
    struct Hint {
        std::string title, tooltip, locationId, iconId;
    };
    struct Place {
        std::string_view name;
        bool (*hasPart)(const std::string& part);  // none: it stands alone
        void (*jump)(DeepLinkingManager& manager, const std::string& part, const Hint& hint);
    };
    using Condition = std::function<bool()>;
    class Underway;

    static const Place* PlaceNamed(std::string_view name);  // none for a name that leads nowhere
    static engine::Routine Arrive(Condition isThere, bool& arrived);
    static engine::Routine Arrive(float settleSeconds, bool& arrived);
    static engine::Routine DisplayTooltip(Hint hint, std::function<void()> dismissed = {});
    engine::Routine GoTo(std::function<void()> show, float settleSeconds, Hint hint);
    engine::Routine GoToUnit(std::string unitId, Hint hint);
    engine::Routine GoToDeck(int deckIndex, Hint hint);
    engine::Routine GoToGuildChest(Hint hint);
    engine::Routine GoToProfile(Hint hint);
    engine::Routine GoToInvitation(Hint hint);

    engine::Ref<PinnableFeed> m_activityFeed;
    int m_waysUnderway = 0;
};
