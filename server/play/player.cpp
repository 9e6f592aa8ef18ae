#include "server/play/player.h"

#include <algorithm>
#include <stdexcept>

#include "server/play/feature.h"

namespace server {
namespace {

OwnedCard CardOfRow(const Row& row) {
    return {row.Text(0), static_cast<int>(row.Int(1)), static_cast<int>(row.Int(2)), row.Int(3) != 0};
}

}  // namespace

std::vector<Sql> Player::Tables() {
    return {
        R"(CREATE TABLE players (id TEXT PRIMARY KEY, display_name TEXT NOT NULL, has_name INTEGER DEFAULT 0,
            xp INTEGER DEFAULT 0, level INTEGER DEFAULT 1, rank_points INTEGER DEFAULT 0, tier INTEGER DEFAULT 1,
            highest_rank_points INTEGER DEFAULT 0, highest_tier INTEGER DEFAULT 1, won INTEGER DEFAULT 0,
            lost INTEGER DEFAULT 0, tied INTEGER DEFAULT 0, win_streak INTEGER DEFAULT 0, lose_streak INTEGER DEFAULT 0,
            desyncs INTEGER DEFAULT 0, disconnects INTEGER DEFAULT 0, selected_deck INTEGER DEFAULT 0))",
        R"(CREATE TABLE balances (player TEXT, currency TEXT, amount INTEGER CHECK (amount >= 0),
            PRIMARY KEY (player, currency)))",
        R"(CREATE TABLE cards (player TEXT, unit TEXT, level INTEGER, copies INTEGER CHECK (copies >= 0),
            is_new INTEGER, PRIMARY KEY (player, unit)))",
        "CREATE TABLE decks (player TEXT, slot INTEGER, general TEXT, units TEXT, PRIMARY KEY (player, slot))",
        R"(CREATE TABLE pending_rewards (player TEXT, entry_type TEXT, currency TEXT, amount INTEGER,
            PRIMARY KEY (player, entry_type, currency)))",
        "CREATE TABLE tracked_answers (player TEXT, id TEXT, answer TEXT, PRIMARY KEY (player, id))",
        // When the ladder moved up, to leave room for the training below it.
        "UPDATE players SET rank_points = rank_points + 200, highest_rank_points = highest_rank_points + 200",
    };
}

Json OwnedCard::ToJson() const {
    return Json::Object({{"unitId", unitId}, {"level", level}, {"levelProgress", copies}, {"isNewCard", isNew}});
}

Player Player::Create(Turn& turn, std::string_view displayName) {
    Player player(turn, NewId());
    turn.database.Run("INSERT INTO players (id, display_name, rank_points, highest_rank_points) VALUES (?, ?, ?3, ?3)",
                      {player.Id(), displayName, turn.data.Tier(1)["rankPointsMin"].AsInt()});
    for (const Feature& feature : Features()) {
        if (feature.onNewPlayer) feature.onNewPlayer(turn, player);
    }
    return player;
}

Profile Player::Load() const {
    std::optional<Profile> profile = Find(m_turn, m_id);
    if (!profile) throw std::runtime_error("no player " + m_id);
    return *std::move(profile);
}

std::optional<Profile> Player::Find(const Turn& turn, std::string_view id) {
    const std::optional<Row> row = turn.database.First(
        R"(SELECT display_name, has_name, xp, level, rank_points, tier, highest_rank_points, highest_tier, won, lost,
            tied, win_streak, lose_streak, desyncs, disconnects, selected_deck FROM players WHERE id = ?)",
        {id});
    if (!row) return std::nullopt;
    const auto at = [&](size_t column) { return static_cast<int>(row->Int(column)); };
    const int tier = turn.data.TierFor(at(4), at(5));  // the ladder may have changed since
    return Profile{row->Text(0), at(1) != 0, at(2),  at(3),  at(4),  tier,   at(6),  std::max(at(7), tier),
                   at(8),        at(9),      at(10), at(11), at(12), at(13), at(14), at(15)};
}

bool Player::Exists(const Turn& turn, std::string_view id) {
    return turn.database.First("SELECT 1 FROM players WHERE id = ?", {id}).has_value();
}

void Player::Save(const Profile& p) {
    m_turn.database.Run(
        R"(UPDATE players SET display_name = ?, has_name = ?, xp = ?, level = ?, rank_points = ?, tier = ?,
            highest_rank_points = ?, highest_tier = ?, won = ?, lost = ?, tied = ?, win_streak = ?, lose_streak = ?,
            desyncs = ?, disconnects = ?, selected_deck = ? WHERE id = ?)",
        {p.displayName, int{p.hasName}, p.xp, p.level, p.rankPoints, p.tier, p.highestRankPoints, p.highestTier, p.won,
         p.lost, p.tied, p.winStreak, p.loseStreak, p.desyncs, p.disconnects, p.selectedDeck, m_id});
}

