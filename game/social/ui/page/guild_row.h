#pragma once

#include <string>

#include "engine/canvas/image.h"
#include "game/social/ui/page/social_screen.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/display/emblem/guild_emblem_display.h"
#include "game/widgets/navigation/lists/list_parts.h"

// A guild that the player may join. A tap shows more of it.
class GuildRow : public AbstractSocialRow {
public:
    static void Describe(engine::TypeBuilder<GuildRow>& type);

    void Refresh(int rowIdx, const std::any& dataObject, engine::ScrollView* parentScrollView) override;
    void OnClicked();

private:
    engine::Ref<SocialScreen> m_socialScreen;
    engine::Ref<UIText> m_clanName, m_memberCount, m_clanRank;
    engine::Ref<GuildEmblemDisplay> m_emblem;
    engine::Ref<engine::Image> m_privateIcon;
    std::string m_audioOnClick = "UI_Click";

    std::string m_guildId;
};
