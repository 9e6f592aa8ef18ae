/*
 * Fills one panel for each chapter, from the provider's tiers when the list is enabled and from
 * messages while it stays open. Panels are kept by position and made only when there are too few.
 * Only the filling on enabling also scrolls, so an update doesn't move the list under the player.
 */
#include "game/meta/quests/ui/achievements/achievement_tiers_list.h"

#include "game/meta/quests/model/achievements/achievements_provider.h"
#include "game/meta/quests/model/messages.h"
#include "game/widgets/parts.h"

void AchievementTiersList::Describe(engine::TypeBuilder<AchievementTiersList>& type) {
    type.Class<engine::Component>("AchievementTiersList");
    ENGINE_FIELDS(m_tierTemplate, m_tierParent, m_scrollSnap);
}

void AchievementTiersList::OnEnabled() {
    const std::vector<AchievementTier>& tiers = AchievementsProvider::Instance()->AchievementTiers();
    if (!tiers.empty()) Populate(tiers, true);
    m_listening.To(Messages::OnAchievementsReceived, this, &AchievementTiersList::UpdateTiers);
}

void AchievementTiersList::Populate(const std::vector<AchievementTier>& tiers, bool onEnable) {
    engine::Ref<AchievementsTierPanel> firstOpen;
    for (std::size_t i = 0; i < tiers.size(); ++i) {
        if (i == m_tierPanelList.size()) {
            m_tierPanelList.emplace_back(engine::Instantiate(*m_tierTemplate, m_tierParent.Get()));
            ShowPart(m_tierPanelList.back(), true);
        }
        m_tierPanelList[i]->Populate(tiers[i], static_cast<int>(i), onEnable);
        if (onEnable && !firstOpen && !tiers[i].claimed && !tiers[i].locked) firstOpen = m_tierPanelList[i];
    }
    if (!firstOpen) return;
    // A scroll still pending from an earlier opening would compete with the new one.
    StopRoutine(m_snapRoutine);
    m_snapRoutine = StartRoutine(ScrollTo(firstOpen));
}

engine::Routine AchievementTiersList::ScrollTo(engine::Ref<AchievementsTierPanel> tier) const {
    // Waiting lets panels made in this frame take their places first. The panel may be gone by
    // then, hence the check.
    co_await engine::EndOfFrame{};
    if (tier) m_scrollSnap->MoveElementToTop(tier->transform());
}
