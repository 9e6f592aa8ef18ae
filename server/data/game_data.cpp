/*
 * Answers the rules' questions from the game's JSON data, and checks that data for ranges and for
 * values that depend on each other. The constructor keeps the files and derives the list of
 * playable cards and a revision number; the other lookups read the JSON anew at each call. The
 * member checks draw on the object's own cards and tier count, so it has to be built from the same
 * data that they are given. In turn the lookups lean on what the checks demand: rising thresholds,
 * one upgrade table for each rarity, a ladder of at least two tiers.
 */
#include "server/data/game_data.h"

#include <algorithm>
#include <set>
#include <span>

#include "server/data/guild_words.h"
#include "services/crypto.h"

namespace server {
namespace {

constexpr std::string_view kOtherCurrencies[] = {"eventShardFrost", "eventShardCNY", "questPoints", "shopShard1",
                                                 "shopShard2",      "shopShard3",    "shopShard4",  "shopShard5"};
// Rarities run from 0 to 3. UpgradeTable takes a card's rarity as an index, so "rarities" must
// hold exactly this many tables.
constexpr int kRarityCount = 4;
constexpr int64_t kLadderBegins = 200;  // clients know by this when the training's own points end

// Of the cards' numbers, at every level.
int RevisionOf(const Json& definitions, const Json& levelIncrement) {
    uint32_t bits = 0;
    // Both texts go into one digest, so a change to a definition or to the increment gives another
    // number, save for a rare collision.
    for (const char byte : services::Sha256(definitions.ToText() + levelIncrement.ToText()).substr(0, 4)) {
        // Without the cast a byte of 0x80 or more could be a negative char, and its sign bits
        // would overwrite what was gathered before: 0x12 and then 0x80 must give 0x1280.
        bits = bits << 8 | static_cast<unsigned char>(byte);
    }
    // Dropping the lowest bit leaves 31, so the int can't be negative: 0xFFFFFFFF becomes
    // 2147483647. A result of 0 is raised to 1, which keeps 0 out of the possible revisions.
    return std::max(1, static_cast<int>(bits >> 1));
}

void CheckUpgradeTable(const DataCheck& table) {
    const std::vector<DataCheck> steps = table["cardLevel"].Items(1);
    // The lowest level may lie one past the number of steps: with 12 steps it can be 1 to 13.
    table["minimumCardLevel"].Int(1, std::ssize(steps) + 1);
    for (const DataCheck& step : steps) {
        step["cardsNeeded"].Int(1);
        step["softCurrency"].Int();
        step["xpGain"].Int();
    }
}

void CheckPlayerLevels(const DataCheck& levels) {
    // Starting at -1 makes both bounds 0 for the first level, so it must need exactly 0 XP. After
    // that each must need more than the one before: 0, 50, 120 passes, 0, 50, 50 doesn't.
    // LevelForXp relies on this.
    int64_t before = -1;
    for (const DataCheck& level : levels.Items(1)) {
        before = level["cumulativeXpRequired"].Int(before + 1, before < 0 ? 0 : DataCheck::kLargest);
        for (const DataCheck& reward : level["currencyReward"].Items()) {
            // Narrower than CheckCurrency: "questPoints" is a currency, but no level-up may pay in
            // it.
            reward["currency"].Require(std::ranges::count(kMainCurrencies, reward["currency"].Text()) > 0,
                                       "a level-up can't pay in this currency");
            reward["quantity"].Int(1);
        }
    }
}

void CheckLadder(const DataCheck& ladder) {
    const std::vector<DataCheck> tiers = ladder["tiers"].Items(2);
    // One below the start, so that the first tier's bounds are both 200. Each later tier must
    // begin higher than the one before it, as in 200, 400, 700.
    int64_t before = kLadderBegins - 1;
    for (const DataCheck& tier : tiers) {
        before = tier["rankPointsMin"].Int(before + 1, before < kLadderBegins ? kLadderBegins : DataCheck::kLargest);
        tier["softCurrencyMatchPlayed"].Int(1);
    }
    ladder["tierDropBuffer"].Int();
    // The leagues can't begin at the first tier, nor beyond the last one.
    ladder["leaguesTierThreshold"].Int(2, std::ssize(tiers));
    ladder["finalRankPointsMax"].Int(before + 1);
}

void CheckChestSettings(const DataCheck& settings) {
    settings["matchWinGachaBoxSlots"].Int(4, 4);  // home has room for these
    settings["periodicGachaBoxSlots"].Int(1, 100);
    settings["periodicGachaBoxTimer"].Int(1);
    settings["rushTimeBucket"].Int(1);
    settings["rushCostPerTimeBucket"].Int();
    for (const DataCheck& kind : settings["tierPreviewGacha"].Items()) kind.Text();
}

void CheckVictoryRewardSettings(const DataCheck& settings) {
    settings["chestCount"].Int(0, 100);
    settings["chestCooldown"].Int();            // seconds
    settings["victoryPointRequirement"].Int();  // 0: there is no row
}

void CheckLoginRewards(const DataCheck& settings) {
    constexpr size_t kDifferentDays = 7;  // clients ask for the price of so many
    const DataCheck price = settings["restorePrice"];
    CheckCurrency(price["currencyType"]);
    const size_t multipliers = settings["streakMultipliers"].Items(1).size();
    // Clients need seven prices, and a longer list of multipliers needs as many prices as it has
    // entries: 3 multipliers still ask for 7 costs, 10 ask for 10.
    for (const DataCheck& cost : price["streakCost"].Items(std::max(kDifferentDays, multipliers))) cost.Int(1);
}

// A misspelt word would take the right from the role.
void CheckRoleMatrix(const DataCheck& matrix, std::span<const std::string_view> words) {
    for (const DataCheck& role : matrix.Items(4, 4)) {
        for (const DataCheck& word : role.Items()) {
            word.Require(std::ranges::count(words, word.Text()) > 0, "no rule asks for " + word.Value().ToText());
        }
    }
}

void CheckGuildSettings(const DataCheck& properties) {
    const DataCheck info = properties["GuildConfigInfo"];
    CheckCurrency(info["creationCost"]["currencyType"]);
    info["creationCost"]["amount"].Int();
    info["maxSize"].Int(2, 200);
    info["minCreationLevel"].Int(1);
    // Less would ask anew in nearly each frame.
    info["presenceInterestTimeout"].Number(5000, 3'600'000);
    properties["PresenceTimeout"]["timeoutSeconds"].Int(15, 3600);
    // The two matrices have the same shape but different words: what a role may do, and which feed
    // events it is allowed.
    CheckRoleMatrix(properties["GuildRoles"]["actionPermissionMatrix"], kGuildActions);
    CheckRoleMatrix(properties["GuildRoles"]["feedPermissionMatrix"], kGuildFeedEvents);
}

void CheckAdvertSettings(const DataCheck& adverts) {
    constexpr int64_t kYear = 365 * 24 * 60 * 60;
    for (const auto& [id, placement] : adverts["placementSettings"].Members()) {
        placement["cappingLimit"].Int(-1);
        // A daily cap may leave the interval at 0; any other needs at least one second.
        placement["cappingSecondsTimeInterval"].Int(placement["isCappingDaily"].Bool() ? 0 : 1, kYear);
        // The inner call checks the limit and hands back its value. A limit above 0 needs an
        // interval of at least 1, while a limit of 0 lets the interval be 0 too.
        placement["pacingSecondsTimeInterval"].Int(placement["pacingLimit"].Int(0) > 0 ? 1 : 0, kYear);
    }
    for (const auto& [reward, multiplier] : adverts["periodicMultiplierSettings"].Members()) multiplier.Int(2, 100);
}

void CheckCardRequestSettings(const DataCheck& settings, int tiers) {
    constexpr size_t kRarities = 3;  // nobody asks for legendary ones
    settings["requestDurationInHours"].Int(1, 1000);
    settings["minGuildMembershipTimeBeforeDonatingInHours"].Int(0, 1000);
    settings["maxContributionPerDonator"].Number(0, 1);
    const DataCheck wait = settings["requestTimeIntervalConfig"];
    wait["durationInHours"].Int(1, 1000);
    CheckCurrency(wait["skipCurrencyType"]);
    wait["skipCurrencyMaxAmount"].Int();
    wait["rushPercentageToReduceTimeBy"].Int(0, 100);
    // The list may be shorter than the ladder, or empty, but it can't have more rows than there
    // are tiers.
    for (const DataCheck& tier : settings["requestLimits"].Items(0, static_cast<size_t>(tiers))) {
        for (const DataCheck& cards : tier.Items(kRarities, kRarities)) cards.Int(0, 1000);
    }
}

}  // namespace

bool IsCurrency(std::string_view code) {
    return std::ranges::count(kMainCurrencies, code) > 0 || std::ranges::count(kOtherCurrencies, code) > 0;
}

void CheckCurrency(const DataCheck& code) {
    code.Require(IsCurrency(code.Text()), "no such currency");
}

// With three entries, place 1 gives the second and place 5 the third. Just the upper end is
// clamped, so the caller must bring a place of 0 or more and a list that isn't empty. The answer
// is a reference, so the list has to outlive it.
const Json& AtOrLast(const Json& list, int64_t place) {
    return list.At(static_cast<size_t>(std::min<int64_t>(place, std::ssize(list.Items()) - 1)));
}

// File and Property already work while the revision is computed, because m_files is declared
// before m_revision and so is built first. Keep that order in the class.
GameData::GameData(DataFiles files)
    : m_files(std::move(files)),
      m_revision(RevisionOf(File("definitions"), Property("UnitUpgradeSettings")["levelUpgradeIncrement"])) {
    for (const Json& unit : File("definitions").Items()) {
        // Units without this object are left out of the cards, but Definition still finds them.
        if (!unit["playerSpawnable"].IsObject()) continue;
        // Copied as they stand: the ranges of rarity and tier are tested later, in
        // CheckDefinitions.
        m_cards.push_back({unit["unitId"].AsString(), unit["category"].AsString(), unit["alliance"].AsString(),
                           static_cast<int>(unit["rarity"].AsInt()), static_cast<int>(unit["unlockedAtTier"].AsInt()),
                           unit["collectableState"].AsString() == "GACHA_DROP"});
    }
}

const Json& GameData::File(std::string_view name) const {
    // An unknown name still needs something for the reference to point to, and this static null
    // outlives the call. Property can then look up a section in it without a test of its own.
    static const Json none;
    const auto found = m_files.find(name);
    return found == m_files.end() ? none : found->second;
}

// The pointer leads into m_cards, so it must not be kept beyond the life of this data or past an
// assignment to it, such as the one in Server::Core::ChangeData.
const CardDefinition* GameData::FindCard(std::string_view unitId) const {
    const auto found = std::ranges::find(m_cards, unitId, &CardDefinition::unitId);
    return found == m_cards.end() ? nullptr : &*found;
}

// Walks through all the units at each call, since m_cards has just the playable ones.
const Json& GameData::Definition(std::string_view unitId) const {
    static const Json none;
    const std::vector<Json>& units = File("definitions").Items();
    const auto found =
        std::ranges::find_if(units, [&](const Json& unit) { return unit["unitId"].AsString() == unitId; });
    return found == units.end() ? none : *found;
}

const Json& GameData::UpgradeTable(const CardDefinition& card) const {
    const Json& tables = Property("UnitUpgradeSettings");
    return card.IsGeneral() ? tables["general"] : tables["rarities"].At(card.rarity);
}

bool GameData::AnswersAreTracked() const {
    return Property("KillSwitches")["trackedResponsesEnabled"].AsBool();
}

// Counts the levels whose threshold is reached, which is the level itself because the thresholds
// rise and the first is 0. With 0, 50, 120, an XP of 70 reaches two, so the level is 2.
int GameData::LevelForXp(int64_t xp) const {
    const auto reached = [xp](const Json& level) { return level["cumulativeXpRequired"].AsInt() <= xp; };
    return static_cast<int>(std::ranges::count_if(Property("PlayerLevels")["levels"].Items(), reached));
}

int GameData::TierCount() const {
    return static_cast<int>(Property("ProgressionSettings")["tiers"].Size());
}

int GameData::FirstLeagueTier() const {
    return static_cast<int>(Property("ProgressionSettings")["leaguesTierThreshold"].AsInt());
}

const Json& GameData::Tier(int tier) const {
    // Tiers count from 1, the list from 0. On a ladder of ten, tier 0 reads the first entry and
    // tier 12 the last.
    return Property("ProgressionSettings")["tiers"].At(std::max(1, std::min(tier, TierCount())) - 1);
}

// Searches from the top, and lowers the bar by the buffer just for the tier the player is in. With
// minimums 200, 400, 700 and a buffer of 50, a player in tier 3 stays there at 660 points, as 650
// is enough, and falls to tier 2 at 640. One in tier 2 with 660 points doesn't rise. Tier 1 needs
// no test: it takes everybody who is left, even below its minimum.
int GameData::TierFor(int rankPoints, int currentTier) const {
    const int64_t buffer = Property("ProgressionSettings")["tierDropBuffer"].AsInt();
    for (int tier = TierCount(); tier > 1; --tier) {
        if (rankPoints >= Tier(tier)["rankPointsMin"].AsInt() - (tier == currentTier ? buffer : 0)) return tier;
    }
    return 1;
}

int GameData::MaxRankPoints() const {
    return static_cast<int>(Property("ProgressionSettings")["finalRankPointsMax"].AsInt());
}

void GameData::CheckDefinitions(const DataCheck& definitions) const {
    std::set<std::string> seen;
    for (const DataCheck& unit : definitions.Items(1)) {
        // The insertion reports false for an id that is already in the set, so the fault is noted
        // at the second unit.
        unit["unitId"].Require(seen.insert(unit["unitId"].Text()).second, "is defined twice");
        if (unit["unitId"].Value() == Json("logicMatchController")) {
            for (const char* phase : {"timeLimitInSeconds", "overtimeDurationInSeconds"})
                unit["unitData"][phase].Int(1);
        }
        // Looked up among this object's own cards. What isn't a playable card has no further
        // numbers to check here.
        const CardDefinition* card = FindCard(unit["unitId"].Value().AsString());
        if (!card) continue;
        if (unit.Value().Has("rarity")) unit["rarity"].Int(0, kRarityCount - 1);
        // A card that doesn't drop for everybody may have any tier here, or none.
        if (card->drops) unit["unlockedAtTier"].Int(0, TierCount());
    }
}

void GameData::CheckProperties(const DataCheck& properties) const {
    const DataCheck upgrades = properties["UnitUpgradeSettings"];
    upgrades["levelUpgradeIncrement"].Int();
    for (const DataCheck& table : upgrades["rarities"].Items(kRarityCount, kRarityCount)) CheckUpgradeTable(table);
    CheckUpgradeTable(upgrades["general"]);
    CheckPlayerLevels(properties["PlayerLevels"]["levels"]);
    CheckLadder(properties["ProgressionSettings"]);

    const DataCheck names = properties["DisplayNameValidation"];
    // The inner call runs first, and its value is the lower bound for the longest name: a minimum
    // of 3 allows a maximum from 3 to 64.
    names["maxLength"].Int(names["minLength"].Int(1, 64), 64);
    properties["PrivateMatchmakingTimeout"]["timeoutSeconds"].Number(1, 3600);
    // Switches may have any name, but each value must be a boolean.
    for (const auto& [name, killSwitch] : properties["KillSwitches"].Members()) killSwitch.Bool();
    for (const auto& [name, path] : properties["WebData"].Members()) path.Text();
    CheckChestSettings(properties["GachaSettings"]);
    CheckVictoryRewardSettings(properties["VictoryChestSettings"]);
    properties["AchievementSettings"]["takedownTimeLimit"].Int(1);
    properties["AchievementSettings"]["perfectMatchHPPercentLimit"].Int(1, 100);
    properties["DailyQuestRerollCost"]["hardCurrencyCost"].Int(1);
    CheckLoginRewards(properties["DailyLoginRewards"]);
    CheckGuildSettings(properties);
    CheckAdvertSettings(properties["AdvertSettings"]);
    CheckCardRequestSettings(properties["CardDonationSettings"], TierCount());
    // What these sections contain isn't looked at here.
    for (const char* section : {"CurrencyPopupContents", "PromoCodes"}) {
        properties[section].Members();
    }
}

// An unknown id and a card of the wrong sort get the same message, so a general put in a place for
// ordinary cards is reported as "no playable card".
const CardDefinition* GameData::CheckCard(const DataCheck& unitId, bool general) const {
    const CardDefinition* card = FindCard(unitId.Value().AsString());
    if (card && card->IsGeneral() == general) return card;
    unitId.Require(false, (general ? "no playable general " : "no playable card ") + unitId.Value().ToText());
    return nullptr;
}

}  // namespace server
