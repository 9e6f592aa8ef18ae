#include <algorithm>
#include <functional>
#include <optional>

#include "game/meta/chests/model/claims/gacha_manager.h"
#include "services/install_attribution.h"
#include "tests/game/social/ui/guild_life.h"

namespace {

// Where a tap on home's sentence leads.
TEST_F(GuildLife, HomesFeedLeadsToWhatItSpeaksOf) {
    struct Links : services::InstallAttribution {
        bool HasInviteLinks() const override { return true; }
        void GenerateInviteLink(const Values& parameters,
                                std::function<void(const std::optional<std::string>&)> answered) override {
            wanted = parameters;
            answered("https://invite.example/x");
        }
        Values wanted;
    } links;
    EnterAsFounder();
    services::InstallAttribution::Set(&links);
    GachaManager::Dev_AwardCurrency(CurrencyType::shopShard1, 100);
    const std::pair<const char*, const char*> ways[] = {{"FortuneComet", "StoreScreen"}, {"JoinGuild", "SocialScreen"}};
    for (const auto& [entry, screen] : ways) {
        Tap(entry + std::string("/Face"));
        Await(screen, [&] { return Shown() == screen; });
        GoHome();
    }
    Tap("InviteFriend/Face");
    Await("the link", [&] { return !Dialog().empty(); });
    EXPECT_FALSE(links.wanted.empty());
    const auto isInvitation = [](const server::Levers::SeenRequest& request) {
        return request.key == "Quests_SignalProgress" &&
               request.attributes.ToText().find("inviteFriendToGame") != std::string::npos;
    };
    EXPECT_TRUE(std::ranges::any_of(Levers().RequestsSeen(), isInvitation)) << "a quest counts it";
    GoHome();
    services::InstallAttribution::Set(nullptr);
}

}  // namespace
