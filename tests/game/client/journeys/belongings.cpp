/*
 * Writes down what a player owns as text, one line for each thing, once from the client's own
 * stores and once from the server's database. Both sides hand their values to the same Lines,
 * which fixes the wording, leaves out zeros and sorts, so the texts are equal when the belongings
 * are. Whoever adds a kind of belonging has to add it on both sides, under the same label and with
 * the same meaning of its numbers. The client's side reads the current player and providers, so
 * they must be loaded first; the server's side needs the database, a player id and the seasons
 * data file.
 */
#include "tests/game/client/journeys/belongings.h"

#include <iterator>
#include <set>

#include "engine/content/content.h"
#include "game/core/text/date_time_helper.h"
#include "game/meta/events/model/data/timed_events_data_store.h"
#include "game/meta/progression/model/seasons/seasons_provider.h"
#include "game/meta/progression/model/track/rewards.h"
#include "game/meta/quests/model/achievements/achievements_provider.h"
#include "game/meta/quests/model/gifts/daily_login_rewards_provider.h"
#include "game/meta/quests/model/quests/quests_provider.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/deals/daily_deals_provider.h"
#include "game/player/model/player_manager.h"
#include "game/social/model/donations/card_donation_helper.h"
#include "game/social/model/players/social_data_store.h"
#include "server/data/day.h"
#include "server/data/game_data.h"
#include "server/store/database.h"
#include "services/json.h"

namespace {

// In the order of the alphabet, whatever the order of their source.
class Lines {
public:
    // Zero is left out because one side may list a thing at zero where the other has no record of
    // it at all, such as a currency the player hasn't had.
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
    void Comet(std::int64_t slot, const std::string& kind, bool isUnlocking, bool isQueued) {
        Words("comet " + std::to_string(slot), kind + (isUnlocking ? ", begun" : "") + (isQueued ? ", queued" : ""));
    }
    void Quest(const std::string& slot, const std::string& id, std::int64_t score, bool isClaimed) {
        Words("quest " + slot, id + ", " + std::to_string(score) + (isClaimed ? ", claimed" : ""));
    }
    // A slot without points is left out whole, for the same reason as a zero in Number, even if it
    // is marked as claimed.
    void VictoryReward(std::int64_t slot, std::int64_t points, bool isClaimed, bool isOfPassClaimed) {
        if (points == 0) return;
        Words("victory reward " + std::to_string(slot), std::to_string(points) + " points" +
                                                            (isClaimed ? ", claimed" : "") +
                                                            (isOfPassClaimed ? ", with the pass" : ""));
    }
    void Guild(const std::string& name, GuildRole role, bool isPrivate) {
        Words("guild " + name, std::string(engine::EnumName(role)) + (isPrivate ? ", private" : ""));
    }
    // Number("won", 3) becomes "won: 3" and a line break. The break lets a search for ": 1\n" pass
    // over a count of 12.
    void Words(const std::string& what, const std::string& words) { m_lines.insert(what + ": " + words + "\n"); }

