#include <gtest/gtest.h>

#include <cmath>
#include <map>

#include "engine/base/reset.h"
#include "engine/content/content.h"
#include "game/core/services/season_pass.h"
#include "game/meta/chests/records/gacha_definition.h"
#include "server/play/feature.h"
#include "server/rules/chests/contents.h"

// What the server draws is what its clients preview.
namespace {

constexpr int c_tiers = 8;

// Of cards of one kind, or of one named card, over many chests.
struct Copies {
    int least = 0;
    int most = 0;
    double mean = 0;
    double variance = 0;

    void Expect(const DroppableUnitStack& drop, bool isSure) {
        const double chance = isSure ? 1 : drop.Chance();
        if (isSure) least += drop.MinDrop();
        most += drop.MaxDrop();
        mean += chance * drop.guaranteed;
        variance += chance * (1 - chance) * drop.guaranteed * drop.guaranteed + (drop.HasRange() ? 0.25 : 0);
    }
};

std::map<std::string, Copies> Previewed(const GachaPotentialRewards& contents) {
    std::map<std::string, Copies> previewed;
    const auto expect = [&](const std::vector<DroppableUnitStack>& drops, bool areSure) {
        for (const DroppableUnitStack& drop : drops) {
            const std::string kind =
                drop.unitId.empty() ? std::string(engine::EnumName(drop.StackType())) : drop.unitId;
            previewed[kind].Expect(drop, areSure);
        }
    };
    expect(contents.UnitDrops_Definitely(), true);
    expect(contents.UnitDrops_Maybe(), false);
    for (const auto& group : contents.UnitDrops_XorSets()) expect(group, false);
    if (const auto& named = contents.GetSpecificUnitChance()) expect({*named}, named->IsGuaranteed());
    return previewed;
}

void ExpectDrawsToFit(const server::GameData& data, const server::Chest& chest, const GachaPotentialRewards& contents) {
    constexpr int c_draws = 10'000;
    const std::map<std::string, Copies> previewed = Previewed(contents);
    std::map<std::string, int64_t> total;
    std::mt19937_64 random(7);
    for (int draw = 0; draw < c_draws; ++draw) {
        const services::Json awarded = server::DrawFrom(data, chest, random);
        ASSERT_EQ(awarded["currencies"].Size(), static_cast<std::size_t>(contents.CurrencyCount()));
        for (const auto& [code, amount] : awarded["currencies"].Members()) {
            const CurrencyDropData drop =
                contents.GetCurrencyDropData(engine::EnumFromName<CurrencyType>(code).value());
            ASSERT_TRUE(drop.MinDrop() <= amount.AsInt() && amount.AsInt() <= drop.MaxDrop()) << code;
        }
        std::map<std::string, int> copies;
        for (const services::Json& unit : awarded["units"].Items()) {
            const server::CardDefinition& card = *data.FindCard(unit["unitId"].AsString());
            ASSERT_LE(card.unlockedAtTier, chest.tier) << card.unitId;
            const UnitStackType type = card.IsGeneral() ? UnitStackType::general : UnitStackType(card.rarity);
            const bool isNamed = previewed.contains(card.unitId);
            copies[isNamed ? card.unitId : std::string(engine::EnumName(type))] +=
                static_cast<int>(unit["count"].AsInt());
        }
        for (const auto& [kind, expected] : previewed) {
            ASSERT_TRUE(expected.least <= copies[kind] && copies[kind] <= expected.most) << kind << copies[kind];
            total[kind] += copies[kind];
        }
        ASSERT_EQ(copies.size(), previewed.size()) << "a card that nobody was told of";
    }
    for (const auto& [kind, expected] : previewed) {
        const double mean = static_cast<double>(total[kind]) / c_draws;
        EXPECT_NEAR(mean, expected.mean, 5 * std::sqrt(expected.variance / c_draws) + 1e-6) << kind;
    }
}

struct Season : SeasonPass {
    explicit Season(int tier) : firstLeague(tier) { Set(this); }
    ~Season() override { Set(nullptr); }
    bool IsLeagueTier(int tier) const override { return tier >= firstLeague; }
    std::optional<int> GachaLeagueTier(int tier) const override { return tier - firstLeague; }

    int firstLeague;
};

struct ChestDraws : testing::TestWithParam<int> {
    ~ChestDraws() override { engine::ResetProcess(); }
};

}  // namespace

TEST_P(ChestDraws, StayWithinThePreviewAndItsChances) {
    const server::GameData data = server::LoadGameData(engine::Content::DefaultFolder());
    const Season season(data.FirstLeagueTier());
    const services::Json kinds = server::KindsForClients(data);
    ASSERT_GE(kinds.Size(), 8u);
    ASSERT_EQ(data.TierCount(), c_tiers);
    for (const services::Json& described : kinds.Items()) {
        const auto kind = ReadRecord<GachaDefinition>(described);
        SCOPED_TRACE(kind.gachaBoxType);
        const GachaPotentialRewards* const contents = kind.GetDropsFromCombinedTier(GetParam());
        ASSERT_TRUE(contents);
        ExpectDrawsToFit(data, {kind.gachaBoxType, GetParam()}, *contents);
    }
}
INSTANTIATE_TEST_SUITE_P(Tier, ChestDraws, testing::Range(1, c_tiers + 1));
