/*
 * Shows one chapter from its own copy of the tier: texts and state first, then the runes, then the
 * achievement panels. Whether the list has just opened decides two things: runes are lit with
 * effects only on a later update, and a fully claimed chapter is folded up only on opening. The
 * buttons work from the same copy and index, so they act on what was last populated.
 */
#include "game/meta/quests/ui/achievements/achievements_tier_panel.h"

#include <algorithm>

#include "game/core/text/text.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/chests/ui/previews/gacha_details_tooltip.h"
#include "game/meta/quests/ui/achievements/achievement_assets.h"
#include "game/widgets/parts.h"

void AchievementsTierPanel::Describe(engine::TypeBuilder<AchievementsTierPanel>& type) {
    type.Class<engine::Component>("AchievementsTierPanel");
    ENGINE_FIELDS(m_entryTemplate, m_entryParent, m_title, m_description, m_claimButton, m_lockedUI, m_completeUI,
                  m_claimedUI, m_chestUI, m_tierSpecificImage, m_claimedColor, m_chestRuneTemplate, m_chestRuneParent,
                  m_runeSpacer);
    type.Operation("RequestClaim", &AchievementsTierPanel::RequestClaim);
    type.Operation("ToggleAchievementsView", &AchievementsTierPanel::ToggleAchievementsView);
    // The operation is bound to the method without arguments, which supplies the chest as the
    // target for the public ShowTooltip.
    type.Operation("ShowTooltip", &AchievementsTierPanel::ShowContentsOfChest);
}

void AchievementsTierPanel::Populate(const AchievementTier& tier, int tierIndex, bool onEnable) {
    // A copy, because the buttons and the toggle read it long after the caller's reference has
    // been used.
    m_tier = AchievementTier(tier);
    m_tierIndex = tierIndex;
    WriteLabel(m_title, QM::Text::GetIfNotNullOrEmpty(m_tier.chapterNameLocId));
    WriteLabel(m_description, QM::Text::GetIfNotNullOrEmpty(m_tier.tierNameLocId));
    if (m_tierSpecificImage) m_tierSpecificImage->SetSprite(AchievementAssets::GetTierSpriteById(m_tier.tierId));
    ShowState();
    SetupRunes(!onEnable);
    ShowAchievements(onEnable);
    m_populated = true;
}

void AchievementsTierPanel::ShowState() const {
    // Complete and claimed are separate flags: a finished chapter counts as claimable only until
    // its chest is taken. A locked one can still show the complete part, but not the claim button.
    const bool isClaimable = m_tier.complete && !m_tier.claimed;
    ShowPart(m_claimButton, isClaimable && !m_tier.locked);
    ShowPart(m_lockedUI, m_tier.locked);
    ShowPart(m_completeUI, isClaimable);
    ShowPart(m_claimedUI, m_tier.claimed);
    ShowPart(m_chestUI, !m_tier.claimed);
    if (m_tier.claimed && m_description) m_description->SetColor(m_claimedColor);
}

void AchievementsTierPanel::SetupRunes(bool showVFX) {
    const std::vector<Quest>& achievements = m_tier.achievements;
    // Slots are only added. If the chapter has fewer achievements than slots, the loop below hides
    // the rest.
    while (m_runeSlots.size() < achievements.size())
        m_runeSlots.emplace_back(engine::Instantiate(*m_chestRuneTemplate, m_chestRuneParent.Get()));
    // Integer division puts the spacer in the middle: with 6 achievements it gets index 3, and
    // with 5 it gets index 2, leaving the larger half behind it.
    if (m_runeSpacer) m_runeSpacer->SetSiblingIndex(static_cast<int>(achievements.size() / 2));
    for (std::size_t i = 0; i < m_runeSlots.size(); ++i) {
        ShowPart(m_runeSlots[i], i < achievements.size());
        if (i >= achievements.size()) continue;
        m_runeSlots[i]->Assign(AchievementAssets::GetAchievementSpriteById(achievements[i].questId),
                               static_cast<int>(i));
        // Once the whole chapter is claimed its runes light up quietly, even on an update. Slots
        // that are already lit ignore the call.
        if (achievements[i].claimed) m_runeSlots[i]->Show(showVFX && !m_tier.claimed);
    }
}

void AchievementsTierPanel::ShowAchievements(bool onEnable) {
    const std::vector<Quest>& achievements = m_tier.achievements;
    while (m_achievementEntryList.size() < achievements.size()) {
        m_achievementEntryList.emplace_back(engine::Instantiate(*m_entryTemplate, m_entryParent.Get()));
        ShowPart(m_achievementEntryList.back(), true);
    }
    for (std::size_t i = 0; i < m_achievementEntryList.size(); ++i) {
        AchievementPanel& panel = *m_achievementEntryList[i];
        ShowPart(m_achievementEntryList[i], i < achievements.size());
        if (i >= achievements.size()) continue;
        // Indices and lock are set even while the chapter is inactive. The quest's data is filled
        // in only when it is active in the hierarchy, and after these two.
        panel.SetIndices(m_tierIndex, static_cast<int>(i));
        panel.SetLocked(m_tier.locked);
        if (sceneObject().IsActiveInHierarchy()) panel.PopulateData(achievements[i]);
    }
    // Folding is left to the moment of opening, so an update doesn't close a chapter the player
    // has just unfolded. An empty list also passes all_of, so a claimed chapter without
    // achievements folds too.
    if (m_tier.claimed && onEnable && std::ranges::all_of(achievements, &Quest::claimed))
        ShowPart(m_entryParent, false);
}

// --- Its comet

void AchievementsTierPanel::RequestClaim() {
    if (!m_tier.complete) return;
    GachaManager::Instance()->ClaimAndOpen(GachaClaimType::AchievementTierChest, m_tierIndex,
                                           [panel = engine::Ref(this)](bool gotData) {
                                               if (panel && gotData) ShowPart(panel->m_entryParent, false);
                                           });
}

void AchievementsTierPanel::ShowTooltip(engine::RectTransform& target) const {
    if (!GachaDetailsTooltip::Instance()) return;
    using enum CorvaneTooltip::TooltipPlacement;
    GachaDetailsTooltip::Instance()->ShowGacha("AchievementTierChest", &target, Bottom, Top);
}

void AchievementsTierPanel::ShowContentsOfChest() const {
    if (m_chestUI) ShowTooltip(*engine::RectTransform::Of(*m_chestUI));
}

// Of a claimed chapter, which opens folded up.
void AchievementsTierPanel::ToggleAchievementsView() {
    // Before the first Populate the tier holds only defaults, so the toggle does nothing until
    // then.
    if (m_populated && m_tier.claimed) m_entryParent->SetActive(!m_entryParent->IsActive());
}
