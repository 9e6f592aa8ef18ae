#pragma once

#include <memory>
#include <string>

#include "game/core/services/singleton.h"
#include "game/online/requests/retry_timer.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/catalogue/local_profile.h"
#include "game/player/model/player_data.h"
#include "services/backend/messages.h"

// Owns the signed-in player's data: fills it from account details and pushes, fetches the decks, and begins anew after
// a logout or a swap of accounts. It exists from the start of the process, or it would miss the first of these.
class PlayerManager : public QM::Singleton<PlayerManager>, private DeckOwner {
public:
    static void Describe(engine::TypeBuilder<PlayerManager>& type);

    const PlayerDataPtr& PlayerData() const { return m_playerData; }  // never null
    static ::PlayerData& Player() { return *Instance()->m_playerData; }
    // Is that still the one who plays? Answers learn it by ForAsker.
    static bool IsCurrent(const std::weak_ptr<::PlayerData>& player);

    bool ShouldRequestDecks() const { return m_shouldRequestDecks; }
    void SetShouldRequestDecks(bool should) { m_shouldRequestDecks = should; }
    void SetLocalDisplayName(const std::string& name);

    void DEV_AwardXP(int xp);
    void DEV_AwardRankPoints(int rankPoints);

    void OnCreated() override;
    void OnUpdate() override;
    void OnDestroyed() override;

private:
    // The player as matches see it.
    class Profile : public LocalProfile {
    public:
        std::string DisplayName() const override { return Player().DisplayName(); }
        std::string GuildName() const override { return Player().GuildName(); }
        std::string GuildEmblem() const override { return Player().GuildEmblem(); }
        int Level() const override { return Player().Level(); }
        int RankPoints() const override { return Player().RankPoints(); }
        int Tier() const override { return Player().Tier(); }
        int PendingTierChange() const override { return Player().PendingTierChange(); }
        int MatchesPlayed() const override { return Player().Played(); }
        const DeckData* EquippedDeck() const override;
        const DeckData* DeckAtIndex(int index) const override;
        void MarkAllCardsInDeckAsSeen() override;
        void ClearLastMatchRewards() override { Player().LastMatchRewards = nullptr; }
        int MaxEquippedDecks() const override { return ::PlayerData::MaxEquippedDecks; }
        void SetPendingVisibleRankPointChange(int change) override {
            Player().SetPendingVisibleRankPointChange(change);
        }
    };

    int OwnedLevel(const std::string& unitId) const override { return m_playerData->GetUnitOrDefault(unitId).level; }
    void SendDirtyDecks() override { m_playerData->SendDeckUpdatesToServerIfRequired(); }

    void OnAccountDetailsUpdated(const QM::QMDataObjectPtr& details);
    void OnBackEndStateChange(BackEndState state);
    void OnServerMessage(const services::ScriptMessage& message);
    void OnReceivedProperties();
    void OnAccountSwapped() { m_accountSwapInProgress = true; }
    void OnReloadGame();
    void OnPlayerGuildStateChanged() { m_playerData->OnPlayerGuildStateChanged(); }
    void OnGuildProfileUpdate(const std::string& guildId);
    void BeginNewPlayer();
    void RequestDecks();
    void OnDecksAnswered(const PlayerDataPtr& asker, const services::BackendAnswer& answer);

    PlayerDataPtr m_playerData = std::make_shared<::PlayerData>();
    Profile m_profile;
    bool m_shouldRequestDecks = false;
    bool m_accountSwapInProgress = false;
    bool m_inventoryInvalidated = false;  // a new player's decks wait for the inventory
    RetryTimer m_decksRetry;
};
