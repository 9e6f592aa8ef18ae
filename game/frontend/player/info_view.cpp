#include "game/frontend/player/info_view.h"

#include <utility>

#include "game/match/flow/game_manager.h"
#include "game/match/players/player.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_messages.h"
#include "game/widgets/parts.h"

void PlayerInfoView::Describe(engine::TypeBuilder<PlayerInfoView>& type) {
    type.Class<DataBindingView>("PlayerInfoView");
    ENGINE_FIELDS(m_displayActivePlayer);
    type.Member("HasValidPlayer", &PlayerInfoView::HasValidPlayer);
    type.Member("DisplayName", &PlayerInfoView::DisplayName);
    type.Member("Tier", &PlayerInfoView::Tier);
    type.Member("RankPoints", &PlayerInfoView::RankPoints);
    type.Member("HighestRankPoints", &PlayerInfoView::HighestRankPoints);
    type.Member("PlayerLevel", &PlayerInfoView::PlayerLevel);
    type.Member("XP", &PlayerInfoView::XP);
}

void PlayerInfoView::SetPlayer(QM::QMDataObjectPtr record) {
    m_playerData = std::move(record);
    m_player.reset();
}

void PlayerInfoView::SetPlayer(const Player* player) {
    m_playerData = nullptr;
    m_player.reset();
    if (player) m_player = Figures{player->DisplayName(), player->Tier(), player->RankPoints(), -1, player->Level(), 0};
    RefreshBindings();
}

PlayerDataPtr PlayerInfoView::PlayerData() const {
    return m_displayActivePlayer ? PlayerManager::Instance()->PlayerData() : nullptr;
}

std::optional<PlayerInfoView::Figures> PlayerInfoView::Shown() const {
    if (const PlayerDataPtr local = PlayerData()) {
        return Figures{local->DisplayName(),       local->Tier(),  local->RankPoints(),
                       local->HighestRankPoints(), local->Level(), local->XP()};
    }
    if (!m_playerData) return m_player;
    const QM::QMDataObject& record = *m_playerData;
    return Figures{record.GetString("displayName"),    record.GetInt("tier"),  record.GetInt("rankPoints"),
                   record.GetInt("highestRankPoints"), record.GetInt("level"), record.GetInt("xp")};
}

void PlayerInfoView::OnEnabled() {
    m_listening.To(Messages::OnBackEndAccountDetailsUpdated, this, &PlayerInfoView::OnAccountDetailsUpdated);
    m_listening.To(Messages::OnPlayerDataRefreshed, this, &PlayerInfoView::OnPlayerDataRefreshed);
}

void PlayerInfoView::OnDisabled() {
    m_listening.Stop();
}

void OpponentInfoOverlay::Describe(engine::TypeBuilder<OpponentInfoOverlay>& type) {
    type.Class<BaseOverlay>("OpponentInfoOverlay");
    ENGINE_FIELDS(m_playerInfoView, m_guildEmblemDisplay);
}

void OpponentInfoOverlay::OnEnabled() {
    const Player* const opponent = GameManager::Instance()->GetRemotePlayer();
    m_playerInfoView->SetPlayer(opponent);
    if (opponent && m_guildEmblemDisplay) m_guildEmblemDisplay->SetEmblemConfig(opponent->GuildEmblem());
    ShowPart(m_guildEmblemDisplay, opponent != nullptr);
}
