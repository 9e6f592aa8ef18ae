/*
 * Shows how far the present victory reward is filled, as text and pips, and refreshes when victory
 * points are gained. The RefreshUI without parameters reads the player's slots and sums them up in
 * a Progress; the virtual one draws it. The object hides itself when there are no slots or no
 * requirement.
 */
#include "game/meta/progression/ui/victory/victory_counter.h"

#include <algorithm>

#include "game/core/services/season_pass.h"
#include "game/core/text/text.h"
#include "game/frontend/pages/messages.h"
#include "game/meta/progression/model/victory/claims.h"
#include "game/online/providers/property_provider.h"
#include "game/player/model/player_manager.h"
#include "game/widgets/parts.h"

void VictoryRewardsProgressCounter::Describe(engine::TypeBuilder<VictoryRewardsProgressCounter>& type) {
    type.Class<DataBindingView>("VictoryRewardsProgressCounter");
    ENGINE_FIELDS(m_counterText, m_victoryChestProgressBar, m_nextIndexObjectActive, m_nextIndexTextActive,
                  m_enableWhenVip, m_enableWhenNotVip);
}

void VictoryRewardsProgressCounter::OnCreated() {
    // The cast picks the RefreshUI without parameters from the two overloads. The listening lasts
    // until OnDestroyed and not just while enabled, as RefreshUI may switch this object off and
    // must still be called to switch it on again.
    m_heardAlways.To(Messages::OnVictoryPointsGained, this,
                     static_cast<void (VictoryRewardsProgressCounter::*)()>(&VictoryRewardsProgressCounter::RefreshUI));
}

int VictoryRewardsProgressCounter::Requirement() {
    const VictoryChestSettings* const settings = PropertyProvider::VictoryChestSettings();
    // Zero stands for missing settings and makes RefreshUI hide the counter.
    return settings ? settings->victoryPointRequirement : 0;
}

void VictoryRewardsProgressCounter::RefreshUI() {
    const PlayerData& player = PlayerManager::Player();
    const std::vector<VictoryRewardsSlot>& slots = player.VictoryRewardsSlots();
    const bool hasRow = !slots.empty() && Requirement() > 0;
    sceneObject().SetActive(hasRow);
    if (!hasRow) return;
    const VictoryRewardsSlot* const full = player.LatestCompleteVictoryRewardsSlot();
    const VictoryRewardsSlot* const filling = player.EarliestIncompleteVictoryRewardsSlot();
    // With every slot full there is none to fill, so the last one is shown.
    const VictoryRewardsSlot& present = filling ? *filling : slots.back();
    Progress progress;
    progress.slotThresholdCrossed = full && full->newProgress > 0;
    progress.displayed = progress.slotThresholdCrossed ? full->DisplayedProgress() : present.DisplayedProgress();
    // New points can be split over two slots: if 2 filled one and 3 went into the next, added is 5
    // and displayed comes from the filled one. When both pointers mean the same slot, its points
    // are counted once.
    progress.added = present.newProgress + (full && full != &present ? full->newProgress : 0);
    RefreshUI(progress);
}

void VictoryRewardsProgressCounter::RefreshUI(const Progress& progress) {
    ShowPoints(progress.displayed);
    if (m_victoryChestProgressBar) m_victoryChestProgressBar->SetupPips(Requirement());
    ShowPips(progress.displayed, false);
    const int completed = VictoryRewardsHelper::GetCountOfCompletedRewardsSlots();
    const bool hasNext = completed < std::ssize(PlayerManager::Player().VictoryRewardsSlots());
    if (m_nextIndexObjectActive && m_nextIndexTextActive) {
        m_nextIndexObjectActive->SetActive(hasNext);
        // Slots are numbered from zero, as the lanes are. With 4 completed the next is number 4,
        // but if the points have just filled one, the counter still shows that slot, number 3.
        m_nextIndexTextActive->SetText(std::to_string(completed - (progress.slotThresholdCrossed ? 1 : 0)));
    }
    const bool isVip = SeasonPass::IsVip();
    for (const engine::Ref<engine::SceneObject>& part : m_enableWhenVip) ShowPart(part, isVip);
    for (const engine::Ref<engine::SceneObject>& part : m_enableWhenNotVip) ShowPart(part, !isVip);
}

void VictoryRewardsProgressCounter::ShowPoints(int points) const {
    if (m_counterText) m_counterText->SetText(QM::Format("<color=#ffffff>{0}</color>/{1}", points, Requirement()));
}

void VictoryRewardsProgressCounter::ShowPips(int points, bool animated) const {
    if (m_victoryChestProgressBar) m_victoryChestProgressBar->SetVisiblePips(points, animated);
}
