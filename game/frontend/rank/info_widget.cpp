#include "game/frontend/rank/info_widget.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "engine/time/clock.h"
#include "game/battleview/results/rewards.h"
#include "game/core/messages/screen_messages.h"
#include "game/core/services/tutorial_progress.h"
#include "game/core/text/text.h"
#include "game/frontend/player/info_overlay.h"
#include "game/meta/progression/model/messages.h"
#include "game/meta/progression/model/seasons/seasons_provider.h"
#include "game/meta/progression/model/tier_ladder.h"
#include "game/meta/progression/model/track/rewards.h"
#include "game/online/providers/property_provider.h"
#include "game/player/model/cards/unit_definitions_provider.h"
#include "game/player/model/currencies.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_messages.h"
#include "game/social/presence/social_messages.h"
#include "game/widgets/currency/currency_assets.h"
#include "game/widgets/display/timelines/meta_anim_timelines.h"
#include "game/widgets/parts.h"

namespace {

const RovorodRewardsProgressProvider& RewardTrack() {
    return *RovorodRewardsProgressProvider::Instance();
}

std::string HexDigitsOf(engine::Color color) {
    const engine::Color32 bytes = engine::ToColor32(color);
    char digits[9];
    std::snprintf(digits, sizeof digits, "%02X%02X%02X%02X", bytes.r, bytes.g, bytes.b, bytes.a);
    return digits;
}

}  // namespace

void RovorodInfoWidget::Describe(engine::TypeBuilder<RovorodInfoWidget>& type) {
    type.Class<engine::Component>("RovorodInfoWidget");
    ENGINE_FIELDS(m_panelRoot, m_tierView, m_tierProgressionTextColour, m_rewardIcon, m_rewardCardTypeSprites,
                  m_rankPointIncreaseAnimationTime, m_tierChangedEvent, m_tierContentTweens, m_DEBUG_RealmSkipBtnsRoot);
    type.Member("IsReady", &RovorodInfoWidget::IsReady);
    type.Member("DisplayedRankPoints", &RovorodInfoWidget::DisplayedRankPoints);
    type.Member("DisplayedRankPointsToNextTier", &RovorodInfoWidget::DisplayedRankPointsToNextTier);
    type.Member("DisplayedTier", &RovorodInfoWidget::DisplayedTier);
    type.Member("DisplayedNextTier", &RovorodInfoWidget::DisplayedNextTier);
    type.Member("ProgressToNextTier", &RovorodInfoWidget::ProgressToNextTier);
    type.Member("TierBGSprite", [](const RovorodInfoWidget& widget) { return widget.m_tierView->HeaderBackground(); });
    type.Member("RewardProgressionLabel", &RovorodInfoWidget::RewardProgressionLabel);
    type.Member("RewardProgressFloat", &RovorodInfoWidget::RewardProgressFloat);
    type.Member("RewardReadyToClaim", &RovorodInfoWidget::RewardReadyToClaim);
    type.Member("GetFormattedTierText", &RovorodInfoWidget::GetFormattedTierText);
    type.Operation("OnWidgetClicked", &RovorodInfoWidget::OnWidgetClicked);
    type.Operation("GoToSocialScreen", &RovorodInfoWidget::GoToSocialScreen);
}

// --- Its life

void RovorodInfoWidget::Listen() {
    m_listening.To(Messages::OnPlayerGuildStateChanged, this, &RovorodInfoWidget::RefreshUI);
    m_listening.To(Messages::OnPlayerDataRefreshed, this, &RovorodInfoWidget::RefreshUI);
    m_listening.To(Messages::OnRovorodRewardsDataReceived, this, &RovorodInfoWidget::RefreshUI);
    m_listening.To(Messages::OnGotNewActiveSeason, this, &RovorodInfoWidget::OnGotNewActiveSeason);
    m_listening.To(Messages::OnBackEndStateChange, this, &RovorodInfoWidget::OnBackEndStateChange);
    m_listening.To(Messages::OnShowRankPointsChange, this, &RovorodInfoWidget::ShowRankPointsChange);
    m_listening.To(Messages::OnShowRankPointsChangeImitation, this, &RovorodInfoWidget::ShowRankPointsChangeImitation);
    m_listening.To(Messages::OnSetRankPointsImmediate, this, &RovorodInfoWidget::SetRankPointsImmediate);
    m_listening.To(Messages::OnFTUE_ShowInfoOverlayTierContent, this, &RovorodInfoWidget::OnShowTierContent);
    m_listening.To(Messages::OnEnterTierProgressionScreen, this, &RovorodInfoWidget::MarkChanged);
    m_listening.To(Messages::OnShowHomeScreen, this, &RovorodInfoWidget::MarkChanged);
}

