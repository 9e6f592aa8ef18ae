#include "game/social/ui/panels/match_panel.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "game/core/text/text.h"
#include "game/frontend/shell/carousel_listener.h"
#include "game/frontend/shell/ui_scene.h"
#include "game/match/arena/arena_definition_data.h"
#include "game/online/requests/record.h"
#include "game/online/requests/request_tracker.h"
#include "game/social/model/feeds/activity_feed_provider.h"
#include "game/social/model/players/social_data_store.h"
#include "game/social/ui/feed/feed_panel.h"
#include "game/social/ui/page/social_screen.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/input/press_button.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/standard_dialogs/ask.h"
#include "game/widgets/parts.h"

namespace {

// None for a tier that this version doesn't know.
const ArenaDefinition* ArenaOf(const FeedEventMatch& match) {
    const ArenaDefinitionData& arenas = ArenaDefinitionData::Instance();
    const ArenaDefinition* const special =
        match.EnvOverride().empty() ? nullptr : arenas.GetSpecialArena(match.EnvOverride());
    if (special) return special;
    const auto found = std::ranges::find(arenas.TieredArenas(), match.MatchTier(), &TieredArenaDefinition::TierNumber);
    return found == arenas.TieredArenas().end() ? nullptr : &*found;
}

}  // namespace

void FeedEventPanel_Match::Describe(engine::TypeBuilder<FeedEventPanel_Match>& type) {
    type.Class<FeedEventPanel>("FeedEventPanel_Match");
    ENGINE_FIELDS(m_playerName1, m_playerName2, m_playerRank1, m_playerRank2, m_guildName1, m_guildName2, m_scoreText1,
                  m_scoreText2, m_viewCount, m_guildNameColor, m_guildlessColor, m_tierBG, m_standardHeight,
                  m_expandedHeight, m_expandedContentRoot, m_expandedPanelContentTemplate,
                  m_expandedContentCanvasGroup);
    type.Operation("OnClicked", &FeedEventPanel_Match::OnClicked);
}

// --- What it tells

void FeedEventPanel_Match::Refresh() {
    if (m_heightLerpTimer <= 0) {
        m_expandedContentRoot->SetActive(m_expanded);
        RootLayoutElement()->SetPreferredHeight(TargetHeight());
    }
    FeedEventPanel::Refresh();
    const FeedEventMatch* const match = MatchEvent();
    if (!match) return;
    ShowSides(*match);
    RefreshExpandedContent();
    ShowArena(*match);
    ShowViews(match->Views());
}

void FeedEventPanel_Match::ShowSides(const FeedEventMatch& match) {
    const int first = match.GetPlayerId(1) == match.PlayerId() ? 1 : 0;
    const std::array<int, 2> sides{first, 1 - first};
    const engine::Ref<UIText> names[] = {m_playerName1, m_playerName2}, ranks[] = {m_playerRank1, m_playerRank2},
                              guilds[] = {m_guildName1, m_guildName2}, scores[] = {m_scoreText1, m_scoreText2};
    const bool hasRanks = match.MatchTier() >= 0 && match.GetPlayerInitialRank(0) && match.GetPlayerInitialRank(1);
    for (std::size_t i = 0; i < sides.size(); ++i) {
        const int side = sides[i];
        m_playerIds[i] = match.GetPlayerId(side);
        names[i]->SetText(match.GetPlayerDisplayName(side));
        ranks[i]->sceneObject().Parent()->SetActive(hasRanks);
        if (hasRanks) ranks[i]->SetText(QM::Format("{0:N0}", *match.GetPlayerInitialRank(side)));
        ShowGuild(guilds[i], match.GetPlayerGuildName(side));
        if (scores[i]) scores[i]->SetText(std::to_string(match.GetPlayerScore(side)));
    }
}

void FeedEventPanel_Match::ShowGuild(const engine::Ref<UIText>& label, const std::string& guildName) const {
    label->SetText(guildName.empty() ? QM::Text::Get("STR_SOCIAL_NO_GUILD") : guildName);
    label->SetColor(guildName.empty() ? m_guildlessColor : m_guildNameColor);
}

void FeedEventPanel_Match::ShowArena(const FeedEventMatch& match) {
    const ArenaDefinition* const arena = m_tierBG ? ArenaOf(match) : nullptr;
    if (arena) m_tierBG->SetSprite(arena->HeaderBackground());
}

void FeedEventPanel_Match::ShowViews(int views) {
    if (!m_viewCount) return;
    m_viewCount->SetText(
        QM::Text::GetFormatted(views == 1 ? "STR_SOCIAL_REPLAY_VIEW" : "STR_SOCIAL_REPLAY_VIEWS", views));
    ShowPart(m_viewCount, views > 0);
}

