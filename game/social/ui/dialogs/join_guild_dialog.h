#pragma once

#include "game/social/model/guilds/guild_dialogs.h"
#include "game/social/ui/members/guild_views.h"
#include "game/ui/dialogs/dialog.h"
#include "game/ui/input/buttons/button.h"

// Shows a guild, and lets the player join it or ask to.
class UIDialog_JoinGuild : public UIDialogOf<DialogDefinition_JoinGuild> {
public:
    static void Describe(engine::TypeBuilder<UIDialog_JoinGuild>& type);

    void OnJoinClicked();
    void OnReportClicked();

private:
    void Fill(const DialogDefinition_JoinGuild& definition) override { Init(definition.DisplayedGuild); }
    void Init(const GuildProfilePtr& targetGuildProfile);
    void ShowWhatIsMissing(int rankPoints);
    void OfferToJoin();

    engine::Ref<GuildProfileView> m_guildProfileView;
    engine::Ref<UIText> m_rankPointsTextLabel, m_rankPointsValueLabel;
    engine::Ref<UIButton_Cor> m_joinButton;
    engine::Ref<engine::SceneObject> m_joinableGuildPanel;

    GuildProfilePtr m_guild;
};
