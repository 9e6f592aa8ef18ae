/*
 * Builds an event the game can work with from the server's record, and answers questions about its
 * prices, its time and the player's entries. UpdateWithServerData takes the parts in turn and
 * gives up at the first unusable one, leaving the event invalid. The entries aren't kept here:
 * each question about them asks TimedEventsDataStore anew, and their number decides which price
 * comes next. Goods come from StoreManager, so an event that sells some can be built only once the
 * catalogue is there.
 */
#include "game/meta/events/model/data/timed_event_instance.h"

#include <algorithm>
#include <chrono>
#include <iterator>
#include <ratio>
#include <utility>

#include "game/appflow/downloads/deck_bundles.h"
#include "game/core/utilities/saturated.h"
#include "game/meta/events/model/data/timed_events_data_store.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/online/requests/server_time.h"
#include "game/player/model/currencies.h"

namespace {

// Both limits are inclusive, and IsSound refuses a ladder beyond them as a whole; it doesn't trim
// it.
constexpr int c_mostRungs = 1000;
constexpr int c_mostLives = 100;

std::vector<PlayerEventRecordPtr> EntriesOf(const TimedEventInstance& event) {
    const engine::Ref<TimedEventsDataStore> store = TimedEventsDataStore::Instance();
    std::vector<PlayerEventRecordPtr> entries;
    // Without good data the list is empty, so callers see an event that the player never entered.
    if (!store || !store->HasGoodData()) return entries;
    std::ranges::copy_if(store->PlayerEntries(), std::back_inserter(entries), [&](const PlayerEventRecordPtr& entry) {
        return entry->EventInstanceId == event.EventInstanceID;
    });
    return entries;
}

UICostPtr CostOf(const ServerCost& cost) {
    // A negative amount gives null, which EntryConfigOf looks for among the prices and refuses.
    return cost.Amount() >= 0 ? UICost::FromKVP(cost.CurrencyName(), cost.Amount()) : nullptr;
}

// None when one of its prices can't be paid.
std::optional<TimedEventEntryConfig> EntryConfigOf(const TimedEventInstance_Server::EntryConfig& entry) {
    using Mode = TimedEventEntryConfig::CostMode;
    TimedEventEntryConfig config;
    config.EntryCostMode = Mode::NoCosts;
    if (!entry.cost) return config;
    // A fixed price wins over varying ones sent along with it, and the list then has just that
    // one.
    config.EntryCostMode = entry.cost->fixedCost ? Mode::Fixed : Mode::Varying;
    config.FreeEntriesPerEventInstance = entry.freeEntries.numberPerEvent;
    config.MaxLadderCompletions = entry.maxLadderCompletions;
    if (entry.cost->fixedCost) {
        config.EntryCosts = {CostOf(*entry.cost->fixedCost)};
    } else {
        // The order must stay as sent, since NextEntryCostOrNull uses the number of paid entries
        // as the index.
        std::ranges::transform(entry.cost->varying, std::back_inserter(config.EntryCosts), CostOf);
    }
    // An empty list is refused too: the mode would say that entries cost something, with no price
    // to ask for.
    const bool canBePaid = !config.EntryCosts.empty() && std::ranges::count(config.EntryCosts, nullptr) == 0;
    return canBePaid ? std::optional(std::move(config)) : std::nullopt;
}

// None without the store's catalogue, which has the goods.
std::optional<ShardCollectionComponent> ShardsOf(const TimedEventInstance_Server::ShardCollection& received) {
    const std::optional<CurrencyType> currency = CurrencyHelper::Find(received.currency);
    const engine::Ref<StoreManager> store = StoreManager::Instance();
    // The catalogue is needed only if there are goods to look up; shards without goods pass before
    // it has loaded.
    if (!currency || (!received.virtualGoods.empty() && !store->HasStoreDefinitions())) return std::nullopt;
    ShardCollectionComponent shards{*currency, {}};
    for (const std::string& id : received.virtualGoods) {
        // An id the store doesn't know is left out, and the event goes on with the other goods.
        if (StoreItemPtr item = store->GetStoreItem(id)) shards.VirtualGoods.push_back(std::move(item));
    }
    return shards;
}

bool IsSound(const BattleLadderConfig& ladder) {
    return ladder.MaxWins >= 0 && ladder.MaxWins <= c_mostRungs && ladder.Lives >= 0 && ladder.Lives <= c_mostLives;
}

}  // namespace

