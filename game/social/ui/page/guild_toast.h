#pragma once

#include <optional>
#include <string>

#include "game/core/messages/listening.h"
#include "game/social/ui/page/social_screen.h"
#include "game/ui/tooltips/notification_toast.h"

// Over the guild's tab: a guild has let the player in, or he isn't in his any more. Who looks at the page meanwhile is
// told that he was removed by a dialog.
class GuildNotificationToast : public AbstractNotificationToast<SocialScreen> {
public:
    static void Describe(engine::TypeBuilder<GuildNotificationToast>& type);

    std::string ToastId() const override { return "GuildToast"; }

    void OnEnabled() override;
    void OnDisabled() override;

protected:
    std::optional<std::string> DetermineMessageToShow() override;

private:
    void OnPlayerGuildStateChanged();

    struct KnownGuild {
        std::string id, name;  // empty for none
    };
    std::optional<KnownGuild> m_guild;  // none before the backend has told it
    std::optional<std::string> m_news;
    QM::Listening m_listening;
};
