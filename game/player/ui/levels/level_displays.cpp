/*
 * Turns points and levels into bars, labels and values that views can bind to. CardLevelBar and
 * LevelProgressDisplay draw the numbers they are handed. PlayerView holds a player and refreshes
 * its bindings whenever player data changes, and LevelProgressView adds level figures on top, each
 * worked out from the level table on demand. Nothing is stored between reads, so the figures
 * follow the player and the table.
 */
#include "game/player/ui/levels/level_displays.h"

#include <algorithm>

#include "game/online/providers/property_provider.h"
#include "game/player/model/player_manager.h"
#include "game/widgets/parts.h"

namespace {

// 30 of 120 gives 0.25. A whole of 0 or less gives 1, a full bar, which also avoids dividing by
// zero. The result is not capped: 150 of 120 gives 1.25.
float ShareOf(int part, int whole) {
    return whole > 0 ? static_cast<float>(part) / static_cast<float>(whole) : 1;
}

}  // namespace

const PlayerLevels& KnownPlayerLevels() {
    // An empty table stands in until the properties have arrived, so callers get a valid reference
    // and need no check. It is static because the reference outlives the call.
    static const PlayerLevels none;
    return PropertyProvider::PlayerLevels() ? *PropertyProvider::PlayerLevels() : none;
}

void CardLevelBar::Describe(engine::TypeBuilder<CardLevelBar>& type) {
    type.Class<engine::Component>("CardLevelBar");
    ENGINE_FIELDS(m_levelProgressBar, m_uiVertexGradient, m_incompleteGradient, m_completeGradient, m_arrowObject);
    type.Operation("LevelProgress", &CardLevelBar::SetLevelProgress);
}

void CardLevelBar::SetLevelProgress(float progress) {
    // The anchors alone set the size: a progress of 0.4 covers the left 40 percent of the parent
    // at full height. The size delta must be 0, or it would be added to that.
    m_levelProgressBar->SetAnchorMin({0, 0});
    m_levelProgressBar->SetAnchorMax({std::clamp(progress, 0.0f, 1.0f), 1});
    m_levelProgressBar->SetSizeDelta({0, 0});
    // A full bar changes its colours and shows the arrow from exactly 1 upwards. The gradient is
    // optional, the bar itself is not.
    if (m_uiVertexGradient) m_uiVertexGradient->SetGradient(progress >= 1 ? m_completeGradient : m_incompleteGradient);
    ShowPart(m_arrowObject, progress >= 1);
}

void LevelProgressDisplay::Describe(engine::TypeBuilder<LevelProgressDisplay>& type) {
    type.Class<engine::Component>("LevelProgressDisplay");
    ENGINE_FIELDS(m_progressLabel, m_progressImage);
}

void LevelProgressDisplay::SetProgress(int levelProgress, int levelTarget) {
    // The label shows the numbers as they come, so 7 of 5 reads "7 / 5".
    m_progressLabel->SetText(std::to_string(levelProgress) + " / " + std::to_string(levelTarget));
    m_progressImage->SetFillAmount(ShareOf(levelProgress, levelTarget));
}

void PlayerView::Describe(engine::TypeBuilder<PlayerView>& type) {
    type.Class<DataBindingView>("PlayerView");
    ENGINE_FIELDS(m_showLocalPlayer);
}

void PlayerView::SetPlayer(PlayerDataPtr playerData) {
    // Stored before the refresh, because the bindings read from the new player.
    m_playerData = std::move(playerData);
    RefreshBindings();
}

void PlayerView::OnEnabled() {
    m_listening.To(Messages::OnPlayerDataRefreshed, this, &PlayerView::OnPlayerDataRefreshed);
    // Messages sent while the view was disabled were not heard, so the local player is fetched
    // again here.
    if (m_showLocalPlayer) OnPlayerDataRefreshed();
}

void PlayerView::OnDisabled() {
    m_listening.Stop();
}

// The local player may be another one by now.
void PlayerView::OnPlayerDataRefreshed() {
    // For any other player the same pointer is set again, just to have the bindings read once
    // more.
    SetPlayer(m_showLocalPlayer ? PlayerManager::Instance()->PlayerData() : m_playerData);
}

void LevelProgressView::Describe(engine::TypeBuilder<LevelProgressView>& type) {
    type.Class<PlayerView>("LevelProgressView");
    type.Member("TotalPoints", &LevelProgressView::TotalPoints);
    type.Member("CurrentLevel", &LevelProgressView::CurrentLevel);
    type.Member("NextLevel", &LevelProgressView::NextLevel);
    type.Member("IsAtMaxLevel", &LevelProgressView::IsAtMaxLevel);
    type.Member("PointsWithinLevel", &LevelProgressView::PointsWithinLevel);
    type.Member("PointsForNextLevel", &LevelProgressView::PointsForNextLevel);
    type.Member("TotalPointsForNextLevel", &LevelProgressView::TotalPointsForNextLevel);
    type.Member("PointsRemainingToNextLevel", &LevelProgressView::PointsRemainingToNextLevel);
    type.Member("ProgressToNextLevel", &LevelProgressView::ProgressToNextLevel);
}

bool LevelProgressView::IsAtMaxLevel() const {
    return KnownPlayerLevels().IsMaxLevel(CurrentLevel());
}

int LevelProgressView::PointsWithinLevel() const {
    return KnownPlayerLevels().GetRelativeXPWithinLevel(TotalPoints());
}

int LevelProgressView::PointsForNextLevel() const {
    return KnownPlayerLevels().GetRelativeXPForNextLevel(CurrentLevel(), TotalPoints());
}

int LevelProgressView::TotalPointsForNextLevel() const {
    // Counted from the very start, unlike PointsForNextLevel, which is relative to the level.
    return KnownPlayerLevels().GetCumulativeXPRequiredForLevel(NextLevel());
}

int LevelProgressView::PointsRemainingToNextLevel() const {
    // With 120 points needed and 30 gained, 90 remain. At the top level there is nothing left to
    // reach, so it is 0 whatever the table says.
    return IsAtMaxLevel() ? 0 : QM::SaturatedDifference(PointsForNextLevel(), PointsWithinLevel());
}

float LevelProgressView::ProgressToNextLevel() const {
    // Through ShareOf, a level that needs no points shows as complete.
    return ShareOf(PointsWithinLevel(), PointsForNextLevel());
}