    std::string Text() const {
        std::string text;
        for (const std::string& line : m_lines) text += line;
        return text;
    }

private:
    // Sorted by characters, so "comet 10" would come before "comet 2", which does no harm as both
    // sides sort alike. Equal lines fall into one, so a thing listed twice under one label shows
    // only once.
    std::set<std::string> m_lines;
};

void AddChestsAndQuests(Lines& lines, const PlayerInventory& inventory) {
    int slot = 0;
    // Empty places are null but still counted: with comets in the first and third place, the
    // second comet is "comet 2", as in the server's slot column.
    for (const MatchWinGachaBox* const comet : inventory.GetMatchWinGachaBoxList()) {
        if (comet) lines.Comet(slot, comet->gachaBoxType, comet->isUnlocking, comet->isQueued);
        ++slot;
    }
    lines.Number("free comets", inventory.GetPeriodicCometCount());
    for (const Quest& quest : QuestsProvider::Instance()->CurrentQuests()) {
        if (quest.IsOverall()) continue;  // only counts the others
        lines.Quest(quest.slot, quest.questId, quest.currentScore, quest.claimed);
    }
}

// Achievements, their chapters and the rewards of both tracks share the label "claimed", so only
// the id tells them apart. The server's side collects the same ids from several tables.
void AddClaims(Lines& lines, const PlayerData& player) {
    const DailyLoginRewardsProvider& gifts = *DailyLoginRewardsProvider::Instance();
    lines.Number("gifts of the day", gifts.TotalRewardsClaimed());
    lines.Number("days in a row", gifts.RewardsStreak());
    for (const AchievementTier& chapter : AchievementsProvider::Instance()->AchievementTiers()) {
        if (chapter.claimed) lines.Words("claimed", chapter.tierId);
        for (const Quest& achievement : chapter.achievements) {
            lines.Number("achievement " + achievement.questId, achievement.currentScore);
            if (achievement.claimed) lines.Words("claimed", achievement.questId);
        }
    }
    // On the server these are the track claims with season 0; those of the current season follow
    // below.
    for (const auto& reward : RovorodRewardsProgressProvider::Instance()->PlayerRovorodRewardsProgressData()) {
        if (reward.claimed) lines.Words("claimed", reward.rewardId);
    }
    // Without a season entry there is nothing to list for the season.
    if (const SeasonEntryRecord* const season = SeasonsProvider::Instance()->CurrentSeasonEntry()) {
        for (const auto& reward : season->state.claimedRewards) lines.Words("claimed", reward.rewardId);
    }
    int slot = 0;
    for (const VictoryRewardsSlot& reward : player.VictoryRewardsSlots()) {
        // The slot is the position in the list, counted from 0, and has to agree with the slot
        // column of victory_slots.
        lines.VictoryReward(slot++, reward.progress, reward.attachedFreeRewardClaimed, reward.attachedVipRewardClaimed);
    }
}

// Takes milliseconds and counts seasons from 1. If a season had 30 days, a time 45 days after the
// first midnight would give 45 / 30 = 1, plus 1, so season 2.
std::int64_t SeasonAt(std::int64_t time) {
    const services::Json seasons = server::ReadDataFile(engine::Content::DefaultFolder(), "seasons");
    const std::int64_t begin = server::MidnightOf(seasons["firstDay"].AsString()).value();
    return (time - begin) / (seasons["days"].AsInt() * server::kMillisecondsADay) + 1;
}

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
    // Goes through all members of the enum but skips those without a currency string. The label is
    // the member's name, which must be the text in the server's balances table.
    for (const engine::EnumMember& member : EnumTableOf(CurrencyType()).members) {
        const auto currency = static_cast<CurrencyType>(member.number);
        if (!CurrencyHelper::GetStringFromCurrencyType(currency).empty()) {
            lines.Number(std::string(member.name), player.GetApparentCurrencyCount(currency));
        }
    }
    // The sort mode makes no difference to the result, since Lines sorts again.
    for (const std::string& unitId : player.GetOwnedUnits(nullptr, CardSortMode::Tier)) {
        const PlayerData::InventoryItem card = player.GetUnitOrDefault(unitId);
        lines.Card(unitId, card.level, card.levelProgress);
    }
    // A deck has no zero to leave out, so each place gives a line, and the server needs a row for
    // each as well. The order of the units counts, as they are joined just as they come.
    for (int index = 0; index < PlayerData::MaxEquippedDecks; ++index) {
        const DeckData& deck = player.GetDeckAtIndex(index);
        lines.Deck(index, deck.GeneralUnitId(), deck.UnitIds());
    }
    for (const StoreItemPtr& item : StoreManager::Instance()->StoreItems()) {
        lines.Number("bought " + item->StoreId(), item->PurchasedCount());
    }
    // Shares the label with the store's items. The reference, such as deal1, must equal the slot
    // in the server's daily_deals.
    for (const DailyDeal& deal : DailyDealsProvider::Instance()->Deals()) {
        lines.Number("bought " + deal.dealReference, deal.alreadyBought);
    }
    for (const PlayerEventRecordPtr& entry : TimedEventsDataStore::Instance()->PlayerEntries()) {
        if (entry->IsFinalized) continue;  // the server forgets those of events that are over
        const BattleLadderEventProgress& way = *entry->BattleLadderProgression;
        // The entry's id has to read like the server's event and number joined by an underscore.
        lines.EventEntry(entry->UniqueEntryId(), way.CurrentWins(), way.CurrentLosses(), way.PurchasedLives(),
                         std::ssize(way.ClaimedRewards()));
    }
    // A null guild means the player is in none, and no line is written.
    if (const GuildPtr& guild = SocialDataStore::Instance()->CurrentGuild()) {
        lines.Guild(guild->Profile()->GuildDisplayName(), SocialDataStore::Instance()->GetLocalPlayerGuildRole(),
                    guild->IsPrivate());
    }
    if (const auto end = CardDonationHelper::GetCardRequestBlockData().endTime)
        lines.Number("asked for cards until", QM::DateTimeHelper::ToUnixTime_Milliseconds(*end));
    AddChestsAndQuests(lines, *player.Inventory());
    AddClaims(lines, player);
    return lines.Text();
}

