#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "game/core/messages/listening.h"
#include "game/meta/events/model/data/player_event_record.h"
#include "game/ui/text/data_binding.h"

// Offers a timed event to the bindings of a panel: its texts, its rewards, and what the player can do in it.
class TimedEventView : public DataBindingView {
public:
    static void Describe(engine::TypeBuilder<TimedEventView>& type);

    const TimedEventInstancePtr& ActiveEvent() const { return m_activeEvent; }
    void SetActiveEvent(const TimedEventInstancePtr& event);

    // --- Of the event; without one there is nothing
    PlayerEventRecordPtr PrimaryPlayerEventRecord() const;
    const TimedEventInstance_Server::PresetDeckData* PresetDeckData() const;
    StoreItemPtr PrimaryLinkedVirtualGood() const { return LinkedVirtualGood(0); }
    StoreItemPtr SecondaryLinkedVirtualGood() const { return LinkedVirtualGood(1); }
    std::optional<CurrencyType> PrimaryEventEarnedCurrency() const;
    std::optional<RewardItem> FinalGachaReward() const;
    std::vector<RewardItem> FinalRewards() const;
    std::vector<RewardItem> NextRewardsExcludingFinal() const;

    // --- What the player can do
    bool EnrollPermitted() const;
    std::string EnrollButtonText() const;
    std::string PurchaseLifeText() const;
    bool MatchmakingPermitted() const;
    bool HasNothingToClaim() const;  // neither a rung nor the comet
    int RemainingFreeEntries() const;
    bool NextEntryIsFree() const { return RemainingFreeEntries() > 0; }
    bool IsEntered() const { return PrimaryPlayerEventRecord() != nullptr; }

    void OnEnabled() override;
    void OnDisabled() override { m_listening.Stop(); }

private:
    std::string TextOfTheme(const char* slot) const;
    StoreItemPtr LinkedVirtualGood(std::size_t index) const;
    std::int64_t EndTime() const;  // Unix milliseconds
    int Wins() const;
    int RemainingLives() const;
    bool IsRunning() const;
    void OnTimedEventsRefreshed() { RefreshBindings(); }  // the event may have ended, or been called off
    void OnPlayerEntryUpdated(const PlayerEventRecordPtr& /*entry*/) { RefreshBindings(); }

    TimedEventInstancePtr m_activeEvent;
    QM::Listening m_listening;
};
