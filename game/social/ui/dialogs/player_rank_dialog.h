#pragma once

#include <vector>

#include "engine/canvas/toggle.h"
#include "game/social/model/players/player_dialogs.h"
#include "game/ui/dialogs/dialog.h"

// Gives a member of the guild another role: lower than one's own, or also the same from the co-leader on.
class UIDialog_PlayerRank : public UIDialogOf<DialogDefinition_PlayerRank> {
public:
    static void Describe(engine::TypeBuilder<UIDialog_PlayerRank>& type);

    struct ToggleMapping {
        static void Describe(engine::TypeBuilder<ToggleMapping>& type);

        engine::Ref<engine::Toggle> uiToggle;
        GuildRole role = GuildRole::Member;
    };

    void OnRankChosen(GuildRole role);
    void OnSubmit();

private:
    void Fill(const DialogDefinition_PlayerRank& definition) override { Initialise(definition.TargetPlayer); }
    void Initialise(const SocialPlayerPtr& targetPlayer);
    void Offer(const ToggleMapping& mapping, bool offered);
    std::string WarningFor(GuildRole role) const;  // empty: none

    engine::Ref<UIText> m_targetPlayerDisplayNameText, m_warningText;
    std::vector<ToggleMapping> m_toggleMappings;

    SocialPlayerPtr m_targetPlayer;
    GuildRole m_roleBefore = GuildRole::Member, m_selectedRole = GuildRole::Member;
};
