#include "game/battleview/hand/action_bar.h"

#include <algorithm>
#include <array>
#include <utility>

#include "game/battleview/hud_parts.h"
#include "game/core/pools/pool_manager.h"
#include "game/match/flow/game_manager.h"
#include "game/sim/commands/action.h"
#include "game/sim/entities/resource_bar.h"
#include "game/ui/text/tag.h"
#include "game/widgets/parts.h"

void HUDActionBar::Describe(engine::TypeBuilder<HUDActionBar>& type) {
    type.Class<engine::Component>("HUDActionBar");
    ENGINE_FIELDS(m_heroActionButtonTemplate, m_heroActionButtonParent, m_heroResourceBar, m_nextCard,
                  m_mainShowHideTweener, m_cardsShowHideTweener, m_scaleToFitBonusCardTweener);
}

void HUDActionBar::OnCreated() {
    m_listening.To(Messages::OnFTUE_LockInputToCardSlots, this, &HUDActionBar::LockInputToCardSlots);
    m_listening.To(Messages::OnFTUE_LockInputToUnit, this, &HUDActionBar::LockInputToUnit);
    m_listening.To(Messages::OnFTUE_UnlockInputToCardSlots, this, &HUDActionBar::UnlockInputToCardSlots);
}

void HUDActionBar::OnDestroyed() {
    m_listening.Stop();
}

void HUDActionBar::InitForDeck(PlayerDeck& deck) {
    ResetBar();
    ShowPart(m_heroActionButtonTemplate, false);
    m_deck = deck;
    for (const auto& slot : deck.Hand()) AddButton(*slot);
    m_heroResourceBar->SetResourceBar(deck.ResourceBar());
    RefreshNextCard();
}

void HUDActionBar::ResetBar() {
    RemoveAllButtons();
    m_heroResourceBar->SetResourceBar(nullptr);
}

void HUDActionBar::AddButton(PlayerDeck::CardSlot& slot) {
    HUDActionButton& button = TakeFromPool(*m_heroActionButtonTemplate, *m_heroActionButtonParent);
    button.Init(*this, slot);
    UITag* const tag = button.GetComponent<UITag>();
    if (tag && !GameManager::Instance()->IsReplayMode()) tag->SetTagName(button.Name());
    m_buttons.push_back(button);
}

void HUDActionBar::RemoveAllButtons() {
    for (const engine::Ref<engine::SceneObject>& button : m_heroActionButtonParent->Children())
        QM::PoolManager::ReturnToPool(button.Get());
    m_buttons.clear();
}

void HUDActionBar::RefreshNextCard() {
    if (!m_deck) return;
    const LockstepAction* const next = EntityAs<PlayerDeck>(m_deck)->GetNextCardInDeck();
    next ? m_nextCard->ShowUnit(next->UnitId()) : m_nextCard->SetState(HUDCard::State::Hidden);
    ShowPart(m_nextCard, next != nullptr);
}

void HUDActionBar::SetHUDState(HUDState state) {
    switch (state) {
        case HUDState::IntroCamera:
            return ShowActionBar(false, false, true);
        case HUDState::GeneralAbilityCinematic:
            return ShowActionBar(false, false, false);
        case HUDState::EmotePick:
            return ShowActionBar(true, false, false);
        case HUDState::InGame:
            return ShowActionBar(true, true, false);
        default:
            return;
    }
}

void HUDActionBar::ShowActionBar(bool showPanel, bool showCards, bool instant) {
    PlayAll(std::array{m_mainShowHideTweener}, showPanel, instant);
    if (showPanel) PlayAll(std::array{m_cardsShowHideTweener}, showCards);
}

void HUDActionBar::UpdateBonusCardState() {
    if (!m_deck || m_buttons.empty()) return;
    constexpr float c_roomAhead = 0.5f;  // seconds before the card arrives
    const float untilCard = EntityAs<PlayerDeck>(m_deck)->BonusCardActivationTimer();
    const bool wanted = m_buttons.back()->ContainsCard() || (untilCard > 0 && untilCard < c_roomAhead);
    if (std::exchange(m_bonusCardVisible, wanted) != wanted) PlayAll(std::array{m_scaleToFitBonusCardTweener}, wanted);
}

// --- For the tutorial

HUDActionButton* HUDActionBar::GetButtonForUnit(const std::string& unitId) const {
    const auto found = std::ranges::find_if(m_buttons, [&](const auto& button) { return button->HoldsUnit(unitId); });
    return found != m_buttons.end() ? found->Get() : nullptr;
}

void HUDActionBar::LockInputToCardSlots(int a, int b, int c) {
    for (int i = 0; i < std::ssize(m_buttons); ++i) m_buttons[i]->SetCardLockEnabled(i == a || i == b || i == c);
}

void HUDActionBar::LockInputToUnit(const std::string& unitId) {
    const HUDActionButton* const only = GetButtonForUnit(unitId);
    if (!only) return;
    for (const auto& button : m_buttons) button->SetCardLockEnabled(button == only);
}

void HUDActionBar::UnlockInputToCardSlots() {
    for (const auto& button : m_buttons) button->SetCardLockEnabled(true);
}