// --- Prices

int TimedEventEntryConfig::RemainingFreeEntries() const {
    // Without a cost there is nothing to count, so the answer is the constant for endless free
    // entries.
    if (EntryCostMode != CostMode::Fixed && EntryCostMode != CostMode::Varying) return c_infiniteFreeEntries;
    const int previous = ParentEventInst ? ParentEventInst->GetPreviousEntryCount() : 0;
    // With 3 free entries and 5 made, 3 - 5 is below zero and becomes 0.
    return std::max(0, QM::SaturatedDifference(FreeEntriesPerEventInstance, previous));
}

UICostPtr TimedEventEntryConfig::NextEntryCostOrNull() const {
    if (NextEntryIsFree() || EntryCosts.empty()) return nullptr;
    const int previous = ParentEventInst ? ParentEventInst->GetPreviousEntryCount() : 0;
    const int paid = QM::SaturatedDifference(previous, FreeEntriesPerEventInstance);
    // The index is the number of entries already paid for, held within the list. With 2 free
    // entries and the prices 50 and 100, 2 earlier entries give index 0 and 50, 3 give 100, and 6
    // give 4, held to 1, so 100 again. A fixed price has one element, so it is always index 0.
    return EntryCosts[static_cast<std::size_t>(std::clamp(paid, 0, static_cast<int>(EntryCosts.size()) - 1))];
}

// --- Made of what the server sends

TimedEventInstancePtr TimedEventInstance::FromServerClass(const TimedEventInstance_Server& received) {
    auto event = std::make_shared<TimedEventInstance>();
    return event->UpdateWithServerData(received) ? event : nullptr;
}

bool TimedEventInstance::UpdateWithServerData(const TimedEventInstance_Server& received) {
    // Only the last line sets this again. A refused update may already have changed some parts, so
    // look at IsValid before using the others.
    IsValid = false;
    const TimedEventInstance_Server::Config& config = received.config;
    const auto start = QM::DateTimeHelper::ParseISOString(received.startDate);
    const auto close = QM::DateTimeHelper::ParseISOString(received.endDate);
    EventInstanceID = received.eventInstanceId;
    IsAborted = received.IsAborted();
    if (!start || !close || !config.ui || !TakeLook(*config.ui)) return false;
    StartTimeUTC = *start;
    CloseTimeUTC = *close;

    if (config.entry) {
        std::optional<TimedEventEntryConfig> entry = EntryConfigOf(*config.entry);
        if (!entry) return false;
        EntryConfig = std::move(*entry);
        // The prices depend on the entries made in this event, and the config finds them through
        // this pointer. The new config comes without it, so it has to be set after each
        // assignment. It points at this very object, so a copy of the event would still ask the
        // first one.
        EntryConfig.ParentEventInst = this;
    }
    // Must follow CloseTimeUTC, from which the end of the store changes is counted.
    TakeStoreChanges(config.store);

    if (config.shardCollection) {
        // An update that can't work out the shards, as while the catalogue is missing, keeps the
        // earlier ones. Only an event that never had any is refused.
        if (auto shards = ShardsOf(*config.shardCollection)) ShardCollection = std::move(shards);
        if (!ShardCollection) return false;
    }
    if (const auto& ladder = config.progression.battleLadder) {
        // Checked before it is stored, so an unsound ladder doesn't replace a good one.
        if (!IsSound(*ladder)) return false;
        BattleLadderProgression = ladder;
    }
    PresetDeck = config.presetDeckData;
    return IsValid = true;
}

// The type and its description must fit together: a generic look that brings only a banner
// description is refused. The description stored earlier is replaced only by one that fits.
bool TimedEventInstance::TakeLook(const UIConfig& look) {
    m_uiType = TimedEventUITypeOf(look.type).value_or(TimedEventUIType::Unknown);
    if (m_uiType == TimedEventUIType::Generic && look.genericConfig) m_genericUI = look.genericConfig;
    if (m_uiType == TimedEventUIType::Banner && look.bannerConfig) m_bannerUI = look.bannerConfig;
    return (m_uiType == TimedEventUIType::Generic && look.genericConfig) ||
           (m_uiType == TimedEventUIType::Banner && look.bannerConfig);
}