void FeedEventPanel_Match::RefreshExpandedContent() {
    if (m_expandedContentInstance) m_expandedContentInstance->Refresh(*this);
}

// --- Opened and closed

void FeedEventPanel_Match::OnClicked() {
    m_expanded = !m_expanded;
    m_heightLerpFrom = RootLayoutElement()->PreferredHeight();
    m_heightLerpTimer = 1;
    if (FeedPanel()) FeedPanel()->OnElementExpanded(*this);
    if (m_expanded && m_replayDataState == ReplayDataState::None) RequestReplay();
}

void FeedEventPanel_Match::RequestReplay() {
    if (!MatchEvent()) return;
    m_replayDataState = ReplayDataState::Requested;
    m_expandedContentInstance = engine::Instantiate(*m_expandedPanelContentTemplate, m_expandedContentRoot.Get());
    m_expandedContentInstance->sceneObject().SetActive(true);
    RefreshExpandedContent();
    GSRequestTracker::Send(Replay_RequestDataRequest(MatchEvent()->SessionId()),
                           WhileAlive(this, &FeedEventPanel_Match::OnReplayReceived));
}

// Another player's document: whatever can't be read counts as an error.
void FeedEventPanel_Match::OnReplayReceived(const services::BackendAnswer& response) {
    const auto document = response.HasErrors() ? nullptr : ToDataObject(response.ScriptData().Get("replayData"));
    auto replay = document ? std::make_shared<GameReplay>(document) : nullptr;
    if (replay && !replay->IsValid()) replay = nullptr;
    m_replay = std::move(replay);
    m_replayDataState = m_replay ? ReplayDataState::Available : ReplayDataState::Error;
    RefreshExpandedContent();
}

void FeedEventPanel_Match::OnUpdate() {
    FeedEventPanel::OnUpdate();
    if (m_replayDataState == ReplayDataState::Requested) m_replayRequestTimer += engine::Clock::DeltaTime();
    UpdateExpansion();
}

// Opening, it grows and then shows what is in it; closing, it goes the same way back.
void FeedEventPanel_Match::UpdateExpansion() {
    const float step = engine::Clock::DeltaTime() * c_rate;
    if (m_expanded && m_heightLerpTimer <= 0) {
        const bool isWaiting = m_replayDataState == ReplayDataState::Requested && m_replayRequestTimer <= c_quickAnswer;
        if (!isWaiting && m_expandedContentFade < 1) SetFade(m_expandedContentFade + step);
    } else if (!m_expanded && m_expandedContentFade > 0) {
        SetFade(m_expandedContentFade - step);
    } else if (m_heightLerpTimer > 0) {
        m_heightLerpTimer = std::clamp(m_heightLerpTimer - step, 0.0f, 1.0f);
        const float target = TargetHeight();
        RootLayoutElement()->SetPreferredHeight(target + (m_heightLerpFrom - target) * m_heightLerpTimer);
    }
}

void FeedEventPanel_Match::SetFade(float fade) {
    m_expandedContentFade = std::clamp(fade, 0.0f, 1.0f);
    m_expandedContentCanvasGroup->SetAlpha(m_expandedContentFade);
    m_expandedContentRoot->SetActive(m_expandedContentFade > 0);
}

// --- What is in it

void FeedEventPanel_Match_ExpandedContent::Describe(engine::TypeBuilder<FeedEventPanel_Match_ExpandedContent>& type) {
    type.Class<engine::Component>("FeedEventPanel_Match_ExpandedContent");
    ENGINE_FIELDS(m_errorRoot, m_loadingRoot, m_contentRoot, m_replayButton, m_shareButton, m_sharedMessage, m_decks);
    type.Operation("ReplayButtonPressed", &FeedEventPanel_Match_ExpandedContent::ReplayButtonPressed);
    type.Operation("DisabledReplayButtonPressed", &FeedEventPanel_Match_ExpandedContent::DisabledReplayButtonPressed);
    type.Operation("ShareButtonPressed", &FeedEventPanel_Match_ExpandedContent::ShareButtonPressed);
}

void FeedEventPanel_Match_ExpandedContent::Refresh(FeedEventPanel_Match& matchPanel) {
    using enum FeedEventPanel_Match::ReplayDataState;
    m_matchPanel = matchPanel;
    const FeedEventPanel_Match::ReplayDataState state = matchPanel.ReplayState();
    if (state == Available) Fill(*matchPanel.Replay());
    ShowPart(m_errorRoot, state == Error);
    ShowPart(m_contentRoot, state == Available);
    ShowPart(m_loadingRoot, state == None || state == Requested);
}

