#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/core/services/provider.h"
#include "game/online/requests/request_tracker.h"
#include "game/online/requests/retried_fetch.h"
#include "game/social/model/guilds/guild_requests.h"
#include "services/backend/messages.h"

// Asks the backend about guilds, and tells it what the player does in one. What comes back lies in the SocialDataStore.
class GuildsProvider : public QM::Provider<GuildsProvider> {
public:
    static void Describe(engine::TypeBuilder<GuildsProvider>& type);

    // --- What is fetched in the next frame
    void RefreshMembers();  // the player's own guild
    void RefreshGuildList();
    void RefreshAll();
    void SetSearchQuery(const std::string& searchQuery);  // empty: the list holds the recommended guilds
    bool HasSearchQuery() const { return !m_guildsSearchQueryString.empty(); }

    static bool PlayerIsInGuild();
    bool IsLeaving() const { return m_isLeaving; }  // by himself, as everybody is told that he has no guild now

    // --- What the player does. Who isn't signed in does nothing.
    // Without success and bad fields a dialog has told why.
    using GuildUpdateResults = std::function<void(bool succeeded, const std::vector<std::string>& badFields)>;
    void RequestCreate(const GuildConfig& config, GuildUpdateResults resultCallback);
    void RequestUpdate(const GuildConfig& config, GuildUpdateResults resultCallback);

    void RequestJoin(const std::string& teamId);
    void RequestLeave();
    void RequestDisband();
    void RequestChangeRole(const std::string& targetPlayerId, GuildRole newRole);
    void RequestInvitePlayerIntoGuild(const std::string& targetPlayerId);
    void RequestKick(const std::string& targetPlayerId);
    void RequestPrivateUnrankedMatch(const SocialPlayer& invitedPlayer);  // by the dialog that awaits the answer

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override;
    void EndPerformOperation() override;

private:
    void SendAction(const BaseRequest& request, GSRequestTracker::Callback onAnswer = {});
    void SendLeaving(const BaseRequest& request);
    void OnFormAnswered(const services::BackendAnswer& answer, const GuildUpdateResults& form,
                        const std::function<bool()>& isSaved);
    GSRequestTracker::Callback InThisRun(void (GuildsProvider::*onAnswer)(const services::BackendAnswer&));
    void FetchOwnGuild();
    void FetchGuildList();

    void OnOwnGuild(const services::BackendAnswer& answer);
    void OnRecommendedGuilds(const services::BackendAnswer& answer);
    void OnFoundGuilds(const services::BackendAnswer& answer);
    void OnGuildList(bool succeeded);
    void OnServerMessage(const services::ScriptMessage& message);

    void ApplyGuild(const GuildData& guild);
    void OnNoLongerInGuild();
    void LookAtClock();

    std::string m_guildsSearchQueryString;
    RetriedFetch m_ownGuild, m_guildList;
    std::function<void()> m_onOwnGuildKnown;  // tells a form whose answer was lost
    bool m_isLeaving = false;
    float m_clockTimer = 0;                   // seconds until the next look at it
    int m_run = 0;                            // tells the answers of an earlier run from this one's
};
