#pragma once

#include "game/ui/panels/panel.h"

// The guild's members. While they are looked at, the backend tells what they do.
class GuildMembersPanel : public UIPanel {
public:
    static void Describe(engine::TypeBuilder<GuildMembersPanel>& type);

    void OnEnabled() override;
    void OnDisabled() override;
};

// What the player can do about the own guild as a whole. Each asks once more.
class GuildProfileActions : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GuildProfileActions>& type);

    void LeaveClan();
    void DisbandClan();
};
