/*
 * Declares the panel of one chapter, which owns a copy of its tier along with the rune slots and
 * achievement panels made for it. Populate is the way in for new data; the private steps it calls
 * read the stored tier rather than taking it as an argument, so it has to be stored before they
 * run.
 */
#pragma once

#include <vector>

#include "engine/canvas/image.h"
#include "game/meta/quests/model/achievements/achievement_records.h"
#include "game/meta/quests/ui/achievements/achievement_panel.h"
#include "game/meta/quests/ui/achievements/achievement_rune_slot.h"

// A chapter: its runes with the comet in their middle, and below them its achievements. Its panels are reused, never
// destroyed.
class AchievementsTierPanel : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<AchievementsTierPanel>& type);

    void Populate(const AchievementTier& tier, int tierIndex, bool onEnable);  // the last: the list has just opened
    void SetupRunes(bool showVFX);
    void RequestClaim();
    void ToggleAchievementsView();
    void ShowTooltip(engine::RectTransform& target) const;

private:
    void ShowState() const;
    void ShowAchievements(bool onEnable);
    void ShowContentsOfChest() const;

    // Place in the list from 0, and -1 until populated. It is what a chest claim is identified by.
    int m_tierIndex = -1;
    AchievementTier m_tier;
    // Tells a filled tier from the default one.
    bool m_populated = false;
    engine::Ref<AchievementPanel> m_entryTemplate;
    engine::Ref<engine::SceneObject> m_entryParent;
    engine::Ref<UIText> m_title, m_description;
    engine::Ref<UIButton_Cor> m_claimButton;
    engine::Ref<engine::SceneObject> m_lockedUI, m_completeUI, m_claimedUI, m_chestUI;
    engine::Ref<engine::Image> m_tierSpecificImage;
    engine::Color m_claimedColor;
    engine::Ref<AchievementRuneSlot> m_chestRuneTemplate;
    engine::Ref<engine::SceneObject> m_chestRuneParent, m_runeSpacer;

    std::vector<engine::Ref<AchievementPanel>> m_achievementEntryList;
    std::vector<engine::Ref<AchievementRuneSlot>> m_runeSlots;
};
