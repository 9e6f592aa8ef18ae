#pragma once

#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/appflow/bundles/bundles_set.h"
#include "game/core/text/date_time_helper.h"
#include "game/meta/events/model/data/event_records.h"
#include "game/meta/store/items/expirable.h"
#include "game/meta/store/model/catalogue/store_item.h"
#include "game/widgets/display/effects/generic_event_ui.h"

struct PlayerEventRecord;
struct TimedEventInstance;

// What it costs to enter an event. The first entries may be free.
struct TimedEventEntryConfig {
    enum class CostMode { Unknown, NoCosts, Fixed, Varying };
    bool IsKnown() const { return EntryCostMode != CostMode::Unknown; }  // else the server says nothing of entries
    static constexpr int c_infiniteFreeEntries = std::numeric_limits<int>::max();

    int RemainingFreeEntries() const;
    bool NextEntryIsFree() const { return RemainingFreeEntries() > 0; }
    UICostPtr NextEntryCostOrNull() const;  // none: it is free

    CostMode EntryCostMode = CostMode::Unknown;
    int FreeEntriesPerEventInstance = 0;
    int MaxLadderCompletions = 0;  // below 1: any number
    std::vector<UICostPtr> EntryCosts;
    const TimedEventInstance* ParentEventInst = nullptr;  // it counts the player's entries
};

// The event's own currency, and what the store sells for it.
struct ShardCollectionComponent {
    CurrencyType Currency = CurrencyType::UNKNOWN;
    std::vector<StoreItemPtr> VirtualGoods;
};

// One event, from its start to its close. Later answers change it in place, so that screens that hold it see them.
// Questions about the player's entries are answered by TimedEventsDataStore, and find none while that has no good data.
struct TimedEventInstance : IGenericEventUI, IExpirable {
    enum class RunningState { Unknown, Running, Ended };

    static std::shared_ptr<TimedEventInstance> FromServerClass(const TimedEventInstance_Server& received);
    bool UpdateWithServerData(const TimedEventInstance_Server& received);  // false: it can't be shown

    TimedEventUIType UIType() const override { return m_uiType; }
    const GenericEventUIConfig* GenericEventUIDescription() const override {
        return m_genericUI ? &*m_genericUI : nullptr;
    }
    const BannerEventUIConfig* BannerEventUIDescription() const { return m_bannerUI ? &*m_bannerUI : nullptr; }
    bool IsExpiryTimeKnownAndActive() const override { return true; }
    QM::DateTime ExpiryTimeUTC() const override { return CloseTimeUTC; }
    RunningState CurrentRunningState() const;  // unknown without the server's clock

    // --- The player's entries
    bool GetHasActiveEntry() const { return GetPrimaryActiveEntry() != nullptr; }
    std::shared_ptr<PlayerEventRecord> GetPrimaryActiveEntry() const;  // the one that ends last
    std::shared_ptr<PlayerEventRecord> GetMostRecentEntry() const;     // also one that is over
    int CountSuccessfulInactiveEntries() const;                        // that reached the ladder's top
    int GetPreviousEntryCount() const;

    // --- What it gives and needs
    const std::vector<StoreItemPtr>* LinkedVirtualGoods() const {
        return ShardCollection ? &ShardCollection->VirtualGoods : nullptr;
    }
    bool HasAnyLinkedVirtualGoods() const { return ShardCollection && !ShardCollection->VirtualGoods.empty(); }
    CurrencyType PrimaryEventEarnedCurrency() const {
        return ShardCollection ? ShardCollection->Currency : CurrencyType::softCurrency;
    }
    std::optional<RewardItem> GetFinalGachaRewardInLadder() const;  // the chest at its top
    bool HasFinalGachaInLadder() const { return GetFinalGachaRewardInLadder().has_value(); }
    BundlesSet_QM DataRequiredForEvent() const;  // for its own deck; empty without one

    bool IsValid = false;
    bool IsAborted = false;
    std::string EventInstanceID;
    QM::DateTime StartTimeUTC, CloseTimeUTC;
    TimedEventEntryConfig EntryConfig;
    std::optional<BattleLadderConfig> BattleLadderProgression;
    std::optional<ShardCollectionComponent> ShardCollection;
    std::optional<TimedEventInstance_Server::PresetDeckData> PresetDeck;  // none: the player's own

    // --- What it changes in the store until then
    std::vector<std::string> ControlledVirtualGoods;  // store ids
    std::vector<TimedEventInstance_Server::StoreConfig::ItemReplacement> ReplacedVirtualGoods;
    bool ShowTimerOnControlledVirtualGoods = false;
    QM::DateTime StopAffectingVirtualGoodsAtTime;

private:
    bool TakeLook(const UIConfig& look);
    void TakeStoreChanges(const TimedEventInstance_Server::StoreConfig& store);

    TimedEventUIType m_uiType = TimedEventUIType::Unknown;
    std::optional<GenericEventUIConfig> m_genericUI;
    std::optional<BannerEventUIConfig> m_bannerUI;
    mutable std::optional<BundlesSet_QM> m_dataRequiredForEvent;  // from the first question on
};
using TimedEventInstancePtr = std::shared_ptr<TimedEventInstance>;
