#pragma once

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/match/players/unit_ai_data.h"
#include "game/match/surroundings/match_services.h"
#include "game/sim/commands/action.h"
#include "game/sim/entities/entity.h"

class HeroUnit;
class Player;

// Through this entity a player plays cards: it holds the draw pile, a hand of five slots (the last one for bonus cards)
// and the bar that pays for them. The hand changes inside the simulation only, alike on both clients; what a player
// asked for and hasn't happened yet is this client's own.
class PlayerDeck : public LockstepEntity, public CardHand {
public:
    static void Describe(engine::TypeBuilder<PlayerDeck>& type);

    static constexpr int c_numCardSlots = 5;
    static constexpr int c_firstBonusCardSlot = 4;
    static constexpr int c_nextCardInvalidIndex = -1;

    // One place of the hand: empty, a card, or the ability of the hero that was played from it.
    class CardSlot : public ::CardSlot {
    public:
        CardSlot(PlayerDeck& deck, bool isBonusCardSlot) : m_deck(&deck), m_isBonusCardSlot(isBonusCardSlot) {}

        bool CanPlayCard() const;
        float GetResourcePercent() const;  // how much of the cost is there
        AICategory GetCurrentAICategories(bool afterUse) const;
        bool AbilityIsInRange(FixedVec3 desiredDeployPosition) const;
        void Select(bool selected);

        bool IsEmpty() const { return !m_currentAction; }
        bool IsBonusCardSlot() const { return m_isBonusCardSlot; }
        bool IsSelected() const { return m_selected; }
        bool ActionPending() const { return m_actionPending; }
        bool IsHeroAbility() const { return m_isHeroAbility; }
        bool IsHeroCard() const { return m_unitType == UnitDefinition::UnitType::Hero; }
        HeroUnit* Hero() const;  // whose ability it is; none when it is gone
        UnitDefinition::UnitType CardUnitType() const { return m_unitType; }
        PlayerDeck& Deck() const { return *m_deck; }
        const UnitDefinition* GetUnitDefinition() const { return m_unitDefinition; }
        const UnitAIData* AIData() const { return m_aiData; }  // none for a unit without any
        LockstepAction* CurrentAction() const { return m_currentAction; }
        LockstepAction* SpawnAction() const { return m_spawnAction; }
        LockstepAction* AbilityAction() const { return m_abilityAction; }
        const std::string& SpawnSprite() const { return m_spawnSprite; }
        const std::string& AbilitySprite() const { return m_abilitySprite; }
        const LockstepScalar& ActivationDelay() const { return m_activationDelay; }
        LockstepActionInteractionType InteractionType() const;
        int Quality() const { return 1; }
        int Level() const { return m_level; }

        // --- What this client asked for
        bool LocallyConsumeResources();
        void LocallyRefundResources();  // exactly what was taken
        void MarkPending() { m_actionPending = true; }

        // --- In the simulation
        bool ConfirmPlayCard(LockstepAction& action, FixedVec3 target) override;
        void AfterCardPlayed() override { m_deck->AfterCardPlayed(*this); }
        void OnCardConsumed(bool returnToPlayerDeck);

        bool IsLockedByStatusEffect = false;  // may not be selected

    private:
        friend class PlayerDeck;
        void AssignAction(LockstepAction* action, bool skipActivationDelay, UnitStatsInfoPtr overrideStats);
        void AssignHeroAbilityAction(HeroUnit& hero);
        void ClearPending();

        PlayerDeck* m_deck;
        UnitDefinition::UnitType m_unitType = UnitDefinition::UnitType::None;
        bool m_isHeroAbility = false;
        EntityHandle m_hero;
        LockstepAction* m_spawnAction = nullptr;
        LockstepAction* m_abilityAction = nullptr;
        LockstepAction* m_currentAction = nullptr;
        std::string m_spawnSprite;
        std::string m_abilitySprite;
        bool m_selected = false;
        LockstepScalar m_activationDelay;  // 1 to 0 while a new card appears
        bool m_actionPending = false;
        Fixed m_reservedCost;  // taken from this client's bar for the pending play
        bool m_isBonusCardSlot;
        int m_level = 1;
        const UnitAIData* m_aiData = nullptr;
        const UnitDefinition* m_unitDefinition = nullptr;
    };

