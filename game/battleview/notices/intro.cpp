/*
 * Shows the panels that introduce a match and fills their texts. HUDIntro opens one panel for each
 * phase and starts its timeline if it has one. The arena and player name components read the match
 * each time they are enabled, so the match's data must be in place before they are activated.
 */
#include "game/battleview/notices/intro.h"

#include "engine/shown/motion/timeline.h"
#include "game/battleview/hud_parts.h"
#include "game/core/text/text.h"
#include "game/core/text/text_format.h"
#include "game/match/arena/arena_definition_data.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_configuration.h"
#include "game/match/players/player.h"
#include "game/units/kinds/general_unit.h"
#include "game/widgets/parts.h"

void HUDIntro::Describe(engine::TypeBuilder<HUDIntro>& type) {
    type.Class<engine::Component>("HUDIntro");
    ENGINE_FIELDS(m_arenaInfoIntroPanel, m_localPlayerIntroPanel, m_remotePlayerIntroPanel, m_battlePopup);
}

// The order is that of the phases after None, because ShowInfoPanel turns a phase into an index. A
// new phase needs its panel here at the same place, and a larger array.
std::array<engine::Ref<engine::SceneObject>, 4> HUDIntro::Panels() const {
    return {m_arenaInfoIntroPanel, m_localPlayerIntroPanel, m_remotePlayerIntroPanel, m_battlePopup};
}

void HUDIntro::ClearInfoPanels() {
    for (const engine::Ref<engine::SceneObject>& panel : Panels()) ShowPart(panel, false);
}

// Opens a panel without closing the earlier ones; ClearInfoPanels does that.
void HUDIntro::ShowInfoPanel(Phase phase) {
    if (phase == Phase::None) return;
    // None has no panel, hence the step back by one: the phase with value 1 opens index 0.
    const engine::Ref<engine::SceneObject> panel = Panels()[static_cast<std::size_t>(phase) - 1];
    // Content may leave a panel out, and its phase then shows nothing.
    if (!panel) return;
    panel->SetActive(true);
    if (auto* const timeline = panel->GetComponent<engine::TimelinePlayer>()) PlayFromStart(*timeline);
}

void HUDIntroArenaInfo::Describe(engine::TypeBuilder<HUDIntroArenaInfo>& type) {
    type.Class<engine::Component>("HUDIntroArenaInfo");
    ENGINE_FIELDS(m_arenaNameLabel, m_realmNameLabel);
}

void HUDIntroArenaInfo::OnEnabled() {
    // Without a match in progress the labels keep the texts they have.
    if (!GameManager::IsInstanceValid() || GameManager::Instance()->IsInIdleState()) return;
    // This kind of match has two fixed texts and doesn't look up an arena.
    if (MatchConfig().m_isFtueMatch) {
        m_arenaNameLabel->SetText(QM::Text::Get("STR_PLAYER_PROFILE_WAYFARER_SUBTITLE"));
        m_realmNameLabel->SetText(QM::Text::Get("STR_PLAYER_PROFILE_WAYFARER_SHORT_TITLE"));
        return;
    }
    constexpr const char* c_noArena = "Invalid Tier!";
    const ArenaDefinition* const arena = GameManager::Instance()->GetArenaDefinitionForCurrentMatch();
    // The realm label takes the arena's name and the arena label its subtitle, and both show the
    // same fallback if there is no arena.
    m_realmNameLabel->SetText(arena ? arena->Name() : c_noArena);
    m_arenaNameLabel->SetText(arena ? arena->Subtitle() : c_noArena);
}

void HUDIntroPlayerName::Describe(engine::TypeBuilder<HUDIntroPlayerName>& type) {
    type.Class<engine::Component>("HUDIntroPlayerName");
    ENGINE_FIELDS(m_localPlayer, m_playerNameLabel, m_rankPointsLabel, m_guildNameLabel, m_rankPointsGroup,
                  m_guildlessEmblem, m_guildNameColor, m_generalNameColor, m_guildEmblem);
}

void HUDIntroPlayerName::OnEnabled() {
    // Swaps the sides on the mirrored device: a panel marked as local gives true != true there and
    // shows the remote player.
    const bool local = m_localPlayer != IsMirroredDevice();
    const Player* const player = SidePlayer(local);
    if (!player) return;
    SetPlainText(*m_playerNameLabel, player->DisplayName());
    // Both parts are optional, and the points appear in ranked matches alone.
    if (m_rankPointsGroup && m_rankPointsLabel) {
        m_rankPointsGroup->SetActive(MatchConfig().m_type == MatchConfiguration::MatchType::Ranked);
        m_rankPointsLabel->SetText(QM::Format("{0:N0}", player->RankPoints()));
    }

    // Tests the side after the swap, so it means the actual opponent.
    const bool isTeacher = !local && MatchConfig().m_isFtueMatch;
    // The teacher counts as guildless even if a guild name is set, which gives it the guildless
    // emblem and the general's colour.
    const bool inGuild = !isTeacher && !player->GuildName().empty();
    ShowPart(m_guildEmblem, inGuild);
    ShowPart(m_guildlessEmblem, !inGuild);
    // One label serves three purposes: the teacher's subheading, the guild's name or, failing
    // both, the name of the general. The colour is therefore set before the branches below.
    m_guildNameLabel->SetColor(inGuild ? m_guildNameColor : m_generalNameColor);
    if (isTeacher) return SetPlainText(*m_guildNameLabel, QM::Text::Get("STR_FTUE_ENEMYGENERAL_SUBHEADING"));
    if (inGuild) {
        if (m_guildEmblem) m_guildEmblem->SetEmblemConfig(player->GuildEmblem());
        return SetPlainText(*m_guildNameLabel, player->GuildName());
    }
    const GeneralUnit* const general = player->GetGeneralUnit();
    // Without a general or definition the label is emptied, so no text from an earlier showing
    // remains.
    SetPlainText(*m_guildNameLabel,
                 general && general->GetUnitDefinition() ? general->GetUnitDefinition()->UnitName() : "");
}
