#pragma once

#include <array>
#include <memory>
#include <string>

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "game/frontend/cards/mini_cards.h"
#include "game/online/requests/base_request.h"
#include "game/sim/replay/replay.h"
#include "game/social/ui/feed/feed_event_panel.h"
#include "game/social/ui/feed/player_feed.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/text/ui_text.h"

class FeedEventPanel_Match_ExpandedContent;

// A match. Opened, it fetches the replay once and shows both decks.
class FeedEventPanel_Match : public FeedEventPanel {
public:
    static void Describe(engine::TypeBuilder<FeedEventPanel_Match>& type);

    enum class ReplayDataState { None, Requested, Available, Error };

    void Refresh() override;
    void OnClicked();  // opens or closes it

    const FeedEventMatch* MatchEvent() const { return EventAs<FeedEventMatch>(); }
    const std::array<std::string, 2>& PlayerIds() const { return m_playerIds; }  // as shown: the feed's owner first
    ReplayDataState ReplayState() const { return m_replayDataState; }
    const std::shared_ptr<GameReplay>& Replay() const { return m_replay; }  // none unless it is available

    void OnUpdate() override;

private:
    void ShowSides(const FeedEventMatch& match);
    void ShowGuild(const engine::Ref<UIText>& label, const std::string& guildName) const;
    void ShowArena(const FeedEventMatch& match);
    void ShowViews(int views);
    void RequestReplay();
    void OnReplayReceived(const services::BackendAnswer& response);
    void RefreshExpandedContent();
    void UpdateExpansion();
    void SetFade(float fade);
    float TargetHeight() const { return m_expanded ? m_expandedHeight : m_standardHeight; }

    static constexpr float c_rate = 6;         // a second, of height and fade
    static constexpr float c_quickAnswer = 1;  // seconds for which no spinner is shown

    engine::Ref<UIText> m_playerName1, m_playerName2;
    engine::Ref<UIText> m_playerRank1, m_playerRank2;
    engine::Ref<UIText> m_guildName1, m_guildName2;
    engine::Ref<UIText> m_scoreText1, m_scoreText2;
    engine::Ref<UIText> m_viewCount;
    engine::Color m_guildNameColor, m_guildlessColor;
    engine::Ref<engine::Image> m_tierBG;
    float m_standardHeight = 180;
    float m_expandedHeight = 420;
    engine::Ref<engine::SceneObject> m_expandedContentRoot;
    engine::Ref<FeedEventPanel_Match_ExpandedContent> m_expandedPanelContentTemplate;
    engine::Ref<engine::CanvasGroup> m_expandedContentCanvasGroup;

    std::shared_ptr<GameReplay> m_replay;
    std::array<std::string, 2> m_playerIds;
    bool m_expanded = false;
    float m_expandedContentFade = 0;
    float m_heightLerpFrom = 0;
    float m_heightLerpTimer = 0;
    float m_replayRequestTimer = 0;
    engine::Ref<FeedEventPanel_Match_ExpandedContent> m_expandedContentInstance;
    ReplayDataState m_replayDataState = ReplayDataState::None;
};

// What an opened match shows: the decks, and how to watch and share it.
class FeedEventPanel_Match_ExpandedContent : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<FeedEventPanel_Match_ExpandedContent>& type);

    void Refresh(FeedEventPanel_Match& matchPanel);
    void ReplayButtonPressed();
    void DisabledReplayButtonPressed();  // it can't be watched: tells why
    void ShareButtonPressed();

private:
    void Fill(const GameReplay& replay);
    void Tell(const std::string& title, const std::string& body) const;
    void Share();
    void OnShared(const services::BackendAnswer& response);
    UIDialog_PlayerFeed* PlayerFeed() const { return sceneObject().GetComponentAbove<UIDialog_PlayerFeed>(); }

    engine::Ref<engine::SceneObject> m_errorRoot, m_loadingRoot, m_contentRoot;
    engine::Ref<UIButton_Cor> m_replayButton, m_shareButton;
    engine::Ref<engine::SceneObject> m_sharedMessage;
    std::vector<engine::Ref<MiniDeckDisplay>> m_decks;  // two, in the order of the names

    engine::Ref<FeedEventPanel_Match> m_matchPanel;
};