void TimedEventInstance::TakeStoreChanges(const TimedEventInstance_Server::StoreConfig& store) {
    constexpr float c_mostHours = 24 * 366;
    ControlledVirtualGoods = store.showDynamicStoreItems.virtualGoods;
    ReplacedVirtualGoods = store.replaceStoreIds.replacements;
    ShowTimerOnControlledVirtualGoods = store.showDynamicStoreItems.showExpiryTimer;
    // Hours may be fractions, so they are counted in float and turned into whole milliseconds
    // before the subtraction: 1.5 becomes 5,400,000. The clamp to 366 days either way keeps that
    // conversion in range.
    const std::chrono::duration<float, std::ratio<3600>> early(
        std::clamp(store.endEarly_hrs, -c_mostHours, c_mostHours));
    StopAffectingVirtualGoodsAtTime = CloseTimeUTC - std::chrono::duration_cast<std::chrono::milliseconds>(early);
}

TimedEventInstance::RunningState TimedEventInstance::CurrentRunningState() const {
    if (!ServerTime::IsServerTimeValid()) return RunningState::Unknown;
    // The closing moment itself already counts as ended.
    return ServerTime::UTCTimeNow() >= CloseTimeUTC ? RunningState::Ended : RunningState::Running;
}

// --- The player's entries

PlayerEventRecordPtr TimedEventInstance::GetPrimaryActiveEntry() const {
    const std::vector<PlayerEventRecordPtr> entries = EntriesOf(*this);
    // Takes the first active one in the store's order, also when concurrent entries are allowed
    // and several are active.
    const auto active = std::ranges::find_if(entries, &PlayerEventRecord::IsActive);
    return active != entries.end() ? *active : nullptr;
}

PlayerEventRecordPtr TimedEventInstance::GetMostRecentEntry() const {
    const std::vector<PlayerEventRecordPtr> entries = EntriesOf(*this);
    // Compares entry numbers and doesn't rely on the order of the list; with no entries the result
    // is null.
    const auto latest = std::ranges::max_element(entries, {}, &PlayerEventRecord::EntryNumber);
    return latest != entries.end() ? *latest : nullptr;
}

int TimedEventInstance::CountSuccessfulInactiveEntries() const {
    const auto hasReachedTheTop = [](const PlayerEventRecordPtr& entry) {
        const auto& ladder = entry->BattleLadderProgression;
        // Reaching the top isn't enough while the entry is active: it counts once it has been
        // finished or aborted.
        return !entry->IsActive() && ladder && ladder->CurrentWins() == ladder->MaxWins();
    };
    return static_cast<int>(std::ranges::count_if(EntriesOf(*this), hasReachedTheTop));
}

int TimedEventInstance::GetPreviousEntryCount() const {
    // Counts the entries whatever their state, so finished and aborted ones use up free entries
    // and move the price on as well.
    return static_cast<int>(EntriesOf(*this).size());
}

// --- What it gives and needs

std::optional<RewardItem> TimedEventInstance::GetFinalGachaRewardInLadder() const {
    if (!BattleLadderProgression) return std::nullopt;
    const std::vector<RewardItem> rewards = BattleLadderProgression->GetFinalRewards();
    const RewardItem* const chest = FindInstantChest(rewards);
    // The chest found is an element of the local list, so it is copied out before that list goes
    // away.
    return chest ? std::optional(*chest) : std::nullopt;
}

BundlesSet_QM TimedEventInstance::DataRequiredForEvent() const {
    // The set is put together on the first call and kept, so later calls only copy it.
    if (m_dataRequiredForEvent) return *m_dataRequiredForEvent;
    std::vector<std::string> unitIds;
    if (PresetDeck) {
        unitIds = PresetDeck->presetDeck.UnitIds();
        // The general is added to the units by hand, so that the set covers it too. Without a
        // preset deck the list stays empty.
        unitIds.push_back(PresetDeck->presetDeck.GeneralUnitId());
    }
    return m_dataRequiredForEvent.emplace(BundlesSet::FromDeck(unitIds));
}
