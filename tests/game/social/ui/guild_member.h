#pragma once

#include "game/online/requests/server_time.h"
#include "game/social/model/players/social_data_store.h"
#include "tests/game/client/player/signed_in_player.h"

// The signed-in player as a member of a guild that the test writes down. The server knows nothing of it.
class GuildMember : public SignedInPlayer {
protected:
    static constexpr const char* c_guild = "owls";

    void SetUp() override { Enter(); }

    static SocialDataStore& Store() { return *SocialDataStore::Instance(); }
    static std::string MyId() { return Session().UserId(); }

    static SocialPlayerData PlayerOf(const std::string& id, GuildRole role) {
        SocialPlayerData player;
        player.id = id;
        player.displayName = id;
        player.hasName = true;
        player.role = role;
        player.presence = "FE";
        player.lastSeen = ServerTime::UnixMillisecondsNow();
        return player;
    }
    static GuildProfileData ProfileOf(const std::string& guildId) {
        GuildProfileData profile;
        profile.teamId = guildId;
        profile.displayName = "The " + guildId;
        return profile;
    }
    // Without a role of one's own there is no guild.
    static void BeIn(GuildRole own, const std::vector<SocialPlayerData>& others = {}) {
        Store().UpdateGuildProfile(c_guild, ProfileOf(c_guild));
        std::vector<SocialPlayerData> members = {PlayerOf(MyId(), own)};
        members.insert(members.end(), others.begin(), others.end());
        Store().UpdateGuildMemberList(c_guild, members);
        Store().SetCurrentGuild(own == GuildRole::NoGuild ? "" : c_guild);
    }

    // The week's comet of that guild. Hours from now.
    struct Comet {
        double startsIn, endsIn;
        int score = 0, ownPoints = 0;
    };
    static constexpr int c_event = 7;
    static void TellComet(const Comet& comet) {
        const auto inHours = [](double hours) {
            return ServerTime::UnixMillisecondsNow() + static_cast<std::int64_t>(hours * 3'600'000);
        };
        SocialPlayerData me = PlayerOf(MyId(), Store().GetLocalPlayerGuildRole());
        me.guildChest = {.idx = c_event, .points = comet.ownPoints, .lastClaimed = 0, .eligibleFromIdx = 0};
        Store().UpdateSocialPlayer(me);
        Store().UpdateGuildChestEvent(c_guild, {.chestIdx = c_event,
                                                .score = comet.score,
                                                .startTimeStamp = inHours(comet.startsIn),
                                                .endTimeStamp = inHours(comet.endsIn),
                                                .levels = {60, 80, 100, 120, 140},
                                                .rewardGachaIdBase = "GuildChestLvl"});
    }

    // On the stage, until the test ends.
    engine::SceneObject& Place(const std::string& path) {
        engine::SceneObject& canvas =
            engine::Instantiate(dynamic_cast<engine::SceneObject&>(*engine::Content::Load("ui/canvas")));
        engine::SceneObject& placed =
            engine::Instantiate(dynamic_cast<engine::SceneObject&>(*engine::Content::Load(path)), &canvas);
        RunFor(0.3);
        return placed;
    }
    template <class T>
    static T& PartOf(const engine::SceneObject& root, const std::string& name) {
        for (T* part : root.GetComponentsBelow<T>(engine::Inactive::Include)) {
            if (part->Name() == name) return *part;
        }
        throw engine::Error("no part " + name);
    }
    static std::string Says(const engine::SceneObject& root, const std::string& label) {  // empty where it is hidden
        const UIText& text = PartOf<UIText>(root, label);
        return text.sceneObject().IsActiveInHierarchy() ? text.Text() : "";
    }

    template <class Definition>
    engine::SceneObject& Open(const Definition& definition) {
        const auto instance = definition.EnqueueNow();
        RunUntil([&] { return instance->BoundDialogUI(); });
        RunFor(0.3);
        return instance->BoundDialogUI()->sceneObject();
    }
    void Close() {
        UIDialogManager::Instance()->CompleteCurrentDialog(std::nullopt);
        RunUntil([] { return !HasDialog(); });
        RunFor(0.3);
    }
};
