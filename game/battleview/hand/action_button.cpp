#include "game/battleview/hand/action_button.h"

#include <utility>

#include "engine/base/math.h"
#include "game/battleview/hand/action_bar.h"
#include "game/core/messages/messaging.h"
#include "game/match/flow/match_messages.h"
#include "game/units/kinds/hero_unit.h"
#include "game/widgets/parts.h"

void HUDActionButton::Describe(engine::TypeBuilder<HUDActionButton>& type) {
    type.Class<QM::Poolable>("HUDActionButton");
    ENGINE_FIELDS(m_card, m_lockedOffObject);
}

void HUDActionButton::Init(HUDActionBar& bar, PlayerDeck::CardSlot& slot) {
    m_actionBar = bar;
    m_deck = slot.Deck();
    m_cardSlot = &slot;
    m_cardRepopulated = m_cardRepopulatedWithSpawnAnim = false;
    RepopulateCardContents(false);
    SetCardLockEnabled(true);
}

bool HUDActionButton::HoldsUnit(const std::string& unitId) const {
    return ContainsCard() && m_cardSlot->GetUnitDefinition() && m_cardSlot->GetUnitDefinition()->UnitId() == unitId;
}

void HUDActionButton::SelectCard() {
    if (ContainsCard() && m_cardEnabled && !m_cardSlot->IsLockedByStatusEffect) m_cardSlot->Select(true);
}

void HUDActionButton::SetCardLockEnabled(bool enabled) {
    m_cardEnabled = enabled;
    if (m_card->IsActive()) ShowPart(m_lockedOffObject, !enabled);
    m_card->SetCardLocked(!enabled);
}

void HUDActionButton::RepopulateCardContents(bool withSpawnAnim) {
    m_cardPlayed = false;
    if (!ContainsCard()) return m_card->SetState(HUDCard::State::Hidden);
    m_card->RefreshContents(m_cardSlot->GetUnitDefinition(), m_cardSlot->SpawnAction());
    if (withSpawnAnim) m_actionBar->RefreshNextCard();
    m_card->SetState(withSpawnAnim ? HUDCard::State::SpawnNewCard : HUDCard::State::Unselected);
}

// --- Each frame

void HUDActionButton::OnUpdate() {
    if (!CardSlot()) return;
    using enum HUDCard::State;
    const bool isLeaving =
        (m_card->CardState() == Played || m_card->CardState() == HeroDied) && m_card->IsInTransition();
    if (!isLeaving && std::exchange(m_cardRepopulated, false)) RepopulateCardContents(m_cardRepopulatedWithSpawnAnim);
    StepState();
    if (m_cardSlot->IsHeroAbility()) FollowHero();
    if (!m_cardPlayed && ContainsCard()) m_card->SetResourcePercent(m_cardSlot->GetResourcePercent());
    // On a flipped HUD, too, a card reads from left to right.
    if (transform().LossyScale().x < 0)
        transform().SetLocalScale(Scale(transform().LocalScale(), engine::Vec3{-1, 1, 1}));
}

void HUDActionButton::StepState() {
    using enum HUDCard::State;
    // A hero that is a spell leaves the hand as it is played, and the gate's place isn't filled at once.
    if (!ContainsCard()) return Leave(Played);
    const HUDCard::State state = m_card->CardState();
    if (state == Unselected && m_cardSlot->IsSelected()) {
        m_card->SetState(Selected);
    } else if (state == Selected && !m_cardSlot->IsSelected()) {
        // A played card stays raised until its command has run or was refused.
        if (!m_cardSlot->ActionPending() || HoldsUnplacedHero()) m_card->SetState(Unselected);
    } else if (state == SpawnNewCard && m_cardSlot->ActivationDelay().Current <= Fixed::Zero &&
               !m_card->IsInTransition()) {
        m_card->SetState(Unselected);
    }
}

void HUDActionButton::FollowHero() {
    if (!m_card->IsInAbilityMode()) {
        m_cardPlayed = false;
        m_card->SetAbilityMode(true, false);
        m_card->SetCost(m_cardSlot->CurrentAction()->Cost().IntValue());
    }
    const HeroUnit* const hero = m_cardSlot->Hero();
    if (!hero || hero->IsDead()) return;
    m_card->SetFrozen(hero->BT_IsFrozen());
    m_card->SetConfused(hero->IsConfused);
}

// --- What the deck tells

void HUDActionButton::Listen(bool listens) {
    m_listening.Stop();
    if (!listens) return;
    m_listening.To(Messages::OnCardSlotPopulated, this, &HUDActionButton::OnCardSlotPopulated);
    m_listening.To(Messages::OnPlayCard, this, &HUDActionButton::OnPlayCard);
    m_listening.To(Messages::OnHeroAbilityLost, this, &HUDActionButton::OnHeroAbilityLost);
}

void HUDActionButton::OnCardSlotPopulated(PlayerDeck::CardSlot* slot) {
    if (slot != m_cardSlot) return;
    m_cardRepopulated = true;
    m_cardRepopulatedWithSpawnAnim = slot->ActivationDelay().Current > Fixed::Zero;
}

void HUDActionButton::OnPlayCard(PlayerDeck::CardSlot* slot) {
    if (slot != m_cardSlot || std::exchange(m_cardPlayed, true)) return;
    if (!HoldsUnplacedHero()) Leave(HUDCard::State::Played);
}

void HUDActionButton::OnHeroAbilityLost(PlayerDeck::CardSlot* slot) {
    if (slot == m_cardSlot) Leave(HUDCard::State::HeroDied);
}

void HUDActionButton::Leave(HUDCard::State how) {
    const HUDCard::State state = m_card->CardState();
    if (state == HUDCard::State::Unselected || state == HUDCard::State::Selected) m_card->SetState(how);
}