    // --- Set up by the unit loader
    void AddUnit(const std::string& unitId, QM::QMDataObjectPtr heroAbilityDef);
    void InitHand();
    void RemoveUnit(const std::string& unitId);
    template <class Action>
    Action& AddAction(const std::string& prefix, const std::string& unitId, const std::string& actionIdSuffix);

    // --- Asked for by input, the computer opponent or the tutorial
    bool RequestPlayCard(CardSlot& slot, FixedVec3 targetPos);  // whether its command was queued
    void RequestBurnCard(CardSlot& slot);                       // of a hero's ability
    void RequestEmote(const std::string& emoteId);
    void DeselectAll();
    CardSlot* GetSelectedCard();

    // --- Read by the HUD and the computer opponent
    std::array<std::unique_ptr<CardSlot>, c_numCardSlots>& Hand() { return m_currentHand; }
    LockstepAction* GetNextCardInDeck() const;
    int PlayDirection() const { return m_playDirection; }
    float BonusCardActivationTimer() const { return m_bonusCardActivationTimer.Interpolated(); }
    Fixed BonusCardSparkleTime() const;
    Fixed BonusCardSequenceTime() const;
    CardSlot* GetCardSlotHeroAbilityForHero(const LockstepEntity& hero);
    float GetAverageCardPlacementLatency() const;
    void SetPlayerResourceGainMultiplier(Fixed multiplier) { m_playerSpecificResourceGainRateMultiplier = multiplier; }
    void BeginAwardBonusCard(const std::string& unitId, int level);

    // --- The entity
    bool IsPlayerDeck() const override { return true; }
    void Init(LockstepEntity* parent, FixedVec3 target) override;
    void LockstepSimulate(Fixed timeStep) override;
    void ExecuteCommand(const NetMessageLockstepCommand& command) override;
    void CalcHashForSyncCheck(LockStepEntityHash& hash) override;
    void OnHashCheckCapture() override;
    void OnApplicationPaused(bool paused) override;

    // --- The hand, for actions
    int SlotCount() const override { return c_numCardSlots; }
    void BurnCard(int slot) override;
    bool CanReach(const LockstepAction& action, FixedVec3 target) const override;

private:
    class Player& Owner() const;
    bool IsOnOwnGround(FixedVec3 target) const;
    LockstepAction& NewAction(const engine::TypeInfo& type, const std::string& name);
    void SelectNextCard(bool drawRandomly);
    void AttemptToPopulateSlot(CardSlot& slot, bool skipActivationDelay, bool drawCardRandomly);
    void AfterCardPlayed(CardSlot& slot);
    void ReturnCard(CardSlot& slot);
    void UpdateBonusCard(Fixed timeStep);
    void AwardBonusCard();
    void ReturnLostAbility(CardSlot& slot);
    void ProcessReplayCardSelection();

    std::array<std::unique_ptr<CardSlot>, c_numCardSlots> m_currentHand;
    int m_playDirection = 1;
    std::vector<LockstepAction*> m_cardActions;             // the draw pile
    std::vector<LockstepAction_Spawn*> m_bonusCardActions;  // spare ones, oldest first
    int m_bonusCardIdCount = 0;
    bool m_emotePending = false;
    int m_nextCardActionIndex = c_nextCardInvalidIndex;
    Fixed m_playerSpecificResourceGainRateMultiplier = Fixed::One;
    LockstepScalar m_bonusCardSparkleTimer;
    LockstepScalar m_bonusCardActivationTimer;
    UnitStatsInfoPtr m_bonusCardToAward;
    std::map<std::string, double> m_activePlayRequests;  // when, by unit id
    double m_totalPlacementLatency = 0;
    int m_numberOfConfirmedRequests = 0;
};

template <class Action>
Action& PlayerDeck::AddAction(const std::string& prefix, const std::string& unitId, const std::string& actionIdSuffix) {
    const std::string id = prefix + ":" + unitId + actionIdSuffix;
    auto& action = static_cast<Action&>(NewAction(engine::TypeInfo::Of<Action>(), id));
    action.InitFromUnitId(this, unitId, actionIdSuffix);
    action.SetActionId(id);
    return action;
}
