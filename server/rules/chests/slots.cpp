#include "server/rules/chests/slots.h"

#include <algorithm>
#include <cmath>

#include "server/play/feature.h"
#include "server/rules/adverts.h"
#include "server/rules/chests/claims.h"
#include "server/rules/quests.h"
#include "server/rules/store.h"
#include "server/rules/victory_rewards.h"

namespace server {

ChestSlots::ChestSlots(Turn& turn, const Player& player) : m_turn(turn), m_player(player) {
    for (const Row& row : turn.database.All(R"(SELECT slot, kind, tier, is_new, started_at, queued_at, adverts_watched,
                                                asked_for_advert FROM match_win_chests WHERE player = ?)",
                                            {player.Id()})) {
        const Chest chest{row.Text(1), static_cast<int>(row.Int(2))};
        if (KindOfChest(turn.data, chest.kind).IsNull()) continue;  // the game has no such chest any more
        m_slots.at(row.Int(0)) = {chest, row.Int(3) != 0, row.Int(4), row.Int(5), row.Int(6), row.Int(7) != 0};
    }
    StartQueued();
}

void ChestSlots::Save() {
    m_turn.database.Run("DELETE FROM match_win_chests WHERE player = ?", {m_player.Id()});
    for (int slot = 0; slot < kCount; ++slot) {
        if (!m_slots[slot]) continue;
        const SlottedChest& one = *m_slots[slot];
        m_turn.database.Run("INSERT INTO match_win_chests VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)",
                            {m_player.Id(), slot, one.chest.kind, one.chest.tier, int{one.isNew}, one.startedAt,
                             one.queuedAt, one.advertsWatched, int{one.askedForAdvert}});
    }
}

Json ChestSlots::ToJson() const {
    Json list = Json::Array();
    for (const std::optional<SlottedChest>& slot : m_slots) {
        if (!slot) {
            list.Add(Json::Object({{"gachaBoxType", ""}}));
            continue;
        }
        list.Add(Json::Object({{"gachaBoxType", slot->chest.kind},
                               {"visualDisplayId", KindOf(*slot)["visualDisplayId"].AsString()},
                               {"isNew", slot->isNew},
                               {"advertsWatched", slot->advertsWatched},
                               {"askedForAdvert", slot->askedForAdvert},
                               {"gachaGuaranteedContents", ContentsOf(m_turn.data, slot->chest)},
                               {"isUnlocking", slot->startedAt != 0},
                               {"unlockStartTime", slot->startedAt},
                               {"isQueued", slot->queuedAt != 0},
                               {"queuedTime", slot->queuedAt}}));
    }
    return list;
}

// --- Into the slots and out

constexpr auto IsFree = [](const auto& slot) { return !slot.has_value(); };

std::optional<int> ChestSlots::PutIntoFree(const Chest& chest) {
    const auto free = std::ranges::find_if(m_slots, IsFree);
    if (free == m_slots.end()) return std::nullopt;
    *free = {.chest = chest};
    Save();
    return static_cast<int>(free - m_slots.begin());
}

void ChestSlots::PutIntoFirst(const Chest& chest, ChestState state) {
    const auto free = std::ranges::find_if(m_slots, IsFree);
    if (free != m_slots.end()) {
        std::swap(*free, m_slots.front());
        m_slots.front() = {.chest = chest};
    }
    if (state == ChestState::Unlocked) End(*m_slots.front());
    Save();
}

Chest ChestSlots::TakeUnlocked(int64_t slot) {
    const SlottedChest taken = At(slot);
    if (taken.startedAt == 0 || TimeLeft(taken) > 0) throw No("CHEST_IS_LOCKED");
    m_slots[slot].reset();
    Save();
    return taken.chest;
}

// --- Time

// Of one that is only stored, the whole duration.
int64_t ChestSlots::TimeLeft(const SlottedChest& one) const {
    return one.startedAt == 0 ? Duration(one) : std::max<int64_t>(0, one.startedAt + Duration(one) - m_turn.now);
}