std::string BelongingsOnTheServer(const std::filesystem::path& database, const std::string& playerId) {
    server::Database records(database);
    // Binds the player's id as the only parameter. A query that needs the id more than once writes
    // ?1, as each plain ? would be a parameter of its own. Those that need the season too call All
    // directly.
    const auto rows = [&](server::Sql query) { return records.All(query, {playerId}); };
    Lines lines;
    for (const server::Row& row : rows(R"(SELECT has_name, display_name, level, xp, rank_points, won, lost,
                                          selected_deck FROM players WHERE id = ?)")) {
        if (row.Int(0)) lines.Words("name", row.Text(1));
        // The labels follow the order of the SELECT from its third column: level is column 2 and
        // the equipped deck column 7. A new column must go into both lists at the same place.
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
        // The units are stored as a JSON array in a text column, and are unpacked to be joined in
        // the same way as the client's.
        const services::Json stored = services::Json::Parse(row.Text(2)).value();
        std::vector<std::string> units;
        for (const services::Json& unit : stored.Items()) units.push_back(unit.AsString());
        lines.Deck(row.Int(0), row.Text(1), units);
    }
    for (const server::Row& row : rows(R"(SELECT good, count FROM purchases WHERE player = ?1 UNION ALL
                                          SELECT slot, bought FROM daily_deals WHERE player = ?1)")) {
        lines.Number("bought " + row.Text(0), row.Int(1));
    }
    // The number 2 of an event gives an id that ends in "_2". Claims are counted in a subquery, so
    // an entry without any stays in the result with 0.
    for (const server::Row& row : rows(R"(SELECT event || '_' || number, wins, losses, bought_lives,
                                          (SELECT COUNT(*) FROM event_claims WHERE entry = id)
                                          FROM event_entries WHERE player = ? AND finalized = 0)")) {
        lines.EventEntry(row.Text(0), row.Int(1), row.Int(2), row.Int(3), row.Int(4));
    }
    for (const server::Row& row :
         rows("SELECT name, role, is_private FROM guild_members JOIN guilds ON id = guild WHERE member = ?")) {
        // The role is stored as a number and cast straight to the enum, so giving the members of
        // GuildRole other numbers would change what stored rows mean.
        lines.Guild(row.Text(0), static_cast<GuildRole>(row.Int(1)), row.Int(2) != 0);
    }
    // Uses the latest time the server has recorded, not the clock of this process, which the tests
    // may turn. The waits and the season below are judged by it.
    const std::int64_t now = records.First("SELECT latest FROM server_time")->Int(0), season = SeasonAt(now);
    for (const server::Row& row : rows("SELECT ends_at FROM request_waits WHERE player = ?")) {
        // The row of a wait that has ended may still be there, and counts as no wait.
        if (row.Int(0) > now) lines.Number("asked for cards until", row.Int(0));
    }
    // Only whether the two times are zero is used, as the client's side gives just begun or queued
    // and no moment.
    for (const server::Row& row : rows(R"(SELECT slot, kind, started_at, queued_at FROM match_win_chests
                                          WHERE player = ?)"))
        lines.Comet(row.Int(0), row.Text(1), row.Int(2) != 0, row.Int(3) != 0);
    for (const server::Row& row : rows("SELECT waiting FROM free_chests WHERE player = ?"))
        lines.Number("free comets", row.Int(0));
    // Slots 0 to 2 become daily1 to daily3, and slot 3 becomes journey1, the names that the
    // client's quests carry in their slot. The id is taken out of the stored JSON.
    for (const server::Row& row : rows(R"(SELECT iif(slot < 3, 'daily' || (slot + 1), 'journey' || (slot - 2)),
                                          quest ->> '$.record.questId', score, claimed FROM quests WHERE player = ?)"))
        lines.Quest(row.Text(0), row.Text(1), row.Int(2), row.Int(3) != 0);
    for (const server::Row& row : rows("SELECT claims, days FROM login_streaks WHERE player = ?")) {
        lines.Number("gifts of the day", row.Int(0));
        lines.Number("days in a row", row.Int(1));
    }
    // The client lists its achievements with a score of 0 as well, and Number drops them on both
    // sides.
    for (const server::Row& row : rows("SELECT id, score FROM achievements WHERE player = ?"))
        lines.Number("achievement " + row.Text(0), row.Int(1));
    // Season 0 marks claims outside the seasons. SeasonAt gives 1 for the first season, so the
    // next query adds others.
    for (const server::Row& row : rows(R"(SELECT id FROM achievements WHERE player = ?1 AND claimed UNION ALL
                                          SELECT chapter FROM claimed_chapters WHERE player = ?1 UNION ALL
                                          SELECT reward FROM track_claims WHERE player = ?1 AND season = 0)"))
        lines.Words("claimed", row.Text(0));
    for (const server::Row& row :
         records.All("SELECT reward FROM track_claims WHERE player = ? AND season = ?", {playerId, season}))
        lines.Words("claimed", row.Text(0));
    // Slots of earlier seasons may still have rows, so only the current season is compared with
    // what the client shows.
    for (const server::Row& row : records.All(R"(SELECT slot, progress, free_claimed, pass_claimed FROM victory_slots
                                                 WHERE player = ? AND season = ?)",
                                              {playerId, season}))
        lines.VictoryReward(row.Int(0), row.Int(1), row.Int(2) != 0, row.Int(3) != 0);
    return lines.Text();
}
