#include "server/rules/accounts.h"

namespace server {
namespace {

using SocialId = Caller::SocialConflict;

std::string OwnerOfSocialId(Call& call, const SocialId& id) {
    const std::optional<Row> row = call.database.First("SELECT player FROM social_ids WHERE platform = ? AND id = ?",
                                                       {id.platform, id.externalId});
    return row ? row->Text(0) : "";
}

// Takes the place of the player's other id on that platform, and leaves the player who had it.
void LinkSocialId(Call& call, const SocialId& id, const Player& player) {
    call.database.Run("INSERT OR REPLACE INTO social_ids VALUES (?, ?, ?)", {id.platform, id.externalId, player.Id()});
}

SocialId ProvedSocialId(Call& call) {
    const std::string& platform = call.Text("platform");
    const auto& verify = call.world.settings.verifySocial;
    const bool canVerify = verify && (platform == "GY" || platform == "FB");
    const std::string id = canVerify ? verify(platform, call.Text("credential")).value_or("") : "";
    if (id.empty()) throw Refusal("UNRECOGNISED");
    return {platform, id};
}

Refusal SwitchRefusal(const Player& other) {
    Refusal refusal("ACCOUNT_SWITCH");
    refusal.error["errorOnSwitch"] = "ACCOUNT_SWITCH";
    const Json data = other.PlayerData();
    for (const char* key : {"displayName", "tier", "rankPoints", "highestRankPoints", "level", "xp"}) {
        refusal.scriptData[key] = data[key];
    }
    return refusal;
}

Json SocialConnect(Call& call) {
    const SocialId id = ProvedSocialId(call);
    const std::string owner = OwnerOfSocialId(call, id);
    const std::string& own = call.player.Id();
    const bool swaps = call.Int("swap");

    if (!owner.empty()) {
        if (swaps || own.empty() || own == owner) return SignIn(call, Player(call, owner), false);
        call.caller.conflict = id;
        throw SwitchRefusal(Player(call, owner));
    }
    if (swaps) {
        const std::string& name = call.Text("displayName");
        const Player player = Player::Create(call, !name.empty() && IsShowableName(call.data, name) ? name : "User");
        LinkSocialId(call, id, player);
        return SignIn(call, player, true);
    }
    if (own.empty()) throw Refusal("NEW_PLAYER");
    if (call.player.PlayerData().Get("externalIds").Has(id.platform)) {
        call.caller.conflict = id;
        throw Refusal("ACCOUNT_ALREADY_LINKED");
    }
    LinkSocialId(call, id, call.player);
    return SignIn(call, call.player, false);
}

Json RebindSocialAccount(Call& call) {
    const std::optional<SocialId>& id = call.caller.conflict;
    if (!id || id->platform != call.Text("platform")) throw Refusal("NO_CONFLICT");
    const bool keepsOwn = call.Int("keepMyAccount");
    const std::string givenUp = keepsOwn ? OwnerOfSocialId(call, *id) : call.player.Id();
    if (keepsOwn) LinkSocialId(call, *id, call.player);

    const bool isLost =
        !givenUp.empty() && !call.database.First("SELECT 1 FROM social_ids WHERE player = ?", {givenUp});
    if (isLost && !call.Int("force")) throw Refusal("CONSENT_NEEDED");
    call.AfterCommit([&caller = call.caller] { caller.conflict.reset(); });
    return Json::Object({{"outcome", keepsOwn ? "RECONNECT" : "SWAP"}});
}

}  // namespace

Feature SocialAccountsFeature() {
    return {
        .name = "social accounts",
        .rules = {{".socialConnect",
                   {Attribute::Text("platform"), Attribute::Text("credential", 1, 8192),
                    Attribute::Text("displayName", 0, 1024).Optional(), Attribute::Flag("swap").Optional()},
                   SocialConnect,
                   Rule::Access::SignIn},
                  {"RebindSocialAccount",
                   {Attribute::Flag("keepMyAccount"), Attribute::Text("platform"), Attribute::Flag("force")},
                   RebindSocialAccount}},
        .tables = {R"(CREATE TABLE social_ids (platform TEXT, id TEXT, player TEXT, PRIMARY KEY (platform, id),
                       UNIQUE (player, platform)))"},
    };
}

}  // namespace server
