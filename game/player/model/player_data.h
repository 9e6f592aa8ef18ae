#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/core/utilities/saturated.h"
#include "game/platform/social_platform.h"
#include "game/player/catalogue/deck_data.h"
#include "game/player/model/cards/inventory.h"
#include "game/player/model/currencies.h"
#include "game/player/model/player_messages.h"
#include "game/player/model/rewards/level_up_info.h"
#include "game/player/model/rewards/told_holdings.h"
#include "game/player/model/rewards/victory_rewards_slot.h"
#include "game/player/model/surroundings.h"

struct MatchRewardsContainer;
struct PlayerDataResponse;

// All that the client knows of a player: profile, balances, decks and cards. Nothing of it is stored on the device, and
// every change is told on the bus. The signed-in one is PlayerManager's; whoever holds it keeps it, also after a
// logout.
class PlayerData : public std::enable_shared_from_this<PlayerData> {
public:
    PlayerData() = default;
    explicit PlayerData(const PlayerDataResponse& anotherPlayer);

    // --- Profile
    std::string DisplayName() const { return m_hasName ? m_displayName : PlaceholderDisplayName(); }
    static std::string PlaceholderDisplayName();
    bool HasName() const { return m_hasName; }
    int Level() const { return m_level; }
    int XP() const { return m_xp; }
    int Won() const { return m_won; }
    int Lost() const { return m_lost; }
    int Tied() const { return m_tied; }
    int Played() const { return QM::SaturatedSum(QM::SaturatedSum(m_won, m_lost), m_tied); }
    int WinStreak() const { return m_winStreak; }
    int LoseStreak() const { return m_loseStreak; }
    int OwnedUnitCount() const { return m_ownedUnitCount; }  // these two of other players only
    int NumIAPs() const { return m_numIAPs; }
    bool HasExternalID(SocialPlatform platform) const;
    bool HasLoadedFullPlayerData() const { return m_hasLoadedFullPlayerData; }

    // Absent keys keep their values, and what can't be read is skipped.
    void OnPlayerDataUpdateRecieved(const QM::QMDataObjectPtr& data);
    void OnPlayerLevelUpReceived(const services::Json& data);
    void OnPlayerLevelUp(const std::shared_ptr<LevelUpInfo>& levelUpInfo);  // its dialog pays the reward
    void GainXP(int delta);
    void SetPlayerLevel(int level) { m_level = level; }
    void SetDisplayName(std::string name);
    void SetHasLoadedFullPlayerData(bool loaded) { m_hasLoadedFullPlayerData = loaded; }

    // --- Rank. The plain ones leave out what is still to be shown.
    int RankPoints() const { return m_rankPoints; }
    int VisibleRankPoints() const { return QM::SaturatedDifference(m_rankPoints, m_pendingVisibleRankPointChange); }
    int PendingVisibleRankPointChange() const { return m_pendingVisibleRankPointChange; }
    int HighestRankPoints() const { return m_highestRankPoints; }
    int Tier() const { return QM::SaturatedDifference(m_tier, m_pendingTierChange); }
    int ActualTier() const { return m_tier; }
    int ActualTierIncludingWayfarer() const { return QM::SaturatedSum(m_tier, IsWayfarer() ? 1 : 0); }
    int PendingTierChange() const { return m_pendingTierChange; }
    int HighestTier() const { return m_highestTier; }
    bool IsNewTier() const { return m_isNewTier; }
    bool IsWayfarer() const;

    void SetPendingVisibleRankPointChange(int change) { m_pendingVisibleRankPointChange = change; }
    void SetPendingTierChange(int change);
    void SetIsNewTier(bool isNew) { m_isNewTier = isNew; }
    void SetRankPoints_FTUE(int rankPoints);  // nothing after the tutorial

    // --- Guild
    bool IsInGuild() const { return m_guild.has_value(); }
    std::string GuildId() const { return m_guild ? m_guild->id : std::string(); }
    std::string GuildName() const { return m_guild ? m_guild->name : std::string(); }
    std::string GuildEmblem() const { return m_guild ? m_guild->emblem : std::string(); }
    void OnPlayerGuildStateChanged() { m_guild = GuildMembership::Get().CurrentGuild(); }

    // --- Currencies. Displays show what is held; what is pending is owned, but not revealed yet.
    enum class CurrencyUpdateMode { Normal, Immediate, Deferred, NoSpews };

    std::int64_t GetCurrencyCount(CurrencyType type) const;          // held and pending
    std::int64_t GetApparentCurrencyCount(CurrencyType type) const;  // held
    bool CanAfford(CurrencyType type, std::int64_t cost) const { return GetCurrencyCount(type) >= cost; }
    static int GetValue(const std::string& currencyType, const QM::DataMap& currenciesDictionary);
    int TimesBalancesWereRead() const { return m_timesBalancesWereRead; }  // from a profile: ToldHoldings

    void EnsureCurrenciesTracked();  // each but real money has a balance from now on; every change begins with it
    void ApplyCurrencyDelta(CurrencyType type, std::int64_t delta,
                            CurrencyUpdateMode mode = CurrencyUpdateMode::Normal);
    void ApplyCurrencyDelta(std::string_view shortCode, std::int64_t delta,
                            CurrencyUpdateMode mode = CurrencyUpdateMode::Normal);
    void ApplyCurrencyDelta(const Currencies& currencies, bool deferredDisplay);
    void UpdateCurrencies(const Currencies& currencies);
    void ConsumePendingCurrency(CurrencyType type, std::int64_t amount);
    void ConsumeAllPendingCurrencies();

    // --- Decks
    static constexpr int MaxEquippedUnits = DeckData::c_maxUnits;
    static constexpr int MaxEquippedDecks = 3;
    static constexpr bool HasDeckSizeLimits = true;

