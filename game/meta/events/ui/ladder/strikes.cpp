#include "game/meta/events/ui/ladder/strikes.h"

#include <algorithm>
#include <utility>

#include "game/ui/ui_surroundings.h"
#include "game/widgets/parts.h"

namespace {

std::vector<engine::Ref<Tweener>> TweensBelow(const engine::Ref<engine::SceneObject>& root) {
    if (!root) return {};
    const std::vector<Tweener*> tweens = root->GetComponentsBelow<Tweener>(engine::Inactive::Include);
    return {tweens.begin(), tweens.end()};
}

}  // namespace

// --- One

void BattleLadderStrike::Describe(engine::TypeBuilder<BattleLadderStrike>& type) {
    type.Class<engine::Component>("BattleLadderStrike");
    ENGINE_FIELDS(m_struckRoot, m_wobbleRoot, m_removeStrikeRoot, m_strikeTweens);
}

void BattleLadderStrike::OnCreated() {
    m_wobbleTweens = TweensBelow(m_wobbleRoot);
    m_removeStrikeTweens = TweensBelow(m_removeStrikeRoot);
}

void BattleLadderStrike::SetCrossedState(bool isCrossed, bool showAnimation) {
    ShowPart(m_struckRoot, isCrossed);
    ShowPart(m_wobbleRoot, false);
    ShowPart(m_removeStrikeRoot, false);
    if (isCrossed) m_strikeTweens.PlayOrSkip(true, !showAnimation);
}

void BattleLadderStrike::SetWobbleActive(bool active) {
    if (m_wobbleTweens.empty() || !m_wobbleRoot || !m_removeStrikeRoot) return;
    m_struckRoot->SetActive(!active);
    m_wobbleRoot->SetActive(active);
    if (!active) return;
    m_removeStrikeRoot->SetActive(false);
    for (const auto& tween : m_wobbleTweens) tween->Play(Tweener::Direction::Forward);
}

float BattleLadderStrike::SetRemoveStrikeActive(bool active) {
    if (m_removeStrikeTweens.empty() || !m_wobbleRoot || !m_removeStrikeRoot) return 0;
    m_struckRoot->SetActive(!active);
    m_removeStrikeRoot->SetActive(active);
    if (!active) return 0;
    m_wobbleRoot->SetActive(false);
    float longest = 0;
    for (const auto& tween : m_removeStrikeTweens) {
        tween->Play(Tweener::Direction::Forward);
        longest = std::max(longest, tween->m_delay + tween->m_duration);
    }
    return longest;
}

// --- All

void BattleLadderStrikeDisplay::Describe(engine::TypeBuilder<BattleLadderStrikeDisplay>& type) {
    type.Class<BaseBattleLadderProgressDisplay>("BattleLadderStrikeDisplay");
    ENGINE_FIELDS(m_strikeObjectTemplate, m_dynamicStrikes, m_animateStrikesIntoPlaceOnRefresh);
}

void BattleLadderStrikeDisplay::RefreshUI() {
    m_strikeObjectTemplate->sceneObject().SetActive(false);
    for (const auto& strike : std::exchange(m_strikes, {})) {
        strike->sceneObject().SetActive(false);
        engine::Destroy(&strike->sceneObject());
    }
    m_isToAnimate = m_currentProgress != nullptr;
    if (!m_currentProgress) return;
    engine::SceneObject& original = m_strikeObjectTemplate->sceneObject();
    for (int i = 0; i < m_currentProgress->Lives(); ++i) {
        engine::SceneObject& object = engine::Instantiate(original, original.Parent());
        object.SetName("Ladder_strike_" + std::to_string(i));
        object.SetActive(true);
        m_strikes.emplace_back(*object.GetComponent<BattleLadderStrike>());
        m_strikes.back()->Init(m_currentProgress->IsStruck(i) && !m_currentProgress->HasPendingStrikeReveal(i),
                               m_animateStrikesIntoPlaceOnRefresh);
    }
}

void BattleLadderStrikeDisplay::OnUpdate() {
    if (!m_isToAnimate || !UILoadingScreens::Get().AreFinished()) return;
    m_isToAnimate = false;
    AnimateAllPendingStrikes();
    const LadderPurchaseLifeItem* const price =
        m_currentProgress->Config().GetLifePrice(m_currentProgress->CurrentWins());
    if (m_dynamicStrikes && price) AnimateWobbleAnticipatedRepurchasedStrikes(price->lifeCount);
}

void BattleLadderStrikeDisplay::AnimateAllPendingStrikes() {
    for (int i = 0; i < static_cast<int>(m_strikes.size()); ++i) {
        if (!m_currentProgress->IsStruck(i) || !m_currentProgress->HasPendingStrikeReveal(i)) continue;
        m_strikes[static_cast<std::size_t>(i)]->SetCrossedState(true, true);
        m_currentProgress->SetSeenStrikeReveal(i);
    }
}

void BattleLadderStrikeDisplay::AnimateWobbleAnticipatedRepurchasedStrikes(int count) {
    for (std::size_t i = 0; i < m_strikes.size(); ++i) m_strikes[i]->SetWobbleActive(IsLast(i, count));
}

float BattleLadderStrikeDisplay::AnimateRemoveRepurchasedStrikes(int count) {
    float longest = 0;
    for (std::size_t i = 0; i < m_strikes.size(); ++i)
        longest = std::max(longest, m_strikes[i]->SetRemoveStrikeActive(IsLast(i, count)));
    return longest;
}
