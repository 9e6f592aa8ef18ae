#include "server/rules/accounts.h"

#include <algorithm>

#include "engine/text/letters.h"
#include "engine/text/utf8.h"
#include "server/rules/donations.h"
#include "server/rules/feeds.h"
#include "server/rules/guilds.h"
#include "server/rules/guilds/records.h"
#include "server/rules/store.h"
#include "services/crypto.h"

namespace server {
namespace {

int64_t Utf16Length(std::u32string_view characters) {
    const auto needTwoUnits = std::ranges::count_if(characters, [](char32_t one) { return one > 0xffff; });
    return std::ssize(characters) + needTwoUnits;
}

// What the client gave at its registration, which no rule may believe, and what the server knows under such names.
Json ClientScriptData(Call& call, const std::string& userId) {
    const std::optional<Row> row = call.database.First("SELECT data FROM script_data WHERE player = ?", {userId});
    Json data = row ? Json::Parse(row->Text(0)).value() : Json::Object();
    for (const char* own : {"vipSeasonIndex", "guildJoinTime", "cardRequestBlockData"}) {
        if (data.Has(own)) data.Erase(own);
    }
    if (const Json wait = CardRequestWait(call, userId); !wait.IsNull()) data["cardRequestBlockData"] = wait;
    if (const auto membership = GuildOf(call, userId)) data["guildJoinTime"] = membership->joinedAt;
    if (const auto season = SeasonOfLastPass(call, Player(call, userId))) data["vipSeasonIndex"] = *season;
    return data;
}

std::optional<Row> FindLogin(Database& database, std::string_view userName) {
    return database.First("SELECT player, password FROM logins WHERE user_name = ?", {userName});
}

void RefuseIfTaken(Database& database, const std::string& userName, std::string_view userId) {
    const std::optional<Row> login = FindLogin(database, userName);
    if (login && login->Text(0) != userId) throw Refusal("USERNAME_TAKEN");
}

void SetLogin(Call& call, const std::string& userId) {
    RefuseIfTaken(call.database, call.Text("userName"), userId);
    call.database.Run("INSERT OR REPLACE INTO logins VALUES (?, ?, ?)",
                      {userId, call.Text("userName"), call.hashedPassword});
}

std::shared_ptr<PasswordJob> HashNewPassword(World& world, const Caller&, const Json& attributes) {
    const Json& password = attributes.Has("password") ? attributes["password"] : attributes["newPassword"];
    if (password.IsNull()) return nullptr;
    return std::make_shared<PasswordJob>(password.AsString(), NewPasswordRecipe(world.settings.passwordCost));
}

// The address comes first: who has begun enough accounts there can't go on asking which names are taken.
std::shared_ptr<PasswordJob> HashFirstPassword(World& world, const Caller& caller, const Json& attributes) {
    const int64_t now = world.Now();
    if (!world.lobby.newAccounts.Of(caller.link.address, now).Has(now)) throw Refusal("TOO_MANY_REQUESTS");
    if (!IsShowableName(world.data, attributes["displayName"].AsString())) throw Refusal("INVALID_DISPLAY_NAME");
    RefuseIfTaken(world.database, attributes["userName"].AsString(), {});
    return HashNewPassword(world, caller, attributes);
}

std::shared_ptr<PasswordJob> HashChangedPassword(World& world, const Caller& caller, const Json& attributes) {
    RefuseIfTaken(world.database, attributes["userName"].AsString(), caller.userId);
    return HashNewPassword(world, caller, attributes);
}

// An unknown name takes as long as a wrong password.
std::shared_ptr<PasswordJob> HashGivenPassword(World& world, const Caller& caller, const Json& attributes) {
    const std::optional<Row> login = FindLogin(world.database, attributes["userName"].AsString());
    if (!login) return HashNewPassword(world, caller, attributes);
    return std::make_shared<PasswordJob>(attributes["password"].AsString(), RecipeOf(login->Text(1)));
}

Json Register(Call& call) {
    const Player player = Player::Create(call, call.Text("displayName"));
    SetLogin(call, player.Id());
    if (const Json* scriptData = call.attributes.Find("scriptData")) {
        call.database.Run("INSERT INTO script_data VALUES (?, ?)", {player.Id(), scriptData->ToText()});
    }
    return SignIn(call, player, true);
}

Json Authenticate(Call& call) {
    const std::optional<Row> login = FindLogin(call.database, call.Text("userName"));
    if (!login || !services::SecretsEqual(login->Text(1), call.hashedPassword)) throw Refusal("UNRECOGNISED");
    return SignIn(call, Player(call, login->Text(0)), false);
}

Json AccountDetails(Call& call) {
    Json details = call.player.PlayerData();
    details["userId"] = call.player.Id();
    details["location"] = Json::Object({{"country", "ZZ"}});  // unknown: addresses are not looked up
    details["scriptData"] = ClientScriptData(call, call.player.Id());
    return details;
}

void Rename(Call& call, const std::string& name) {
    if (!IsPlayerName(call.data, name)) throw Refusal("INVALID_DISPLAY_NAME");
    Profile profile = call.player.Load();
    const std::optional<GuildMembership> membership = GuildOf(call, call.player.Id());
    if (membership) RefuseIfTooFast(call);
    if (membership && profile.hasName && profile.displayName != name) {
        PostToFeed(call, {Feed::Type::Guild, membership->guild.id},
                   {.type = "rename",
                    .playerId = call.player.Id(),
                    .playerName = name,
                    .payload = Json::Object({{"nameBefore", profile.displayName}, {"nameAfter", name}})});
    }
    profile.displayName = name;
    profile.hasName = true;
    call.player.Save(profile);
    TellOfMember(call, call.player.Id());
    // His name stands there, too.
    if (membership && membership->role == GuildRole::Leader) TellProfile(call, *FindGuild(call, membership->guild.id));
}

Json ChangeUserDetails(Call& call) {
    const bool renames = call.attributes.Has("displayName");
    const bool changesLogin = call.attributes.Has("userName");
    if (changesLogin != call.attributes.Has("newPassword") || (!renames && !changesLogin)) {
        throw Refusal("INVALID_ATTRIBUTE");
    }
    if (renames) Rename(call, call.Text("displayName"));
    if (changesLogin) SetLogin(call, call.player.Id());
    call.endsOtherSessions = changesLogin;  // whoever else knew the old password
    return Json::Object();
}

Json SetUserDeviceId(Call& call) {
    call.player.Push("playerLoggedInOnDevice", Json::Object({{"currentUserDeviceId", call.Text("userDeviceId")}}));
    return {};
}

}  // namespace

bool IsInvisible(char32_t character) {
    constexpr std::pair<char32_t, char32_t> kRanges[] = {
        {0x00, 0x20},     {0x7F, 0xA0},     {0xAD, 0xAD},     {0x34F, 0x34F},   {0x61C, 0x61C},
        {0x115F, 0x1160}, {0x1680, 0x1680}, {0x17B4, 0x17B5}, {0x180B, 0x180F}, {0x2000, 0x200F},
        {0x2028, 0x202F}, {0x205F, 0x206F}, {0x2800, 0x2800}, {0x3000, 0x3000}, {0x3164, 0x3164},
        {0xFE00, 0xFE0F}, {0xFEFF, 0xFEFF}, {0xFFA0, 0xFFA0}, {0xFFF0, 0xFFFB}, {0xE0000, 0xE0FFF}};
    return std::ranges::any_of(
        kRanges, [=](const auto& range) { return character >= range.first && character <= range.second; });
}

bool IsShowableName(const GameData& data, std::string_view name) {
    const std::u32string characters = engine::CharactersOf(name);
    return Utf16Length(characters) <= data.Property("DisplayNameValidation")["maxLength"].AsInt() &&
           std::ranges::none_of(characters, engine::IsControlCharacter) &&
           (name.empty() || !std::ranges::all_of(characters, IsInvisible));
}

bool IsPlayerName(const GameData& data, std::string_view name) {
    return IsShowableName(data, name) &&
           Utf16Length(engine::CharactersOf(name)) >= data.Property("DisplayNameValidation")["minLength"].AsInt();
}

Json SignIn(Call& call, const Player& player, bool isNew) {
    const bool mayBegin = !isNew || call.world.lobby.newAccounts.Take(call.caller.link.address, call.now);
    if (!mayBegin) throw Refusal("TOO_MANY_REQUESTS");
    call.signInAs = player.Id();
    return Json::Object({{"userId", player.Id()},
                         {"displayName", player.Load().displayName},
                         {"newPlayer", isNew},
                         {"scriptData", ClientScriptData(call, player.Id())}});
}

Feature AccountsFeature() {
    const Attribute displayName = Attribute::Text("displayName", 0, 256);
    const Attribute userName = Attribute::Text("userName", 1);
    const Attribute password = Attribute::Text("password", 1, 256);
    return {
        .name = "accounts",
        .rules = {{.key = ".registration",
                   .attributes = {displayName, userName, password, Attribute::Object("scriptData", 1024).Optional()},
                   .run = Register,
                   .access = Rule::Access::SignIn,
                   .password = HashFirstPassword},
                  {.key = ".authentication",
                   .attributes = {userName, password},
                   .run = Authenticate,
                   .access = Rule::Access::SignIn,
                   .password = HashGivenPassword,
                   .checksPassword = true},
                  {".accountDetails", {}, AccountDetails},
                  {.key = ".changeUserDetails",
                   .attributes = {displayName.Optional(), userName.Optional(),
                                  Attribute::Text("newPassword", 1, 256).Optional()},
                   .run = ChangeUserDetails,
                   .password = HashChangedPassword},
                  {"SetUserDeviceId", {Attribute::Text("userDeviceId")}, SetUserDeviceId}},
        .tables = {"CREATE TABLE logins (player TEXT PRIMARY KEY, user_name TEXT UNIQUE, password TEXT)",
                   "CREATE TABLE script_data (player TEXT PRIMARY KEY, data TEXT)",
                   "CREATE TABLE sessions (hash TEXT PRIMARY KEY, player TEXT)",
                   "CREATE INDEX sessions_by_player ON sessions (player)"},
    };
}

}  // namespace server
