#include "game/player/model/player_messages.h"
#include "tests/game/social/ui/guild_member.h"

namespace {

class FoundingOffered : public GuildMember {
protected:
    void SetUp() override { Start(); }
    static std::string Told(const engine::SceneObject& panel, int level, int gold) {
        Player().SetPlayerLevel(level);
        Player().ApplyCurrencyDelta(c_gold, gold - Player().GetCurrencyCount(c_gold));
        Messaging::Dispatch(Messages::OnInventoryChanged);
        return Says(panel, "Missing") + Says(panel, "Price");
    }
};

TEST_F(FoundingOffered, OnceLevelAndPriceAreThere) {
    EXPECT_EQ(Told(Place("frontend/guild/founding"), 9, 9999), "") << "nobody knows the price yet";
    Enter();
    const engine::SceneObject& panel = Place("frontend/guild/founding");
    EXPECT_EQ(Told(panel, 2, 0), "From level 3");
    EXPECT_EQ(Told(panel, 3, 499), "Almost there");
    EXPECT_THAT(Told(panel, 3, 500), testing::EndsWith(" 500"));
    EXPECT_EQ(Told(panel, 2, 500), "From level 3");
    Player().SetPlayerLevel(3);
    Messaging::Dispatch(Messages::OnPlayerLeveledUp);
    EXPECT_EQ(Says(panel, "Missing"), "") << "the page may be open all the time";
}

}  // namespace