    DeckData& EquippedDeck() { return GetDeckAtIndex(m_equippedDeckIndex); }
    const DeckData& EquippedDeck() const { return m_decks[static_cast<std::size_t>(m_equippedDeckIndex)]; }
    DeckData& GetDeckAtIndex(int index) { return m_decks.at(static_cast<std::size_t>(index)); }
    int GetEquippedDeckIndex() const { return m_equippedDeckIndex; }
    const DeckData* LastKnownServerEquippedDeck() const;
    bool HasReceivedDecks() const;
    bool IsCardEquipped(const std::string& unitId) const { return EquippedDeck().IsCardEquipped(unitId); }

    bool SetDeckIndex(int newIndex, bool selectedByPlayerFromUI);  // false: no such deck, or it is equipped
    void SendDeckUpdatesToServerIfRequired();
    void SendDeckUpdateRequest(int deckIndex);
    void SendUnsavedDecksAgain();
    int DeckRequests() const { return m_deckRequests; }  // so far
    void UpdateDecks(const std::vector<DeckData>& decks, int selectedDeck);
    void ResetDecksToLastKnownServerState();
    void DsyncTest_ShuffleEquippedDeck();

    // --- Cards and chests. Until the inventory has arrived nothing is owned, and changes are logged and ignored.
    using InventoryItem = PlayerInventory::InventoryItem;

    bool HasReceivedInventory() const { return m_inventory.has_value(); }
    PlayerInventory* Inventory() { return m_inventory ? &*m_inventory : nullptr; }
    const PlayerInventory* Inventory() const { return m_inventory ? &*m_inventory : nullptr; }
    bool IsUnitOwned(const std::string& unitId) const { return m_inventory && m_inventory->IsUnitOwned(unitId); }
    InventoryItem GetUnitOrDefault(const std::string& unitId) const;
    std::vector<std::string> GetOwnedUnits(const DeckData* deckToExclude, CardSortMode cardSortMode) const;
    std::vector<std::string> GetUnownedUnits(CardSortMode cardSortMode) const;

    void UpdateEntireInventory(const std::optional<PlayerInventory>& inventory);
    int TimesInventoryWasTold() const { return m_timesInventoryWasTold; }
    void UpdateInventoryItem(const std::optional<InventoryItem>& item);
    void MarkUnitSeen(const InventoryItem& item);  // whose flag the caller has cleared
    void UpdateInventoryWithMatchWinBoxes(const std::optional<PlayerInventory::MatchWinSlots>& boxes);
    void UpdateInventoryWithMatchWinBox(int index, const std::string& gachaBoxType);
    void UpdateInventoryWithPeriodicBoxes(const std::optional<std::vector<PeriodicGachaBox>>& boxes,
                                          std::int64_t lastPeriodicGachaAward);

    // --- Victory rewards
    const std::vector<VictoryRewardsSlot>& VictoryRewardsSlots() const { return m_victoryRewardsSlots; }
    bool HasReceivedVictoryChestData() const { return !m_victoryRewardsSlots.empty(); }
    const VictoryRewardsSlot* EarliestIncompleteVictoryRewardsSlot() const;
    const VictoryRewardsSlot* LatestCompleteVictoryRewardsSlot() const;
    int TotalClaimableSlots() const;
    std::optional<int> EarliestTimerSlotIndex() const;
    void UpdateVictoryRewardsSlots(std::vector<VictoryRewardsSlot> slots);
    void ClearNewVictoryProgress();  // all points are shown

    // --- Kept for those who show them
    std::shared_ptr<MatchRewardsContainer> LastMatchRewards;
    std::shared_ptr<RewardItem> CachedDailyLoginRewards_ActiveReward;
    std::optional<ToldHoldings> ToldBeforeDailyLoginReward;  // none: it is still to be added

private:
    struct Balance {
        std::int64_t held = 0;
        std::int64_t pending = 0;
    };

    void ReadCounters(const QM::QMDataObject& data);
    bool ReadBalances(const QM::QMDataObject& data);  // false: they are no object
    void ReadExternalIds(const QM::QMDataObject& data);
    void AddToBalance(CurrencyType type, std::int64_t delta, bool deferred);
    PlayerInventory* InventoryToChange(std::string_view what);

    std::string m_displayName;
    bool m_hasName = false;
    int m_level = 1;
    int m_xp = 0;
    int m_won = 0, m_lost = 0, m_tied = 0;
    int m_winStreak = 0, m_loseStreak = 0;
    int m_ownedUnitCount = 0;
    int m_numIAPs = 0;
    std::map<std::string, std::string> m_externalIds;
    bool m_hasLoadedFullPlayerData = false;

    int m_rankPoints = 0;
    int m_pendingVisibleRankPointChange = 0;
    int m_highestRankPoints = 0;
    int m_tier = 1;
    int m_pendingTierChange = 0;
    int m_highestTier = 1;
    bool m_isNewTier = false;

    std::optional<GuildSummary> m_guild;
    CurrencyMap<Balance> m_balances{0, CurrencyHelper::CurrencyTypeComparer, CurrencyHelper::CurrencyTypeComparer};
    int m_timesBalancesWereRead = 0;
    std::array<DeckData, MaxEquippedDecks> m_decks;
    std::array<std::optional<DeckData>, MaxEquippedDecks> m_lastKnownServerDecks;
    int m_equippedDeckIndex = 0;
    int m_deckRequests = 0;
    int m_answeredDeckRequest = 0;  // the last one
    std::optional<PlayerInventory> m_inventory;
    int m_timesInventoryWasTold = 0;
    std::vector<VictoryRewardsSlot> m_victoryRewardsSlots;
};
using PlayerDataPtr = std::shared_ptr<PlayerData>;