Json Player::PlayerData() const {
    Json currencies = Json::Object();
    for (const std::string_view currency : kMainCurrencies) currencies[currency] = 0;
    for (const Row& row : m_turn.database.All("SELECT currency, amount FROM balances WHERE player = ?", {m_id})) {
        currencies[row.Text(0)] = row.Int(1);
    }
    Json externalIds = Json::Object();
    for (const Row& row : m_turn.database.All("SELECT platform, id FROM social_ids WHERE player = ?", {m_id})) {
        externalIds[row.Text(0)] = row.Text(1);
    }
    const Profile profile = Load();
    return Json::Object({{"rankPoints", profile.rankPoints},
                         {"level", profile.level},
                         {"tier", profile.tier},
                         {"xp", profile.xp},
                         {"won", profile.won},
                         {"lost", profile.lost},
                         {"tied", profile.tied},
                         {"winStreak", profile.winStreak},
                         {"loseStreak", profile.loseStreak},
                         {"hasName", profile.hasName},
                         {"displayName", profile.displayName},
                         {"highestTier", profile.highestTier},
                         {"highestRankPoints", profile.highestRankPoints},
                         {"currencies", currencies},
                         {"externalIds", externalIds}});
}

int64_t Player::Balance(std::string_view currency) const {
    const std::optional<Row> row =
        m_turn.database.First("SELECT amount FROM balances WHERE player = ? AND currency = ?", {m_id, currency});
    return row ? row->Int(0) : 0;
}

void Player::Grant(std::string_view currency, int64_t amount) {
    if (amount < 0 || !IsCurrency(currency)) throw std::logic_error("can't grant this of " + std::string(currency));
    m_turn.database.Run("INSERT INTO balances VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET amount = amount + ?3",
                        {m_id, currency, amount});
}

void Player::Spend(std::string_view currency, int64_t amount) {
    if (amount < 0 || Balance(currency) < amount) throw Refusal("NOT_ENOUGH_CURRENCY");
    m_turn.database.Run("UPDATE balances SET amount = amount - ? WHERE player = ? AND currency = ?",
                        {amount, m_id, currency});
}

void Player::GrantCards(const CardDefinition& card, int copies) {
    const int64_t firstLevel = m_turn.data.UpgradeTable(card)["minimumCardLevel"].AsInt();
    const bool isNew = !FindCard(card.unitId);
    m_turn.database.Run("INSERT INTO cards VALUES (?, ?, ?, ?, 1) ON CONFLICT DO UPDATE SET copies = copies + ?4",
                        {m_id, card.unitId, firstLevel, copies});
    for (const Feature& feature : Features()) {
        if (isNew && feature.onNewCard) feature.onNewCard(m_turn, *this, card);
    }
}

void Player::SpendCardsOnLevel(std::string_view unitId, int copies) {
    const int changed = m_turn.database.Run(
        "UPDATE cards SET level = level + 1, copies = copies - ?1 WHERE player = ? AND unit = ? AND copies >= ?1",
        {copies, m_id, unitId});
    if (changed == 0) throw Refusal("NOT_ENOUGH_CARDS");
}

void Player::TakeCards(std::string_view unitId, int copies) {
    const int changed = m_turn.database.Run(
        "UPDATE cards SET copies = copies - ?1 WHERE player = ? AND unit = ? AND copies >= ?1", {copies, m_id, unitId});
    if (changed == 0) throw Refusal("NOT_ENOUGH_CARDS");
}

Json Player::GrantXp(int64_t xp) {
    Profile profile = Load();
    const int levelBefore = profile.level;
    profile.xp = static_cast<int>(std::min(profile.xp + xp, DataCheck::kLargest));
    profile.level = std::max(levelBefore, m_turn.data.LevelForXp(profile.xp));
    Save(profile);
    if (profile.level == levelBefore) return {};

    Json paid = Json::Object();
    for (const std::string_view currency : kMainCurrencies) paid[currency] = 0;
    const Json& levels = m_turn.data.Property("PlayerLevels")["levels"];
    for (int level = levelBefore + 1; level <= profile.level; ++level) {
        for (const Json& reward : levels.At(level - 1)["currencyReward"].Items()) {
            const std::string& currency = reward["currency"].AsString();
            Grant(currency, reward["quantity"].AsInt());
            paid[currency] = paid.Get(currency).AsInt() + reward["quantity"].AsInt();
        }
    }
    return Json::Object({{"previousLevel", levelBefore}, {"newLevel", profile.level}, {"currencyReward", paid}});
}

