/*
 * Serves the requests by which developers change their own accounts and report soak tests, each
 * open only to development access. Most of them write straight to the database or hand over to the
 * store or the victory rewards. The two functions outside the unnamed namespace let other rules
 * apply the same card filter and ask who uses the developers' matchmaking.
 */
#include "server/rules/developers.h"

#include <algorithm>

#include "engine/base/letter_case.h"
#include "server/play/feature.h"
#include "server/rules/store.h"
#include "server/rules/victory_rewards.h"

// What developers change of their own accounts, and what their soak tests report. Other features have the keys that
// belong to them.
namespace server {
namespace {

// Holds for the info and the details of an event separately.
constexpr size_t kLongestReport = 64 * 1024;

// Clients number the types of cards so. The last are those that are none of the others.
bool IsOfType(const CardDefinition& card, int64_t type) {
    // The place in the list is the client's number: 1 is a hero. Any number outside of 0 to 3 asks
    // for cards whose category isn't in the list.
    constexpr std::string_view kNames[] = {"general", "hero", "summon", "spell"};
    if (type >= 0 && type < std::ssize(kNames)) return card.category == kNames[type];
    return std::ranges::count(kNames, card.category) == 0;
}

Json ContributeToVictoryRewards(Call& call) {
    AddVictoryPoints(call, call.player, static_cast<int>(call.Int("points")));
    return Json::Object({{"slots", VictoryRewardsSlots(call, call.player)}});
}

Json GrantVipAccess(Call& call) {
    GiveSeasonPass(call, call.player);
    return {};
}

// --- Matchmaking

Json GetUsingDevMatchmaking(Call& call) {
    // Sent as 0 or 1, not as true or false.
    return Json::Object({{"usingDevMatchMaking", int{UsesDevelopersMatchmaking(call, call.player)}}});
}

Json SetUsingDevMatchmaking(Call& call) {
    // Deleting first makes it harmless to switch on twice, which would otherwise break the primary
    // key. For switching off, this is all there is to do.
    call.database.Run("DELETE FROM developers_matchmaking WHERE player = ?", {call.player.Id()});
    if (call.Int("usingDevMatchmaking"))
        call.database.Run("INSERT INTO developers_matchmaking VALUES (?)", {call.player.Id()});
    return {};
}

// --- Cards

Json UpgradeUnits(Call& call) {
    // Only levels can be changed so; any other type is refused before a card is touched.
    if (call.Text("upgradeType") != "Level") throw Refusal("UNKNOWN_UPGRADE_TYPE");
    for (const OwnedCard& card : call.player.Cards()) {
        const CardDefinition& definition = *call.data.FindCard(card.unitId);
        if (!PassesUnitFilter(definition, call.attributes["unitFilter"])) continue;
        // One entry for each step up from level 1, so the highest level is one more than the
        // entries.
        const auto highest = static_cast<int64_t>(call.data.UpgradeTable(definition)["cardLevel"].Size()) + 1;
        // A level other than zero sets all chosen cards to it, and the amount is ignored. Zero or
        // none changes each card from where it is, and the amount may be negative.
        const int64_t wanted = call.Int("setupLevel") ? call.Int("setupLevel") : card.level + call.Int("upgradeAmount");
        call.database.Run("UPDATE cards SET level = ? WHERE player = ? AND unit = ?",
                          {std::clamp<int64_t>(wanted, 1, highest), call.player.Id(), card.unitId});
    }
    // Read after the updates, so the client sees the new levels.
    return Json::Object({{"inventory", call.player.Inventory()}});
}

// --- Soak tests

Json BeginDesyncTest(Call& call) {
    call.database.Run("INSERT INTO desync_tests (player, device, begun) VALUES (?, ?, ?)",
                      {call.player.Id(), call.Text("deviceModel"), call.now});
    // An INTEGER PRIMARY KEY without a value gets one more than the highest id, so the highest is
    // the row just inserted.
    return Json::Object({{"sessionId", call.database.First("SELECT max(id) FROM desync_tests")->Int(0)}});
}

// Errors and desyncs go to the log, too: as JSON, a client's text can't begin a line of its own.
Json AddDesyncTestEvent(Call& call) {
    // Every event is stored, whether or not it is also logged below.
    call.database.Run("INSERT INTO desync_test_events VALUES (?, ?, ?, ?, ?, ?)",
                      {call.player.Id(), call.Text("sessionId"), call.now, call.Text("event"), call.Text("info"),
                       call.Text("details")});
    constexpr const char* kFaults[] = {"error", "assert", "desync", "exception"};
    // In lower case and anywhere in the name, so that "DesyncDetected" counts as a fault, too.
    const std::string event = engine::LowerCase(call.Text("event"));
    if (std::ranges::any_of(kFaults, [&](const char* fault) { return event.find(fault) != event.npos; }))
        call.world.Log("soak test of " + call.player.Id() + ": " + call.attributes.ToText());
    return {};
}

}  // namespace

// A key that is absent lets every card pass, and several keys have to fit all at once. A rarity
// that is no number is read as -1, so that it isn't taken for rarity 0.
bool PassesUnitFilter(const CardDefinition& card, const Json& filter) {
    return (!filter.Has("rarity") || filter["rarity"].AsInt(-1) == card.rarity) &&
           (!filter.Has("unlockedAtTier") || filter["unlockedAtTier"].AsInt() == card.unlockedAtTier) &&
           (!filter.Has("cardType") || IsOfType(card, filter["cardType"].AsInt()));
}

// The row itself is the switch; there is no value to read.
bool UsesDevelopersMatchmaking(const Turn& turn, const Player& player) {
    return turn.database.First("SELECT 1 FROM developers_matchmaking WHERE player = ?", {player.Id()}).has_value();
}

Feature DevelopersFeature() {
    // Named once and given to each rule below. A new rule for developers needs it, too.
    constexpr auto kDevelopment = Rule::Access::Development;
    return {
        .name = "developers",
        .rules = {{"DEV_ContributeToVictoryRewards",
                   {Attribute::Int("points", 0, 1'000'000)},
                   ContributeToVictoryRewards,
                   kDevelopment},
                  {"DEV_SeasonsGrantVipAccess", {}, GrantVipAccess, kDevelopment},
                  {"DEV_GetUsingDevMatchmaking", {}, GetUsingDevMatchmaking, kDevelopment},
                  {"DEV_SetUsingDevMatchmaking",
                   {Attribute::Flag("usingDevMatchmaking")},
                   SetUsingDevMatchmaking,
                   kDevelopment},
                  {"DEV_UpgradeUnits",
                   {Attribute::Text("upgradeType"), Attribute::Int("upgradeAmount", -1000, 1000),
                    Attribute::Object("unitFilter", 1024).Optional(), Attribute::Int("setupLevel", 0, 1000).Optional()},
                   UpgradeUnits,
                   kDevelopment},
                  {"DsyncTest_BeginSession", {Attribute::Text("deviceModel")}, BeginDesyncTest, kDevelopment},
                  {"DsyncTest_AddEvent",
                   {Attribute::Text("sessionId"), Attribute::Text("event"),
                    Attribute::Text("info", 0, kLongestReport).Optional(),
                    Attribute::Text("details", 0, kLongestReport).Optional()},
                   AddDesyncTestEvent,
                   kDevelopment}},
        .tables = {"CREATE TABLE developers_matchmaking (player TEXT PRIMARY KEY)",
                   "CREATE TABLE desync_tests (id INTEGER PRIMARY KEY, player TEXT, device TEXT, begun INTEGER)",
                   R"(CREATE TABLE desync_test_events (player TEXT, session TEXT, time INTEGER, event TEXT, info TEXT,
                       details TEXT))"},
    };
}

}  // namespace server
