#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "game/core/data/data_object.h"
#include "game/match/players/team_colors.h"
#include "game/match/surroundings/match_services.h"
#include "game/sim/host/match_player.h"

class HeroUnit;
class PlayerDeck;
class PlayerTerritory;

struct EmoteData {
    std::string emoteId;
    EmoteType emoteType = EmoteType::Icon;
};

// One of the two participants: who it is, what the HUD shows of it, and the way to its deck, general and territory. No
// simulated state of its own.
class Player : public engine::Component, public MatchPlayer {
public:
    static void Describe(engine::TypeBuilder<Player>& type);
    Player();

    // Before Init: the computer's and the tutorial's players read their own set-up here.
    virtual void SetupConfig() {}
    virtual bool IsScripted() const { return false; }  // its cards cost nothing
    // Once the arena is loaded. A person's player has no controller.
    virtual void InitController() {}
    virtual void SetControllerEnabled(bool /*enabled*/) {}

    void Init(int playerIdx, std::optional<int> participantPeerId, EntityFaction faction, TeamColors* teamColors,
              bool isLocalPlayer);
    void InitMetaData(std::string displayName, std::string guildName, std::string guildEmblem, int rankPoints,
                      int level, int tier);
    void OnGameInitMessage(const QM::QMDataObject& player);  // the same, from the server
    void LateInit();                                         // once its units and the arena are there
    void DeInit() {}

    // --- Who it is
    void SetPeerId(int peerId) { m_peerId = peerId; }
    std::string DisplayName() const override { return m_displayName; }
    std::string GuildName() const override { return m_guildName; }
    std::string GuildEmblem() const override { return m_guildEmblem; }
    int Level() const override { return m_level; }
    int Tier() const { return m_tier; }
    int RankPoints() const override { return m_rankPoints; }
    int Score() const override { return m_score; }  // victory points
    void SetScore(int score) { m_score = score; }
    TeamColors* GetTeamColors() const { return m_teamColors.Get(); }
    const std::vector<EmoteData>& Emotes() const { return m_emotes; }
    std::optional<EmoteData> LookupEmoteData(const std::string& emoteId) const;
    int LoadingProgress() const override { return m_loadingProgress; }
    void SetLoadingProgress(int progress) override { m_loadingProgress = progress; }
    std::vector<Player*> GetOpponentPlayers() const;

    // --- Its units
    virtual std::optional<DeckData> OwnDeck() const { return std::nullopt; }  // a script's, or one forced for tests
    PlayerDeck* Deck() const { return m_deck; }
    void SetDeck(PlayerDeck* deck) { m_deck = deck; }
    LockstepEntity* DeckEntity() const override;
    CardHand* Hand() const override;
    float AverageCardPlacementLatency() const override;
    void LockHeroAbilityCard(LockstepEntity& hero, bool locked) override;
    void SetGeneralUnit(GeneralUnit* general) override;
    GeneralUnit* GetGeneralUnit() const;  // none when it is gone
    bool IsGeneralUnitSet() const { return static_cast<bool>(m_generalUnit); }
    bool IsGeneralAlive() const override;
    void OverrideGeneralUnitCurrentHealth(Fixed health);
    void SetHero(HeroUnit* hero);
    HeroUnit* GetHero() const;
    bool TriggersGeneralAbilityCameras() const override { return m_triggersGeneralAbilityCameras; }
    void SetTriggersGeneralAbilityCameras(bool triggers) { m_triggersGeneralAbilityCameras = triggers; }

    // --- Its ground
    FixedVec3 UnitSpawnPos() const { return m_unitSpawnPos; }
    int GetNumCapturePointsControlled() const;
    PlayerTerritory* Territory() const { return m_territory; }
    void AdvanceTerritory();
    void SetTerritory(int index);
    PlayerTerritory* FTUEPlacementTerritory() const { return m_ftuePlacementTerritory.Get(); }
    void SetFTUEPlacementTerritory(int index);  // where the tutorial lets this player place cards
    void ClearFTUEPlacementTerritory();

private:
    std::string m_displayName = "UNINITIALISED!";
    std::string m_guildName = "UNINITIALISED!";
    std::string m_guildEmblem;
    int m_level = -1;
    int m_tier = -1;
    int m_rankPoints = -1;
    int m_score = 0;
    std::vector<EmoteData> m_emotes;
    engine::Ref<TeamColors> m_teamColors;
    PlayerDeck* m_deck = nullptr;
    EntityHandle m_hero;
    EntityHandle m_generalUnit;
    FixedVec3 m_unitSpawnPos;
    PlayerTerritory* m_territory = nullptr;
    engine::Ref<PlayerTerritory> m_ftuePlacementTerritory;  // a copy of the real one, made for the tutorial
    int m_loadingProgress = 0;
    bool m_metaDataInitialised = false;
    bool m_triggersGeneralAbilityCameras = false;
};
