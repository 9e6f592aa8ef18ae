#pragma once

#include <string>

#include "engine/objects/scene_object.h"
#include "game/battleview/hand/card.h"
#include "game/core/messages/listening.h"
#include "game/core/pools/pool.h"
#include "game/match/placement/view.h"
#include "game/match/players/player_deck.h"
#include "game/sim/entities/entity_handle.h"

class HUDActionBar;

// One slot of the hand on the screen. It follows the slot, and leads its picture through the states.
class HUDActionButton : public QM::Poolable, public CardButton {
public:
    static void Describe(engine::TypeBuilder<HUDActionButton>& type);

    void Init(HUDActionBar& bar, PlayerDeck::CardSlot& slot);

    PlayerDeck::CardSlot* CardSlot() const { return m_deck ? m_cardSlot : nullptr; }  // none after the match
    PlayerDeck::CardSlot& GetCardSlot() const override { return *m_cardSlot; }
    HUDCard& Card() const { return *m_card; }
    bool ContainsCard() const { return CardSlot() && !m_cardSlot->IsEmpty(); }
    bool CardIsPending() const { return CardSlot() && m_cardSlot->ActionPending(); }
    bool HoldsUnit(const std::string& unitId) const;

    void SelectCard() override;
    void SetCardLockEnabled(bool enabled);  // not enabled: the tutorial keeps the player from it

    void OnAllocFromPool() override { Listen(true); }
    void OnReturnToPool() override { Listen(false); }
    void OnDestroyed() override { Listen(false); }
    void OnUpdate() override;

private:
    void Listen(bool listens);
    void OnCardSlotPopulated(PlayerDeck::CardSlot* slot);
    void OnPlayCard(PlayerDeck::CardSlot* slot);
    void OnHeroAbilityLost(PlayerDeck::CardSlot* slot);
    void RepopulateCardContents(bool withSpawnAnim);
    void StepState();
    void FollowHero();
    void Leave(HUDCard::State how);
    bool HoldsUnplacedHero() const { return m_cardSlot->IsHeroCard() && !m_cardSlot->IsHeroAbility(); }

    engine::Ref<HUDCard> m_card;
    engine::Ref<engine::SceneObject> m_lockedOffObject;

    EntityHandle m_deck;
    PlayerDeck::CardSlot* m_cardSlot = nullptr;
    engine::Ref<HUDActionBar> m_actionBar;
    bool m_cardEnabled = true;
    bool m_cardRepopulated = false;  // the slot has a card that the picture doesn't show yet
    bool m_cardRepopulatedWithSpawnAnim = false;
    bool m_cardPlayed = false;
    QM::Listening m_listening;
};