void FeedEventPanel_Match_ExpandedContent::Fill(const GameReplay& replay) {
    const bool isCompatible = replay.IsCompatible();
    const bool hidesButtons = replay.ShouldHideActivityButtons();
    const bool isShared = m_matchPanel->MatchEvent() && m_matchPanel->MatchEvent()->Shared();
    m_replayButton->SetInteractable(isCompatible);
    m_shareButton->SetInteractable(isCompatible);
    ShowPart(m_replayButton, !hidesButtons);
    ShowPart(m_shareButton, !hidesButtons && !isShared && PlayerFeed() != nullptr);
    ShowPart(m_sharedMessage, isShared);
    const std::array<std::string, 2>& shown = m_matchPanel->PlayerIds();
    for (int idx = 0; idx < 2; ++idx) {
        const ReplayPlayer& player = replay.GetPlayer(idx);
        const auto side = static_cast<std::size_t>(std::ranges::find(shown, player.PlayerId()) - shown.begin());
        if (side < m_decks.size()) m_decks[side]->Refresh(player.Deck());
    }
}

// Inside the player's feed a queued dialog would come after it.
void FeedEventPanel_Match_ExpandedContent::Tell(const std::string& title, const std::string& body) const {
    if (UIDialog_PlayerFeed* const dialog = PlayerFeed()) return dialog->MessageBox()->Show(title, body, "STR_OK", {});
    Ask({.title = title, .body = body, .buttons = {Yes("STR_OK")}});
}

void FeedEventPanel_Match_ExpandedContent::ReplayButtonPressed() {
    if (!m_matchPanel->Replay()->AreBundlesCompatible(true, PlayerFeed() != nullptr)) return;
    FrontEndCarouselListener::StartLocalMatch_Replay(m_matchPanel->Replay());
    const FeedPtr& feed = m_matchPanel->Feed();
    if (feed->FeedType() == FeedType::Guild) {
        GSRequestTracker::Send(Feeds_MarkReplayAsViewedRequest(feed->FeedId(), m_matchPanel->FeedEvent()->EventId()));
    }
    // Where the talk goes on.
    if (ScreenManager::Instance()->IsScreenActive<SocialScreen>()) FrontEndUIScene::SetReturnScreen("SocialScreen");
    if (UIDialogManager::Instance()->IsDialogActive()) UIDialogManager::Instance()->CompleteCurrentDialog(std::nullopt);
}

void FeedEventPanel_Match_ExpandedContent::DisabledReplayButtonPressed() {
    if (!m_matchPanel->Replay()->AreBundlesCompatible(true, PlayerFeed() != nullptr)) return;
    Tell("STR_SOCIAL_VIEW_REPLAY", "STR_SOCIAL_REPLAY_UNAVAILABLE");
}

// --- Shown to the guild

void FeedEventPanel_Match_ExpandedContent::ShareButtonPressed() {
    UIDialog_PlayerFeed* const dialog = PlayerFeed();
    if (!dialog) return;
    if (SocialDataStore::Instance()->PlayerGuildState() == PlayerGuildState::NotInGuild)
        return Tell("STR_SOCIAL_SHARE_REPLAY", "STR_SOCIAL_SHARE_REPLAY_NOGUILD");
    dialog->MessageBox()->Show("STR_SOCIAL_SHARE_REPLAY", "STR_SOCIAL_SHARE_REPLAY_DETAILS", "STR_OK", "STR_CANCEL",
                               [content = engine::Ref(this)](UIMessageBox::Result result) {
                                   if (content && result == UIMessageBox::Result::OK) content->Share();
                               });
}

void FeedEventPanel_Match_ExpandedContent::Share() {
    m_shareButton->SetInteractable(false);
    GSRequestTracker::Send(Feeds_ShareReplayRequest(m_matchPanel->FeedEvent()->EventId()),
                           WhileAlive(this, &FeedEventPanel_Match_ExpandedContent::OnShared));
}

// The player is led to where his guild sees it.
void FeedEventPanel_Match_ExpandedContent::OnShared(const services::BackendAnswer& response) {
    if (response.HasErrors()) {
        if (PlayerFeed()) Tell("STR_SOCIAL_SHARE_REPLAY", "STR_SOCIAL_REPLAY_SHARING_FAILED");
        return;
    }
    if (UIDialogManager::Instance()->IsDialogActive()) UIDialogManager::Instance()->CompleteCurrentDialog(std::nullopt);
    PressButton("NavBarOverlay", "SocialNavButton");
    const engine::Ref<ScreenManager> screens = ScreenManager::Instance();
    auto* const page = screens ? screens->GetLoadedScreenByType<SocialScreen>() : nullptr;
    if (page) page->ActivatePage(SocialScreen::c_defaultTabPageId);
}