ChestSlots::SlottedChest* ChestSlots::Running() {
    const auto runs = [this](const auto& slot) { return slot && slot->startedAt != 0 && TimeLeft(*slot) > 0; };
    const auto found = std::ranges::find_if(m_slots, runs);
    return found == m_slots.end() ? nullptr : &**found;
}

void ChestSlots::StartQueued() {
    for (;;) {
        SlottedChest* next = nullptr;
        int64_t endOfLast = 0;
        for (std::optional<SlottedChest>& slot : m_slots) {
            if (!slot) continue;
            if (slot->queuedAt != 0 && (!next || slot->queuedAt < next->queuedAt)) next = &*slot;
            if (slot->startedAt != 0) endOfLast = std::max(endOfLast, slot->startedAt + Duration(*slot));
        }
        if (!next || endOfLast > m_turn.now) return;
        next->startedAt = std::max(endOfLast, next->queuedAt) - SavedByAdverts(*next, next->advertsWatched);
        next->queuedAt = 0;
        Save();
    }
}

void ChestSlots::StartUnlocking(int64_t slot) {
    SlottedChest& one = At(slot);
    if (one.startedAt != 0 || one.queuedAt != 0) throw No("CHEST_IS_UNLOCKING");
    if (!Running()) {
        one.startedAt = m_turn.now;
    } else if (HasSeasonPass(m_turn, m_player)) {
        one.queuedAt = m_turn.now;
    } else {
        throw No("ANOTHER_CHEST_IS_UNLOCKING");
    }
    Save();
}

void ChestSlots::End(SlottedChest& one) {
    if (one.startedAt == 0 || TimeLeft(one) > 0) one.startedAt = m_turn.now - Duration(one);
    one.queuedAt = 0;
}

void ChestSlots::EndRunning() {
    SlottedChest* const running = Running();
    if (!running) return;
    End(*running);
    Save();
    StartQueued();
}

// As clients reckon it, in single precision.
int64_t ChestSlots::PriceOf(const SlottedChest& one) const {
    const Json& settings = m_turn.data.Property("GachaSettings");
    const auto step = static_cast<float>(settings["rushTimeBucket"].AsInt() * 1000);
    const float steps = std::ceil(static_cast<float>(TimeLeft(one)) / step);
    return settings["rushCostPerTimeBucket"].AsInt() * static_cast<int64_t>(steps);
}

int64_t ChestSlots::Rush(int64_t slot, int64_t mostGems) {
    SlottedChest& one = At(slot);
    const int64_t price = PriceOf(one);
    if (price > mostGems) throw No("PRICE_IS_HIGHER");
    End(one);
    Save();
    StartQueued();
    return price;
}

int64_t ChestSlots::SavedByAdverts(const SlottedChest& one, int64_t adverts) const {
    const double share = KindOf(one)["advertReductionPercent"].AsDouble() * static_cast<double>(adverts);
    return static_cast<int64_t>(share * static_cast<double>(Duration(one)));
}

void ChestSlots::ShortenByAdvert(int64_t slot) {
    constexpr int64_t kLeastTimeLeft = 1200 * 1000;
    SlottedChest& one = At(slot);
    const bool isRunning = one.startedAt != 0 && TimeLeft(one) >= kLeastTimeLeft;
    const bool mayWatch = one.advertsWatched < KindOf(one)["maximumAdverts"].AsInt();
    if (!mayWatch || (!isRunning && one.queuedAt == 0)) throw No("NO_ADVERT_NOW");
    ++one.advertsWatched;
    if (isRunning) one.startedAt = std::max(one.startedAt - SavedByAdverts(one, 1), m_turn.now - Duration(one));
    Save();
    StartQueued();
}

// --- What the player has seen

void ChestSlots::MarkSeen(int64_t slot) {
    At(slot).isNew = false;
    Save();
}

void ChestSlots::MarkAskedForAdvert(int64_t slot) {
    At(slot).askedForAdvert = true;
    Save();
}

ChestSlots::SlottedChest& ChestSlots::At(int64_t slot) {
    if (slot < 0 || slot >= kCount || !m_slots[slot]) throw No("SLOT_IS_EMPTY");
    return *m_slots[slot];
}

