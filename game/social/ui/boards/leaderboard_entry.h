#pragma once

#include <string>

#include "engine/canvas/text_label.h"
#include "game/core/components/cached_component.h"
#include "game/social/model/boards/leaderboard_data.h"
#include "game/social/presence/platform_player.h"
#include "game/ui/text/ui_text.h"

// One row of a board. The local player's and the first three look richer.
class SocialLeaderboardEntry : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<SocialLeaderboardEntry>& type);
    // What a row's button is called, before the id of who is shown.
    static constexpr const char* c_buttonHandlerIdPrefix = "leaderboardEntry_";
    static const char* ButtonHandlerIdPrefix() { return c_buttonHandlerIdPrefix; }

    virtual void SetupEntry(SocialPlatform platform, const std::string& leaderboardId, QM::SocialPlayer* player,
                            int rank);
    virtual void SetupEntry(const IGSLeaderboardEntryData& entry);

    bool IsPopulated() const;
    int DisplayedRank() const;
    void AvatarUpdated(const QM::SocialPlayer* player, engine::Texture* avatar);

    // In the plain label when the styled one's font lacks a character. Both may be none.
    static void PopulateTextWithAlternate(UIText* styledLabel, engine::TextLabel* plainLabel, const std::string& text);
};
