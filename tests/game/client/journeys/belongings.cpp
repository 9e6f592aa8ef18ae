#include "tests/game/client/journeys/belongings.h"

#include <iterator>
#include <set>

#include "game/meta/events/model/data/timed_events_data_store.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/deals/daily_deals_provider.h"
#include "game/player/model/player_manager.h"
#include "game/social/model/players/social_data_store.h"
#include "server/store/database.h"
#include "services/json.h"

namespace {

// In the order of the alphabet, whatever the order of their source.
class Lines {
public:
    void Number(const std::string& what, std::int64_t number) {
        if (number != 0) Words(what, std::to_string(number));
    }
    void Card(const std::string& unitId, std::int64_t level, std::int64_t copies) {
        Words("card " + unitId, "level " + std::to_string(level) + ", " + std::to_string(copies) + " copies");
    }
    void Deck(std::int64_t index, std::string general, const std::vector<std::string>& units) {
        for (const std::string& unit : units) general += " " + unit;
        Words("deck " + std::to_string(index), general);
    }
    void EventEntry(const std::string& event, std::int64_t wins, std::int64_t losses, std::int64_t boughtLives,
                    std::int64_t claims) {
        Words("in " + event, std::to_string(wins) + " wins, " + std::to_string(losses) + " losses, " +
                                 std::to_string(boughtLives) + " lives bought, " + std::to_string(claims) + " claims");
    }
    void Guild(const std::string& name, GuildRole role, bool isPrivate) {
        Words("guild " + name, std::string(engine::EnumName(role)) + (isPrivate ? ", private" : ""));
    }
    void Words(const std::string& what, const std::string& words) { m_lines.insert(what + ": " + words + "\n"); }

    std::string Text() const {
        std::string text;
        for (const std::string& line : m_lines) text += line;
        return text;
    }

private:
    std::set<std::string> m_lines;
};

}  // namespace

std::string BelongingsInTheClient() {
    PlayerData& player = PlayerManager::Player();
    Lines lines;
    if (player.HasName()) lines.Words("name", player.DisplayName());
    lines.Number("level", player.Level());
    lines.Number("experience", player.XP());
    lines.Number("rank points", player.RankPoints());
    lines.Number("won", player.Won());
    lines.Number("lost", player.Lost());
    lines.Number("equipped deck", player.GetEquippedDeckIndex());
    for (const engine::EnumMember& member : EnumTableOf(CurrencyType()).members) {
        const auto currency = static_cast<CurrencyType>(member.number);
        if (!CurrencyHelper::GetStringFromCurrencyType(currency).empty()) {
            lines.Number(std::string(member.name), player.GetApparentCurrencyCount(currency));
        }
    }
    for (const std::string& unitId : player.GetOwnedUnits(nullptr, CardSortMode::Tier)) {
        const PlayerData::InventoryItem card = player.GetUnitOrDefault(unitId);
        lines.Card(unitId, card.level, card.levelProgress);
    }
    for (int index = 0; index < PlayerData::MaxEquippedDecks; ++index) {
        const DeckData& deck = player.GetDeckAtIndex(index);
        lines.Deck(index, deck.GeneralUnitId(), deck.UnitIds());
    }
    for (const StoreItemPtr& item : StoreManager::Instance()->StoreItems()) {
        lines.Number("bought " + item->StoreId(), item->PurchasedCount());
    }
    for (const DailyDeal& deal : DailyDealsProvider::Instance()->Deals()) {
        lines.Number("bought " + deal.dealReference, deal.alreadyBought);
    }
    for (const PlayerEventRecordPtr& entry : TimedEventsDataStore::Instance()->PlayerEntries()) {
        if (entry->IsFinalized) continue;  // the server forgets those of events that are over
        const BattleLadderEventProgress& way = *entry->BattleLadderProgression;
        lines.EventEntry(entry->UniqueEntryId(), way.CurrentWins(), way.CurrentLosses(), way.PurchasedLives(),
                         std::ssize(way.ClaimedRewards()));
    }
    if (const GuildPtr& guild = SocialDataStore::Instance()->CurrentGuild()) {
        lines.Guild(guild->Profile()->GuildDisplayName(), SocialDataStore::Instance()->GetLocalPlayerGuildRole(),
                    guild->IsPrivate());
    }
    return lines.Text();
}

std::string BelongingsOnTheServer(const std::filesystem::path& database, const std::string& playerId) {
    server::Database records(database);
    const auto rows = [&](server::Sql query) { return records.All(query, {playerId}); };
    Lines lines;
    for (const server::Row& row : rows(R"(SELECT has_name, display_name, level, xp, rank_points, won, lost,
                                          selected_deck FROM players WHERE id = ?)")) {
        if (row.Int(0)) lines.Words("name", row.Text(1));
        std::size_t column = 2;
        for (const char* what : {"level", "experience", "rank points", "won", "lost", "equipped deck"}) {
            lines.Number(what, row.Int(column++));
        }
    }
    for (const server::Row& row : rows("SELECT currency, amount FROM balances WHERE player = ?")) {
        lines.Number(row.Text(0), row.Int(1));
    }
    for (const server::Row& row : rows("SELECT unit, level, copies FROM cards WHERE player = ?")) {
        lines.Card(row.Text(0), row.Int(1), row.Int(2));
    }
    for (const server::Row& row : rows("SELECT slot, general, units FROM decks WHERE player = ?")) {
        const services::Json stored = services::Json::Parse(row.Text(2)).value();
        std::vector<std::string> units;
        for (const services::Json& unit : stored.Items()) units.push_back(unit.AsString());
        lines.Deck(row.Int(0), row.Text(1), units);
    }
    for (const server::Row& row : rows(R"(SELECT good, count FROM purchases WHERE player = ?1 UNION ALL
                                          SELECT slot, bought FROM daily_deals WHERE player = ?1)")) {
        lines.Number("bought " + row.Text(0), row.Int(1));
    }
    for (const server::Row& row : rows(R"(SELECT event || '_' || number, wins, losses, bought_lives,
                                          (SELECT COUNT(*) FROM event_claims WHERE entry = id)
                                          FROM event_entries WHERE player = ? AND finalized = 0)")) {
        lines.EventEntry(row.Text(0), row.Int(1), row.Int(2), row.Int(3), row.Int(4));
    }
    for (const server::Row& row :
         rows("SELECT name, role, is_private FROM guild_members JOIN guilds ON id = guild WHERE member = ?")) {
        lines.Guild(row.Text(0), static_cast<GuildRole>(row.Int(1)), row.Int(2) != 0);
    }
    return lines.Text();
}
