#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "game/core/data/json.h"
#include "game/core/services/season_pass.h"
#include "game/meta/chests/records/gacha_requests.h"
#include "game/player/catalogue/unit_catalogue.h"

using testing::ElementsAre;

namespace {

GachaPotentialRewards Contents(const char* json) {
    return ReadRecord<GachaPotentialRewards>(ParseJson(json));
}

// "epic x2-3 25%"
std::string Told(DroppableUnitStack drop) {
    const std::string kind = drop.unitId.empty() ? std::string(engine::EnumName(drop.StackType())) : drop.unitId;
    const std::string most = drop.HasRange() ? "-" + std::to_string(drop.MaxDrop()) : "";
    const std::string chance = drop.IsGuaranteed() ? "" : " " + std::to_string(std::lround(drop.Chance() * 100)) + "%";
    return kind + " x" + std::to_string(drop.MinDrop()) + most + chance;
}

std::string Told(const std::vector<DroppableUnitStack>& drops) {
    std::string told;
    for (const DroppableUnitStack& drop : drops) told += (told.empty() ? "" : ", ") + Told(drop);
    return told;
}

struct ChestContents : testing::Test {
    ChestContents() {
        UnitCatalogue::MakeCurrent({QM::Json::Deserialize(R"([{"unitId": "uDrake", "rarity": 2}])", true), 1});
    }
    ~ChestContents() override { engine::ResetProcess(); }
};

}  // namespace

TEST_F(ChestContents, AreSureOrPossibleOrOneOfAGroup) {
    const struct {
        const char* name;
        const char* json;
        const char* sure;
        const char* possible;
        std::vector<std::string> groups;
    } cases[] = {
        {"only amounts by rarity",
         R"({"rarities": [{"guaranteed": 3}, {}, {"guaranteed": 1}],
            "general": {"guaranteed": 1}})",
         "common x3, epic x1, general x1",
         "",
         {}},
        {"the older form of a group",
         R"({"raritiesDropProbability": [{"rarity": 0, "probability": 0.7},
            {"rarity": 1, "probability": 0.2}, {"rarity": 2, "probability": 0.08}, {"rarity": 3, "probability": 0.02}],
            "rarities": [{"guaranteed": 4}, {"guaranteed": 2.5}, {"guaranteed": 1}]})",
         "",
         "",
         {"common x4 70%, rare x2-3 20%, epic x1 8%, legendary x1 2%"}},
        {"chances that don't add up",
         R"({"cardDropSets": {"a": [{"probability": 0.7}, {"probability": 0.2}]}})",
         "",
         "",
         {}},
        {"sets in the server's order",
         R"({"cardDropSets": {"z": [{"rarity": "general", "probability": 0.25,
            "guaranteed": 1}], "b": [{"rarity": 3, "probability": 1, "guaranteed": 2}], "a": [{"rarity": 1,
            "probability": 2, "guaranteed": 5}], "never": [{"probability": 0, "guaranteed": 5}], "empty": []}})",
         "legendary x2, rare x5",
         "general x1 25%",
         {}},
        {"named cards, one concealed",
         R"({"cardDropSets": {"a": [{"unitId": "uDrake", "probability": 1}],
            "b": [{"unitId": "uDrake", "concealSpecificUnitInUI": true, "probability": 0.5, "guaranteed": 2}],
            "c": [{"unitId": "uNobody", "concealSpecificUnitInUI": true, "probability": 0.1}]}})",
         "uDrake x1",
         "epic x2 50%, uNobody x1 10%",
         {}},
        {"nonsense",
         R"({"cardDropSets": {"a": [{"rarity": 7, "probability": 1, "guaranteed": 1}],
            "b": [{"rarity": 1, "probability": "high", "guaranteed": 1}], "c": [{"rarity": 1, "probability": -1}],
            "d": [{"probability": 1, "guaranteed": 1e300}], "e": [{"rarity": {}, "probability": 1, "guaranteed": 2}]}})",
         "common x2",
         "",
         {}},
    };
    for (const auto& chest : cases) {
        SCOPED_TRACE(chest.name);
        const GachaPotentialRewards contents = Contents(chest.json);
        EXPECT_EQ(Told(contents.UnitDrops_Definitely()), chest.sure);
        EXPECT_EQ(Told(contents.UnitDrops_Maybe()), chest.possible);
        std::vector<std::string> groups;
        for (const auto& group : contents.UnitDrops_XorSets()) groups.push_back(Told(group));
        EXPECT_EQ(groups, chest.groups);
    }
}