void RovorodInfoWidget::OnCreated() {
    m_raycaster = GetComponent<engine::CanvasRaycaster>();
    ShowPart(m_DEBUG_RealmSkipBtnsRoot, false);
}

void RovorodInfoWidget::OnEnabled() {
    Listen();
    RefreshUI();
}

void RovorodInfoWidget::OnDisabled() {
    m_listening.Stop();
    StopAllRoutines();
}

void RovorodInfoWidget::OnUpdate() {
    PlayerWidget::TakeNoInputUnderDialogs(m_raycaster);
}

void RovorodInfoWidget::OnWidgetClicked() {
    PlayerWidget::OpenProfile(m_panelRoot);
}

void RovorodInfoWidget::GoToSocialScreen() {
    PlayerWidget::GoToSocialScreen();
}

void RovorodInfoWidget::OnBackEndStateChange(BackEndState state) {
    if (state == BackEndState::Authenticated) RefreshUI();
}

void RovorodInfoWidget::OnShowTierContent(const std::string& /*text*/) {
    if (m_tierContentTweens) m_tierContentTweens->Play(ITweenable::Direction::Forward);
}

// --- What it shows

int RovorodInfoWidget::DisplayedNextTier() const {
    return m_displayedTier == 0 ? 1 : std::min(m_displayedTier + 1, CurrentLadder().NumTiers());
}

int RovorodInfoWidget::DisplayedRankPointsToNextTier() const {
    return std::max(0, CurrentLadder().GetMinRankPointsForTier(DisplayedNextTier()) - m_displayedRankPoints);
}

float RovorodInfoWidget::ProgressToNextTier() const {
    return CurrentLadder().GetProgressToNextTier(m_displayedTier, m_displayedRankPoints);
}

std::string RovorodInfoWidget::RewardProgressionLabel() const {
    const RovorodRewardItem* const next = RewardTrack().GetNextRewardItem();
    const int target = next ? next->rankPointsRequired : CurrentLadder().GetMinRankPointsForTier(m_displayedTier + 1);
    return QM::Format("{0} / <color=#{1}>{2}</color>", m_displayedRankPoints, HexDigitsOf(m_tierProgressionTextColour),
                      target);
}

float RovorodInfoWidget::RewardProgressFloat() const {
    const RovorodRewardItem* const next = RewardTrack().GetNextRewardItem();
    if (!next) return ProgressToNextTier();
    const auto last = static_cast<float>(RewardTrack().GetPointsForLastClaimableReward());
    const float span = static_cast<float>(next->rankPointsRequired) - last;
    return span > 0 ? std::clamp((static_cast<float>(m_displayedRankPoints) - last) / span, 0.0f, 1.0f) : 1;
}

bool RovorodInfoWidget::RewardReadyToClaim() const {
    return !TierLadder::Get().IsActive() && RewardTrack().RewardReadyToClaim();
}

std::string RovorodInfoWidget::GetFormattedTierText() const {
    if (!m_tierView->IsLeague()) return QM::Text::GetFormatted("STR_PLAYER_PROFILE_REALM", m_displayedTier);
    return m_tierView->ArenaDefinition() ? m_tierView->ArenaDefinition()->Subtitle() : std::string();
}

bool RovorodInfoWidget::ShouldDisplayTutorialTier() {
    return !TutorialProgress::Get().IsLastSetComplete() &&
           PlayerManager::Player().VisibleRankPoints() < ProgressionSettings::c_battlePointsForTierAfterFTUE;
}

void RovorodInfoWidget::Display(int rankPoints, int heldTier) {
    m_displayedRankPoints = rankPoints;
    DisplayTier(CurrentLadder().GetTierForRankPoints(rankPoints, heldTier));
}

void RovorodInfoWidget::DisplayTier(int tier) {
    m_displayedTier = ShouldDisplayTutorialTier() ? 0 : tier;
    m_tierView->SetTier(m_displayedTier);
    MarkChanged();
}

