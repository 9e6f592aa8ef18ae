#pragma once

#include <optional>
#include <string>

#include "game/core/data/data_object.h"
#include "game/core/messages/listening.h"
#include "game/player/model/player_data.h"
#include "game/ui/overlays/base_overlay.h"
#include "game/ui/text/data_binding.h"
#include "game/widgets/display/emblem/guild_emblem_display.h"

class Player;

// Offers name, level and rank to bindings: of the signed-in player, of a backend's record, or of somebody in a match.
class PlayerInfoView : public DataBindingView {
public:
    static void Describe(engine::TypeBuilder<PlayerInfoView>& type);

    void SetPlayer(QM::QMDataObjectPtr record);  // the bindings are not refreshed
    void SetPlayer(const Player* player);

    PlayerDataPtr PlayerData() const;  // of the signed-in player only
    bool HasValidPlayer() const { return Shown().has_value(); }
    std::string DisplayName() const { return Shown().value_or(Figures()).displayName; }
    int Tier() const { return Shown().value_or(Figures()).tier; }
    int RankPoints() const { return Shown().value_or(Figures()).rankPoints; }
    int HighestRankPoints() const { return Shown().value_or(Figures()).highestRankPoints; }
    int PlayerLevel() const { return Shown().value_or(Figures()).level; }
    int XP() const { return Shown().value_or(Figures()).xp; }

    void OnEnabled() override;
    void OnDisabled() override;

private:
    struct Figures {
        std::string displayName;
        int tier = 0, rankPoints = 0, highestRankPoints = 0, level = 0, xp = 0;
    };

    std::optional<Figures> Shown() const;
    void OnPlayerDataRefreshed() { RefreshBindings(); }
    void OnAccountDetailsUpdated(const QM::QMDataObjectPtr& /*details*/) { RefreshBindings(); }

    bool m_displayActivePlayer = true;
    QM::QMDataObjectPtr m_playerData;
    std::optional<Figures> m_player;  // a copy: a player ends with the match
    QM::Listening m_listening;
};

// Who is on the other side of a match.
class OpponentInfoOverlay : public BaseOverlay {
public:
    static void Describe(engine::TypeBuilder<OpponentInfoOverlay>& type);

    void OnEnabled() override;

private:
    engine::Ref<PlayerInfoView> m_playerInfoView;
    engine::Ref<GuildEmblemDisplay> m_guildEmblemDisplay;
};