TEST_F(ChestContents, CountTheirDropsByKindAndTheirNamedCards) {
    const GachaPotentialRewards contents = Contents(R"({"cardDropSets": {
        "a": [{"unitId": "uDrake", "probability": 0.25}], "b": [{"unitId": "uWave", "probability": 0.5}],
        "c": [{"rarity": 1, "probability": 0}]}, "specificUnitChance": {"unitId": "uDrake", "chance": 0.1, "amount": 2},
        "currencies": {"softCurrency": {"guaranteed": 0, "randomRange": 5}, "unheardOf": {"guaranteed": 3}}})");
    EXPECT_THAT(contents.NamedUnits(), ElementsAre("uDrake", "uWave"));
    EXPECT_FLOAT_EQ(contents.NamedUnitTotalChance(), 0.75f);
    EXPECT_EQ(*contents.UnitDropsNumber_ByStackType().Find(UnitStackType::specificUnit), 2);
    EXPECT_EQ(*contents.UnitDropsNumber_ByStackType().Find(UnitStackType::rare), 1);
    EXPECT_EQ(Told(contents.GetSpecificUnitChance().value()), "uDrake x2 10%");
    EXPECT_EQ(contents.CurrencyCount(), 1);
    const CurrencyDropData gold = contents.GetCurrencyDropData(CurrencyType::softCurrency);
    EXPECT_EQ(std::pair(gold.MinDrop(), gold.MaxDrop()), std::pair(0, 5));
    EXPECT_FALSE(gold.CanDropSomething());

    const GachaPotentialRewards amounts =
        Contents(R"({"rarities": [{"guaranteed": 3}, {"guaranteed": 2.5}], "general": {"guaranteed": 0.2}})");
    EXPECT_EQ(std::pair(amounts.MinTotalCardCount(), amounts.MaxTotalCardCount()), std::pair(5, 7));
}

TEST(GachaDefinition, HasContentsForEachTierAndLeagueThatItsTablesKnow) {
    struct ThreeLeagues : SeasonPass {
        ThreeLeagues() { Set(this); }
        ~ThreeLeagues() override { Set(nullptr); }
        bool IsLeagueTier(int tier) const override { return tier >= 7; }
        std::optional<int> GachaLeagueTier(int tier) const override {
            return tier < 10 ? std::optional((tier - 7) / 2) : std::nullopt;  // the first two share one
        }
    } leagues;
    const auto kind = ReadRecord<GachaDefinition>(ParseJson(R"({
        "dropByTier": [{"gachaTier": 1}, {"gachaTier": 2}], "dropByLeague": [{"gachaTier": 70}, {"gachaTier": 90}]})"));
    std::vector<int> found;
    for (const int tier : {-3, 0, 1, 2, 3, 7, 8, 9, 10}) {
        const GachaPotentialRewards* const contents = kind.GetDropsFromCombinedTier(tier);
        found.push_back(contents ? contents->GachaTier : 0);
    }
    EXPECT_THAT(found, ElementsAre(1, 1, 1, 2, 0, 70, 70, 90, 0));
}

TEST(GachaAwarded, LeavesOutWhatIsNoReward) {
    const auto awarded = ReadRecord<GachaAwarded>(ParseJson(R"({
        "units": [{"unitId": "uDrake", "count": 2}, {"unitId": "uWave", "count": -3}, {"unitId": 5}, 7, {"unitId": "uFrost"},
            {"unitId": "uWave", "count": 1e40}],
        "currencies": {"hardCurrency": 3, "softCurrency": 99999999999999, "doubloons": 5, "runes": 1}})"));
    std::vector<std::string> told;
    for (const UnitAward& card : awarded.units) told.push_back(card.unitId + " x" + std::to_string(card.count));
    for (const auto& [currency, amount] : awarded.currencies) {
        told.push_back(std::string(engine::EnumName(currency)) + " x" + std::to_string(amount));
    }
    EXPECT_THAT(told, ElementsAre("uDrake x2", "uFrost x1", "hardCurrency x3", "runes x1"));
    EXPECT_EQ(awarded.RewardCount(), 4);
}

TEST(GachaRequests, ClaimsNameOnlyWhatTheirTypeNeeds) {
    const struct {
        GachaClaimType type;
        GachaClaimPayload payload;
        const char* attributes;
    } cases[] = {
        {GachaClaimType::MatchWin, 2, R"("slotIndex":2)"},
        {GachaClaimType::Promo, std::string("HELLO"), R"("promoCode":"HELLO")"},
        {GachaClaimType::Periodic, {}, ""},
    };
    for (const auto& claim : cases) {
        const std::string name(engine::EnumName(claim.type)), more = claim.attributes;
        EXPECT_EQ(Gacha_ClaimBoxContentsRequest(claim.type, claim.payload, 0, true).Request().attributes.ToText(),
                  R"({"claimType":")" + name +
                      R"(","hardCurrencyProvided":0,"useGachaTracking":0,"useResponseTracking":1)" +
                      (more.empty() ? "" : "," + more) + "}");
    }
}
