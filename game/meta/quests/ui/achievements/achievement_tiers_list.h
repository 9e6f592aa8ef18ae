/*
 * Declares the scrolling list of chapters, whose two ways in, enabling and the update message,
 * both end in Populate and differ in its onEnable flag.
 */
#pragma once

#include <vector>

#include "game/core/messages/listening.h"
#include "game/meta/quests/ui/achievements/achievements_tier_panel.h"
#include "game/ui/scrolling/snap_element_to_top.h"

// All chapters of achievements. It opens at the first one that is still to be done.
class AchievementTiersList : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<AchievementTiersList>& type);

    void Populate(const std::vector<AchievementTier>& tiers, bool onEnable);
    // Passing false keeps the scroll position and lets newly claimed runes play their effects.
    void UpdateTiers(const std::vector<AchievementTier>& tiers) { Populate(tiers, false); }

    void OnEnabled() override;
    void OnDisabled() override { m_listening.Stop(); }

private:
    engine::Routine ScrollTo(engine::Ref<AchievementsTierPanel> tier) const;

    engine::Ref<AchievementsTierPanel> m_tierTemplate;
    engine::Ref<engine::SceneObject> m_tierParent;
    engine::Ref<SnapVerticalScrollElementToTop> m_scrollSnap;

    // Index i belongs to tiers[i], and panels are added at the end only.
    std::vector<engine::Ref<AchievementsTierPanel>> m_tierPanelList;
    engine::RoutineHandle m_snapRoutine;
    QM::Listening m_listening;
};
