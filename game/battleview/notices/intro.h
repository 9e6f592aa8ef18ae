/*
 * Declares three components for an intro that is shown in phases. HUDIntro holds one panel for
 * each of four phases and picks among them by HUDIntroPhase. The other two override OnEnabled and
 * hold the labels for the arena and for a player.
 */
#pragma once

#include <array>

#include "engine/base/math.h"
#include "engine/canvas/text_label.h"
#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "game/match/surroundings/match_services.h"
#include "game/widgets/display/emblem/guild_emblem_display.h"

// The panel that belongs to each shot of the intro.
class HUDIntro : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDIntro>& type);

    using Phase = HUDIntroPhase;

    void ClearInfoPanels();
    void ShowInfoPanel(Phase phase);

private:
    // The position in the array stands for the phase, so the order here and in HUDIntroPhase must
    // change together, and a further phase also needs a larger array.
    std::array<engine::Ref<engine::SceneObject>, 4> Panels() const;  // in the order of their phases

    engine::Ref<engine::SceneObject> m_arenaInfoIntroPanel;
    engine::Ref<engine::SceneObject> m_localPlayerIntroPanel;
    engine::Ref<engine::SceneObject> m_remotePlayerIntroPanel;
    engine::Ref<engine::SceneObject> m_battlePopup;
};

class HUDIntroArenaInfo : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDIntroArenaInfo>& type);

    void OnEnabled() override;

private:
    engine::Ref<engine::TextLabel> m_arenaNameLabel;
    engine::Ref<engine::TextLabel> m_realmNameLabel;
};

// Who plays on one side: name, rank, and the guild or else the general.
class HUDIntroPlayerName : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDIntroPlayerName>& type);

    void OnEnabled() override;

private:
    // Says which side this instance describes. The default is the local side, so the instance for
    // the opponent must have it set to false.
    bool m_localPlayer = true;
    engine::Ref<engine::TextLabel> m_playerNameLabel;
    engine::Ref<engine::TextLabel> m_rankPointsLabel;
    engine::Ref<engine::TextLabel> m_guildNameLabel;
    engine::Ref<engine::SceneObject> m_rankPointsGroup;
    engine::Ref<engine::SceneObject> m_guildlessEmblem;
    // Two colours serve the one name label, as a general has no label of its own here.
    engine::Color m_guildNameColor;
    engine::Color m_generalNameColor;
    engine::Ref<GuildEmblemDisplay> m_guildEmblem;
};