void RovorodInfoWidget::RefreshUI() {
    const bool isOnline = GameServerBackend::IsSignedIn() && PropertyProvider::ArePropertiesLoaded() &&
                          RewardTrack().IsReady() && SeasonsProvider::Instance()->HasActiveSeason();
    if (!isOnline && !PlayerWidget::CanShowOffline()) return;  // what was shown stays
    m_isReady = true;
    // A count that runs would jump back for a frame.
    if (m_tierPointAnimationRoutine.IsDone())
        Display(PlayerManager::Player().VisibleRankPoints(), PlayerManager::Player().Tier());
    RefreshRewardIcon();
}

void RovorodInfoWidget::RefreshRewardIcon() {
    const RovorodRewardItem* const next = RewardTrack().GetNextRewardItem();
    ShowPart(m_rewardIcon, next != nullptr);
    if (!next || !m_rewardIcon) return;
    if (const UnitDefinition* const unit = UnitDefinitionsProvider::Instance()->GetUnitDefinition(next->unitId)) {
        const auto rarity = static_cast<std::size_t>(unit->Rarity());
        if (rarity < m_rewardCardTypeSprites.size()) m_rewardIcon->SetSprite(m_rewardCardTypeSprites[rarity]);
    } else if (const std::optional<CurrencyType> currency = CurrencyHelper::Find(next->currencyType)) {
        m_rewardIcon->SetSprite(CurrencyAssets::GetAssets(*currency).UISprite);
    }
}

void RovorodInfoWidget::MarkChanged() {
    DataBinding::MarkChanged(*this);
}

// --- After a match

void RovorodInfoWidget::CountRankChangeAsShown() {
    PlayerData& player = PlayerManager::Player();
    player.SetPendingVisibleRankPointChange(0);
    if (player.PendingTierChange() < 0) player.SetPendingTierChange(0);
}

// Before a demotion the margin alone may have held the player in his tier.
void RovorodInfoWidget::SetRankPointsImmediate() {
    const PlayerData& player = PlayerManager::Player();
    Display(player.VisibleRankPoints(), player.PendingTierChange() < 0 ? player.Tier() : m_displayedTier);
}

void RovorodInfoWidget::ShowRankPointsChange() {
    const PlayerData& player = PlayerManager::Player();
    if (player.PendingVisibleRankPointChange() == 0) return SetRankPointsImmediate();
    StartCount(player.VisibleRankPoints(), player.RankPoints(), nullptr, {});
}

// The count begins when the first trophy has arrived.
void RovorodInfoWidget::ShowRankPointsChangeImitation(int from, int to) {
    StopRoutine(m_tierPointAnimationRoutine);
    const engine::Ref<MetaAnimTimelineManager> timelines = MetaAnimTimelines::Find();
    const std::string timelineId = from < to ? "RankPointsIncrease" : "RankPointsDecrease";
    const auto count = [self = engine::Ref<RovorodInfoWidget>(this), from, to, timelines, timelineId] {
        if (self && self->IsActiveAndEnabled()) self->StartCount(from, to, timelines, timelineId);
    };
    if (timelines &&
        timelines->TriggerTimeline(timelineId, count) == MetaAnimTimelineManager::TriggerTimelineResult::Success)
        return;
    StartCount(from, to, nullptr, {});
}

void RovorodInfoWidget::StartCount(int from, int to, engine::Ref<MetaAnimTimelineManager> timelines,
                                   const std::string& timelineId) {
    StopRoutine(m_tierPointAnimationRoutine);
    m_tierPointAnimationRoutine = StartRoutine(AnimateRankPoints(from, to, timelines, timelineId));
}

engine::Routine RovorodInfoWidget::AnimateRankPoints(int from, int to, engine::Ref<MetaAnimTimelineManager> timelines,
                                                     std::string timelineId) {
    const double seconds = std::max(m_rankPointIncreaseAnimationTime, 0.001f);
    for (double elapsed = 0; elapsed < seconds; co_await engine::NextFrame{}) {
        elapsed += engine::Clock::DeltaTime();
        const int tierBefore = m_displayedTier;
        Display(static_cast<int>(std::lround(std::lerp(from, to, std::min(elapsed / seconds, 1.0)))), tierBefore);
        if (m_displayedTier != tierBefore) m_tierChangedEvent.Raise();
    }
    CountRankChangeAsShown();
    m_displayedRankPoints = PlayerManager::Player().RankPoints();  // with what has come meanwhile
    DisplayTier(PlayerManager::Player().ActualTier());
    if (timelines) timelines->CompleteTimeline(timelineId, false);
}