Refusal ChestSlots::No(std::string_view code) const {
    Refusal refusal(code);
    refusal.scriptData["matchWinGachaBoxList"] = ToJson();
    return refusal;
}

// --- Requests

namespace {

Json ToldSlots(const ChestSlots& slots) {
    return Json::Object({{"matchWinGachaBoxList", slots.ToJson()}});
}

Json StartUnlocking(Call& call) {
    ChestSlots slots(call, call.player);
    slots.StartUnlocking(call.Int("slotIndex"));
    return ToldSlots(slots);
}

// The slots are up to date whenever they are read: this only tells them.
Json ProcessQueue(Call& call) {
    return ToldSlots(ChestSlots(call, call.player));
}

Json Rush(Call& call) {
    ChestSlots slots(call, call.player);
    int64_t price = 0;
    if (call.Int("isAdvert") == 0) {
        price = slots.Rush(call.Int("slotIndex"), call.Int("hardCurrencyProvided"));
        call.player.Spend(kHardCurrency, price);
    } else if (AdvertsPay(call)) {
        slots.ShortenByAdvert(call.Int("slotIndex"));
    } else {
        throw Refusal("ADVERTS_PAY_NOTHING");
    }
    Json answer = ToldSlots(slots);
    const Json& hurried = answer["matchWinGachaBoxList"].At(static_cast<size_t>(call.Int("slotIndex")));
    const bool hadTimeLeft = price > 0 || call.Int("isAdvert") != 0;
    if (hadTimeLeft) CountDeed(call, call.player, deeds::kCometHurried, 1, hurried["gachaBoxType"].AsString());
    answer["currencyConsumed"] = price;
    answer["currencyShortCode"] = kHardCurrency;
    return answer;
}

Json MarkSeen(Call& call) {
    ChestSlots(call, call.player).MarkSeen(call.Int("slotIndex"));
    return {};
}

Json MarkAskedForAdvert(Call& call) {
    ChestSlots(call, call.player).MarkAskedForAdvert(call.Int("slotIndex"));
    return {};
}

Json EndRunning(Call& call) {
    ChestSlots slots(call, call.player);
    slots.EndRunning();
    EndVictoryCooldown(call, call.player);
    Json answer = ToldSlots(slots);
    answer["victoryRewardsProgress"] = VictoryRewardsSlots(call, call.player);
    return answer;
}

Json OpenFromSlot(Call& call) {
    return OpenClaimed(call, call.player, ChestSlots(call, call.player).TakeUnlocked(call.Int("slotIndex")));
}

}  // namespace

void EmptyMatchWinSlots(Turn& turn, const Player& player) {
    turn.database.Run("DELETE FROM match_win_chests WHERE player = ?", {player.Id()});
}

Feature ChestSlotsFeature() {
    AnswerClaims("MatchWin", OpenFromSlot);
    const Attribute slot = Attribute::Int("slotIndex", 0, ChestSlots::kCount - 1);
    return {
        .name = "chest slots",
        .rules = {{"Gacha_StartMatchWinBoxUnlock", {slot}, StartUnlocking},
                  {"Gacha_ProcessQueuedMatchWinBox", {}, ProcessQueue},
                  {"Gacha_RushMatchWinBox",
                   {slot, Attribute::Int("hardCurrencyProvided", 0, INT32_MAX), Attribute::Flag("isAdvert")},
                   Rush},
                  {"Gacha_MarkNewMatchWinBoxSeen", {slot}, MarkSeen},
                  {"Advert_MatchWinBoxHasAsked", {slot}, MarkAskedForAdvert},
                  {"DEV_SpeedUpComets", {}, EndRunning, Rule::Access::Development}},
        .tables = {R"(CREATE TABLE match_win_chests (player TEXT, slot INTEGER, kind TEXT, tier INTEGER, is_new INTEGER,
                       started_at INTEGER, queued_at INTEGER, adverts_watched INTEGER, asked_for_advert INTEGER,
                       PRIMARY KEY (player, slot)))"},
    };
}

}  // namespace server
