/*
 * Pairs each dialog type with a definition that carries what its opener hands over, and builds the
 * requests and answer records that go with them. A request sets its arguments as named attributes
 * in its constructor, while a record lists its keys in Fields, which ties them to its members. The
 * strings in both are part of the exchange with the backend and can't be changed on this side
 * alone.
 */
#pragma once

#include <optional>
#include <string>
#include <utility>

#include "engine/types/enum_table.h"
#include "game/online/requests/base_request.h"
#include "game/player/model/player_requests.h"
#include "game/social/model/guilds/guild.h"
#include "game/ui/dialogs/dialog_definition.h"
#include "game/ui/dialogs/dialog_instance.h"

// Dialogs about another player, and what they ask the backend.

using DialogInstance_RemotePlayerProfile =
    DialogInstance<class UIDialog_RemotePlayerProfile, class DialogDefinition_RemotePlayerProfile>;

class DialogDefinition_RemotePlayerProfile : public DialogDefinition_Base<DialogInstance_RemotePlayerProfile> {
public:
    enum class View { Guild, Leaderboard };  // a member of the player's guild; or anybody else

    DialogDefinition_RemotePlayerProfile(SocialPlayerPtr shownPlayer, GuildProfilePtr guildProfile, View view,
                                         engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(false, skin),
          ShownPlayer(std::move(shownPlayer)),
          GuildProfile(std::move(guildProfile)),
          ProfileView(view) {}

    // Shared, not copied: given a player from the store, the dialog shows that very object.
    // SocialDataStore::ShowArbitraryPlayerProfile passes a fresh one instead, which later updates
    // of the store don't reach.
    SocialPlayerPtr ShownPlayer;
    GuildProfilePtr GuildProfile;  // may be none
    View ProfileView;
};

using DialogInstance_PlayerRank = DialogInstance<class UIDialog_PlayerRank, class DialogDefinition_PlayerRank>;

// Gives a member of the guild another role.
class DialogDefinition_PlayerRank : public DialogDefinition_Base<DialogInstance_PlayerRank> {
public:
    explicit DialogDefinition_PlayerRank(SocialPlayerPtr targetPlayer, engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(true, skin), TargetPlayer(std::move(targetPlayer)) {}

    SocialPlayerPtr TargetPlayer;
};

// Whom a report is about. The backend gets the name.
enum class ReportEntityType { Guild, Player };
// Only the parameter's type matters, as it selects this overload. The numbers have to follow the
// enumerators, Guild 0 and Player 1. Both tables are static because the caller gets a reference.
inline const engine::EnumTable& EnumTableOf(ReportEntityType) {
    static constexpr engine::EnumMember members[] = {{"Guild", 0}, {"Player", 1}};
    static constexpr engine::EnumTable table{"ReportEntityType", members};
    return table;
}

using DialogInstance_ReportToCS = DialogInstance<class UIDialog_ReportToCS, class DialogDefinition_ReportToCS>;

class DialogDefinition_ReportToCS : public DialogDefinition_Base<DialogInstance_ReportToCS> {
public:
    // The type needs its :: here, because inside the class the member of the same name hides it.
    DialogDefinition_ReportToCS(bool preLocalized, std::string title, std::string bodyText,
                                ::ReportEntityType reportEntityType, std::string targetId,
                                engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(preLocalized, skin),
          Title(std::move(title)),
          Body(std::move(bodyText)),
          ReportEntityType(reportEntityType),
          TargetId(std::move(targetId)) {}

    std::string Title, Body;
    ::ReportEntityType ReportEntityType;
    std::string TargetId;
};

struct ReportToCSRequest : BaseRequest {
    ReportToCSRequest(const std::string& targetId, ReportEntityType reportType, const std::string& reportReason,
                      const std::string& reportDetail)
        : BaseRequest("ReportToCS") {
        SetEventAttribute("targetId", targetId);
        // Goes out as a word: ReportEntityType::Player is sent as "Player", not as 1, so renaming
        // an entry of the enum table changes the report.
        SetEventAttribute("reportType", std::string(engine::EnumName(reportType)));
        SetEventAttribute("reportReason", reportReason);
        SetEventAttribute("reportDetail", reportDetail);
    }
};

struct Player_GetSocialProfileRequest : BaseRequest {
    explicit Player_GetSocialProfileRequest(const std::string& targetPlayerId)
        : BaseRequest("Player_GetSocialProfile") {
        SetEventAttribute("targetPlayerId", targetPlayerId);
    }
};
struct SocialProfile {
    void Fields(RecordFields& field) { field("socialPlayer", socialPlayer)("guildProfile", guildProfile); }

    // Optional, so that an answer without a player can be told from one with blank fields;
    // ShowArbitraryPlayerProfile then opens no dialog.
    std::optional<SocialPlayerData> socialPlayer;
    std::optional<GuildProfileData> guildProfile;  // none for a player without a guild
};
using Player_GetSocialProfileResponse = ResponseOf<SocialProfile>;

struct PlayerStats_GetPlayerDataRequest : BaseRequest {
    explicit PlayerStats_GetPlayerDataRequest(const std::string& targetPlayerId)
        : BaseRequest("PlayerStats_GetPlayerData") {
        SetEventAttribute("targetPlayerId", targetPlayerId);
    }
};
// playerData can be missing on its own, so test it before use. currentPresence has no such mark
// and starts out empty.
struct ReceivedPlayerData {
    void Fields(RecordFields& field) { field("playerData", playerData)("currentPresence", currentPresence); }

    std::optional<PlayerDataResponse> playerData;
    std::string currentPresence;
};
using PlayerStats_GetPlayerDataResponse = ResponseOf<ReceivedPlayerData>;
