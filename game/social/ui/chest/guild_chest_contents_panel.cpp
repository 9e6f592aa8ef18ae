/*
 * Lets the player page through the levels of an event and see the rewards of each. Refresh takes
 * over the event and its state, then hands one level to RefreshChestPreview, which sets the texts,
 * the picture and, through ShowContents, the rewards. The arrows go through Browse to the same
 * preview. A browsed level outlives a Refresh of a running event, but not the hiding of the panel.
 */
#include "game/social/ui/chest/guild_chest_contents_panel.h"

#include <algorithm>

#include "game/audio/playback/audio_controller.h"
#include "game/core/text/text.h"
#include "game/widgets/parts.h"

void GuildChestContentsPanel::Describe(engine::TypeBuilder<GuildChestContentsPanel>& type) {
    type.Class<engine::Component>("GuildChestContentsPanel");
    ENGINE_FIELDS(m_chest2DDisplay, m_titleContentComplete, m_titleContentActive, m_leftArrowButton, m_rightArrowButton,
                  m_activeTitle, m_activeSubtitle, m_claimableTitle, m_rewardsPanel, m_gachaContentsPreview,
                  m_audioOnArrowButtonClick);
    type.Operation("OnPressedLeftArrow", &GuildChestContentsPanel::OnPressedLeftArrow);
    type.Operation("OnPressedRightArrow", &GuildChestContentsPanel::OnPressedRightArrow);
}

// Forgetting both means that the next showing starts at the first level again and may ask once
// more for rewards that never came.
void GuildChestContentsPanel::OnDisabled() {
    m_selectedChestLevel = c_noneBrowsed;
    m_askedFor.clear();
}

void GuildChestContentsPanel::Refresh(const GuildChestEventPtr& event, int level, bool claimable, bool locked) {
    if (event != m_chestEvent) m_askedFor.clear();  // after a lost connection it is another object, which knows nothing
    m_chestEvent = event;
    m_currentChestLevel = level;
    m_locked = locked;
    ShowPart(m_titleContentComplete, event && claimable);
    ShowPart(m_titleContentActive, event && !claimable);
    ShowPart(m_leftArrowButton, event && !claimable);
    ShowPart(m_rightArrowButton, event && !claimable);
    if (!event) {
        ShowPart(m_rewardsPanel, false);
        // Past this point m_chestEvent is used without a test, so a missing event has to leave
        // here.
        return m_chest2DDisplay->Refresh(level, true);
    }
    if (claimable) {
        m_claimableTitle->SetText(QM::Text::GetFormatted("STR_SOCIAL_CHEST_RESULTS", level));
        // A finished event shows only the level it ended with, so an earlier choice is dropped.
        m_selectedChestLevel = c_noneBrowsed;
        return RefreshChestPreview(level);
    }
    // The level may have risen since the last call, so the choice is fitted in again: browsing 2
    // when the guild reaches 3 moves the page to 3. With nothing browsed only the arrows change.
    SetSelectedChestLevelAndUpdateArrows(m_selectedChestLevel);
    RefreshChestPreview(m_selectedChestLevel == c_noneBrowsed ? FirstLevel() : m_selectedChestLevel);
}

// --- Browsing

int GuildChestContentsPanel::FirstLevel() const {
    // Levels already passed are not offered: at level 3 browsing begins at 3, and at level 0 it
    // begins at 1.
    return std::max(m_currentChestLevel, 1);
}

void GuildChestContentsPanel::SetSelectedChestLevelAndUpdateArrows(int targetLevel) {
    const int last = m_chestEvent->MaxLevel();
    // A negative target leaves the choice as it is. The lower bound is applied last and so wins if
    // it should lie above the last level, a case that std::clamp does not allow.
    if (targetLevel >= 0) m_selectedChestLevel = std::max(FirstLevel(), std::min(targetLevel, last));
    const int shown = m_selectedChestLevel == c_noneBrowsed ? FirstLevel() : m_selectedChestLevel;
    m_leftArrowButton->SetInteractable(FirstLevel() < shown);
    m_rightArrowButton->SetInteractable(shown < last);
}

void GuildChestContentsPanel::Browse(int step) {
    if (!m_chestEvent) return;
    // The step needs a real level to start from, not the -1 that stands for none. As the first
    // level is at least 1, a step back gives 0 at the lowest, which is still a target and is
    // raised to the first level.
    if (m_selectedChestLevel == c_noneBrowsed) m_selectedChestLevel = FirstLevel();
    SetSelectedChestLevelAndUpdateArrows(m_selectedChestLevel + step);
    RefreshChestPreview(m_selectedChestLevel);
    AudioController::Play(m_audioOnArrowButtonClick);
}

// --- One level

void GuildChestContentsPanel::RefreshChestPreview(int level) {
    // At level 0 the preview of level 1 is not reached yet, so it looks locked whatever m_locked
    // says.
    const bool isReached = level <= m_currentChestLevel;
    m_activeTitle->SetText(QM::Text::GetFormatted("STR_SOCIAL_CHEST_LEVELN", level));
    m_activeSubtitle->SetText(QM::Text::Get(isReached ? "STR_SOCIAL_CHEST_REWARDS" : "STR_SOCIAL_CHEST_LOCKEDREWARDS"));
    ShowContents(level);
    m_chest2DDisplay->Refresh(level, !isReached || m_locked);
}

void GuildChestContentsPanel::ShowContents(int level) {
    const std::optional<GachaPotentialRewards> contents = m_chestEvent->GetGachaRewards(level);
    ShowPart(m_rewardsPanel, contents.has_value());
    if (contents) return m_gachaContentsPreview->Populate(*contents);
    // The insertion succeeds only the first time for this event and level, so repeated refreshes
    // do not send the request again while the answer is on its way.
    if (m_askedFor.emplace(m_chestEvent->ChestIdx(), level).second) m_chestEvent->RequestGachaRewards(level);
}