void Player::SetRankPoints(int64_t rankPoints) {
    Profile profile = Load();
    // Who has reached the ladder never falls from it; below it is the training.
    const int64_t least = std::min<int64_t>(profile.rankPoints, m_turn.data.Tier(1)["rankPointsMin"].AsInt());
    profile.rankPoints = static_cast<int>(std::clamp<int64_t>(rankPoints, least, m_turn.data.MaxRankPoints()));
    profile.tier = m_turn.data.TierFor(profile.rankPoints, profile.tier);
    profile.highestRankPoints = std::max(profile.highestRankPoints, profile.rankPoints);
    profile.highestTier = std::max(profile.highestTier, profile.tier);
    Save(profile);
    for (const Feature& feature : Features()) {
        if (feature.onRankChanged) feature.onRankChanged(m_turn, *this);
    }
}

std::vector<OwnedCard> Player::Cards() const {
    std::vector<OwnedCard> cards;
    for (const Row& row :
         m_turn.database.All("SELECT unit, level, copies, is_new FROM cards WHERE player = ? ORDER BY rowid", {m_id})) {
        if (m_turn.data.FindCard(row.Text(0))) cards.push_back(CardOfRow(row));
    }
    return cards;
}

std::optional<OwnedCard> Player::FindCard(std::string_view unitId) const {
    if (!m_turn.data.FindCard(unitId)) return std::nullopt;
    const std::optional<Row> row = m_turn.database.First(
        "SELECT unit, level, copies, is_new FROM cards WHERE player = ? AND unit = ?", {m_id, unitId});
    return row ? std::optional(CardOfRow(*row)) : std::nullopt;
}

bool Player::HasAtHighestLevel(const CardDefinition& card) const {
    const std::optional<OwnedCard> owned = FindCard(card.unitId);
    return owned && m_turn.data.UpgradeTable(card)["cardLevel"].At(static_cast<size_t>(owned->level - 1)).IsNull();
}

void Player::MarkSeen(std::string_view unitId) {
    m_turn.database.Run("UPDATE cards SET is_new = 0 WHERE player = ? AND unit = ? AND is_new", {m_id, unitId});
}

Json Player::Inventory() const {
    Json units = Json::Array();
    for (const OwnedCard& card : Cards()) units.Add(card.ToJson());
    Json inventory = Json::Object({{"unitList", units}});
    for (const Feature& feature : Features()) {
        if (feature.addToInventory) feature.addToInventory(m_turn, *this, inventory);
    }
    return inventory;
}

Json Player::Deck(int index) const {
    const auto entry = [](const OwnedCard& card) {
        return Json::Object({{"unitId", card.unitId}, {"unitLevel", card.level}});
    };
    Json deck = Json::Object({{"general", nullptr}, {"units", Json::Array()}});
    const std::optional<Row> row =
        m_turn.database.First("SELECT general, units FROM decks WHERE player = ? AND slot = ?", {m_id, index});
    if (!row) return deck;
    if (const auto general = FindCard(row->Text(0))) deck["general"] = entry(*general);
    const Json unitIds = Json::Parse(row->Text(1)).value();
    for (const Json& unitId : unitIds.Items()) {
        if (const auto card = FindCard(unitId.AsString())) deck["units"].Add(entry(*card));
    }
    return deck;
}

bool Player::HasFullDeck() const {
    const Json deck = EquippedDeck();
    return deck["general"].IsObject() && deck["units"].Size() == kDeckSize;
}

void Player::SetDeck(int index, std::string_view general, const Json& unitIds) {
    // Clients send decks whose cards have risen, too: what is the same costs no write.
    m_turn.database.Run(R"(INSERT INTO decks VALUES (?, ?, ?, ?) ON CONFLICT DO UPDATE
                            SET general = excluded.general, units = excluded.units
                            WHERE general <> excluded.general OR units <> excluded.units)",
                        {m_id, index, general, unitIds.ToText()});
}

void Player::HoldReward(std::string_view entryType, std::string_view currency, int64_t amount) {
    m_turn.database.Run(
        "INSERT INTO pending_rewards VALUES (?, ?, ?, ?) ON CONFLICT DO UPDATE SET amount = amount + ?4",
        {m_id, entryType, currency, amount});
}

void Player::Track(std::string_view prefix, Json& answer) {
    const std::string id = std::string(prefix) + "|" + NewId();
    answer["trackedResponseId"] = id;
    const Json kept = prefix == "store" ? Json::Object({{"scriptData", answer}}) : answer;
    m_turn.database.Run("INSERT INTO tracked_answers VALUES (?, ?, ?)", {m_id, id, kept.ToText()});
}

}  // namespace server
