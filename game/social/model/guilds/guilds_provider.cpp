/*
 * Keeps the store's picture of guilds in step with the backend and carries out what the player
 * does with them. Refresh methods only mark data as required; PerformOperation then sends the
 * requests, and the answers go into the store. Pushes reach the same store through
 * OnServerMessage. Each start and stop raises m_run, so answers to fetches of an earlier run are
 * dropped. Actions go through SendAction, which on a timeout has the own guild fetched again,
 * because only that shows whether the action took effect.
 */
#include "game/social/model/guilds/guilds_provider.h"

#include <utility>

#include "engine/time/clock.h"
#include "game/core/services/tutorial_progress.h"
#include "game/core/text/unicode.h"
#include "game/online/providers/client_compatibility_provider.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/online/requests/failure_words.h"
#include "game/online/requests/server_time.h"
#include "game/online/session/game_server_backend.h"
#include "game/online/session/server_message_provider.h"
#include "game/player/model/player_manager.h"
#include "game/social/model/players/social_data_store.h"
#include "game/social/model/players/social_presence.h"
#include "game/social/model/refusal.h"
#include "game/ui/standard_dialogs/ask.h"
#include "game/widgets/dialogs/match_dialogs.h"

namespace {

// Used when the player founds a guild or joins an open one. When a push brings him into another
// guild, the player details are fetched again instead.
void KeepJoinTime(std::int64_t guildJoinTime) {
    GameServerBackend::Instance()->SetPlayerScriptData("guildJoinTime", guildJoinTime);
}

void TellThatNothingArrived(const services::BackendAnswer& answer) {
    const FailureWords words =
        FailureWords::Of(answer, {"STR_GENERIC_CONNECTION_ERROR_TITLE", "STR_GENERIC_CONNECTION_ERROR_BODY"});
    Ask({.title = words.title, .body = words.body, .buttons = {Yes("STR_OK")}});
}

// Tells the form how it went.
void TellForm(const services::BackendAnswer& answer, const GuildsProvider::GuildUpdateResults& form) {
    // The form hears the result exactly once, before any dialog opens. Bad fields are left to the
    // form to show; only a refusal without them gets a dialog, either with the backend's own
    // reason or with the words for a failed connection.
    if (!answer.HasErrors()) return form(true, {});
    const std::optional<RefusedGuildConfig> refused = TryReadRecord<RefusedGuildConfig>(answer.body["error"]);
    const std::vector<std::string> badFields = refused ? refused->badFields : std::vector<std::string>();
    form(false, badFields);
    if (!badFields.empty()) return;
    LogEventError::Of(answer).HasUserFacingError() ? TellWhyNot(answer) : TellThatNothingArrived(answer);
}

// Tells whether an edit whose answer never came was saved after all. All five settings must match,
// so a single difference counts as not saved, and so does having no guild.
bool HasOwnGuild(const GuildConfig& config) {
    const GuildPtr& guild = SocialDataStore::Instance()->CurrentGuild();
    if (!guild) return false;
    const GuildProfile& profile = *guild->Profile();
    return profile.GuildDisplayName() == config.guildName && profile.InfoText() == config.infoText &&
           profile.IsPrivate() == config.isPrivate && profile.MinRankPointsToJoin() == config.minRankPoints &&
           profile.EmblemConfig() == config.emblemConfig;
}

void OnJoinAnswered(const services::BackendAnswer& answer) {
    if (answer.HasErrors()) return TellWhyNot(answer);
    // An answer without readable data ends here silently. When officers must decide first, the
    // player is not in the guild yet: he is told that his request is pending, and no join time is
    // kept.
    const std::optional<JoinedGuild> joined = ScriptDataOf<JoinedGuild>(answer);
    if (!joined) return;
    if (!joined->requestedToJoinPrivate) return KeepJoinTime(joined->guildJoinTime);
    Ask({.title = "STR_SOCIAL_GUILDS_JOIN_REQUEST_PENDING_TITLE",
         .body = "STR_SOCIAL_GUILDS_JOIN_REQUEST_PENDING_BODY",
         .buttons = {Yes("STR_OK")}});
}

}  // namespace

void GuildsProvider::Describe(engine::TypeBuilder<GuildsProvider>& type) {
    type.Class<Provider<GuildsProvider>>("GuildsProvider");
}

bool GuildsProvider::PlayerIsInGuild() {
    return SocialDataStore::IsInstanceValid() &&
           SocialDataStore::Instance()->PlayerGuildState() == PlayerGuildState::InGuild;
}

// --- Running

bool GuildsProvider::ShouldRun() const {
    // The backend is tested first, and && stops at the first condition that fails.
    // RefreshGuildList asks this too, so it marks nothing while the provider may not run.
    return GameServerBackend::IsInstanceValid() && ClientCompatibilityProvider::IsAuthenticatedAndCompatible() &&
           ServerTime::IsServerTimeValid() && !GameConfigurationProvider::GameIsReloading() &&
           TutorialProgress::Get().IsLastSetComplete();
}

void GuildsProvider::BeginPerformOperation() {
    // Begins a new run before anything is sent, so that late answers from the last one can't fill
    // the store that is emptied next.
    ++m_run;
    SocialDataStore::Instance()->ResetGuilds();
    // Only the own guild is wanted at first. Whether the list is needed shows in that answer:
    // OnNoLongerInGuild asks for it when the player turns out to be in none.
    m_ownGuild = {.isRequired = true, .retry = {}};
    m_guildList = {};
    SocialPresenceModel::Instance()->TellAnew();
    ServerMessageProvider::AddServerMessageListener({this, &GuildsProvider::OnServerMessage});
}

void GuildsProvider::PerformOperation() {
    if (m_ownGuild.TakeIfDue()) FetchOwnGuild();
    if (m_guildList.TakeIfDue()) FetchGuildList();
    // Tests whether there is a new value, not what it is: a new false has to be sent as well.
    if (const std::optional<bool> interested = SocialPresenceModel::Instance()->PopNewValueIfAvailable()) {
        GSRequestTracker::Send(Player_UpdateMessageListeningRequest(*interested));
    }
    LookAtClock();
}

void GuildsProvider::EndPerformOperation() {
    // Raised at the end too, so an answer that arrives between two runs matches neither. The store
    // may be gone by now, hence the test below.
    ++m_run;
    ServerMessageProvider::RemoveServerMessageListener({this, &GuildsProvider::OnServerMessage});
    if (SocialDataStore::IsInstanceValid()) SocialDataStore::Instance()->ResetGuilds();
}

// An event of the comet begins and ends on every page.
void GuildsProvider::LookAtClock() {
    // Unscaled time, so slowing or pausing the game doesn't hold up the check. The timer is set
    // back to 1 rather than increased by 1, so a frame of 5 seconds leads to one update, not five.
    m_clockTimer -= engine::Clock::UnscaledDeltaTime();
    if (m_clockTimer > 0) return;
    m_clockTimer = 1;
    SocialDataStore::Instance()->UpdateActiveChestEvents(true);
}

// --- Fetching

void GuildsProvider::RefreshMembers() {
    // Only sets a mark, so several calls before the next PerformOperation lead to one request.
    if (PlayerIsInGuild()) m_ownGuild.isRequired = true;
}

void GuildsProvider::RefreshGuildList() {
    if (!PlayerIsInGuild() && ShouldRun()) m_guildList.isRequired = true;
}

// One of the two does nothing: the list is refreshed only outside a guild, the members only inside
// one.
void GuildsProvider::RefreshAll() {
    RefreshGuildList();
    RefreshMembers();
}

// The list is marked even if the text is the same as before, and even for a player in a guild.
void GuildsProvider::SetSearchQuery(const std::string& searchQuery) {
    m_guildsSearchQueryString = QM::TrimWhiteSpace(searchQuery);
    m_guildList.isRequired = true;
}

// Binds an answer to the run in which its request was sent. Sent in run 3, with a stop (4) and a
// new start (5) in between, it finds 5 instead of 3 and does nothing. The provider itself is
// tested too, as it may have gone in the meantime.
GSRequestTracker::Callback GuildsProvider::InThisRun(void (GuildsProvider::*onAnswer)(const services::BackendAnswer&)) {
    return [self = engine::Ref(this), run = m_run, onAnswer](const services::BackendAnswer& answer) {
        if (self && self->m_run == run) (self.Get()->*onAnswer)(answer);
    };
}

void GuildsProvider::FetchOwnGuild() {
    GSRequestTracker::Send(Guilds_GetRequest(""), InThisRun(&GuildsProvider::OnOwnGuild));
}

void GuildsProvider::OnOwnGuild(const services::BackendAnswer& answer) {
    const std::optional<ReceivedGuild> received = ScriptDataOf<ReceivedGuild>(answer);
    // A failure says nothing about membership, so the store stays as it is, and a form waiting in
    // m_onOwnGuildKnown goes on waiting for the next answer.
    if (!received) return m_ownGuild.retry.OnFailure();
    m_ownGuild.retry.Reset();
    const bool isInGuild = received->guild && !received->guild->teamId.empty();
    isInGuild ? ApplyGuild(*received->guild) : OnNoLongerInGuild();
    // Runs after the store has been updated, since the form's check reads it. The exchange clears
    // the member before the call, so it runs once and may set a new one itself.
    if (const auto tell = std::exchange(m_onOwnGuildKnown, nullptr)) tell();
}

void GuildsProvider::FetchGuildList() {
    if (!HasSearchQuery()) {
        return GSRequestTracker::Send(Guilds_GetRecommendedRequest(), InThisRun(&GuildsProvider::OnRecommendedGuilds));
    }
    GSRequestTracker::Send(Guilds_SearchByNameRequest(m_guildsSearchQueryString),
                           InThisRun(&GuildsProvider::OnFoundGuilds));
}

void GuildsProvider::OnRecommendedGuilds(const services::BackendAnswer& answer) {
    const std::optional<RecommendedGuilds> received = ScriptDataOf<RecommendedGuilds>(answer);
    // Suggestions and search results enter the store under different sources. A failed fetch
    // leaves the known guilds alone and only counts towards the retry.
    if (received) SocialDataStore::Instance()->ApplyKnownGuilds(GuildSource::Recommended, received->suggestions);
    OnGuildList(received.has_value());
}

void GuildsProvider::OnFoundGuilds(const services::BackendAnswer& answer) {
    const std::optional<FoundGuilds> received = ScriptDataOf<FoundGuilds>(answer);
    if (received) SocialDataStore::Instance()->ApplyKnownGuilds(GuildSource::SearchResults, received->matches);
    OnGuildList(received.has_value());
}

void GuildsProvider::OnGuildList(bool succeeded) {
    succeeded ? m_guildList.retry.Reset() : m_guildList.retry.OnFailure();
}

// --- What comes back

void GuildsProvider::ApplyGuild(const GuildData& guild) {
    // Without an id there is no guild to file the data under.
    if (guild.teamId.empty()) return;
    const auto store = SocialDataStore::Instance();
    store->UpdateGuildProfile(guild.teamId, guild.profile);
    store->UpdateGuildMemberList(guild.teamId, guild.members);
    // Set only after profile and members, so that the guild is already filled when it becomes the
    // current one.
    store->SetCurrentGuild(guild.teamId);
    store->UpdateGuildChestEvents(guild.teamId, guild.chestEvents);
}

// Reached from a fetch that finds no guild, from pushes, and after leaving or disbanding. An empty
// id stands for no current guild; the list is then wanted so that the player can find another.
void GuildsProvider::OnNoLongerInGuild() {
    SocialDataStore::Instance()->SetCurrentGuild("");
    m_guildList.isRequired = true;
    Messaging::Dispatch(Messages::OnAutoRejectAllPrivateMatchInvites);
}

void GuildsProvider::OnServerMessage(const services::ScriptMessage& message) {
    // The argument only picks the message type, so that the call can deduce it. A body that can't
    // be read and one without data both give nullopt, and the push is ignored.
    const auto dataOf = [&]<class Message>(std::type_identity<Message>) {
        const std::optional<Message> read = TryReadRecord<Message>(message.body);
        return read ? read->data : std::nullopt;
    };
    const std::string& code = message.ExtCode();
    if (code == "guildUpdate") {
        const auto data = dataOf(std::type_identity<GuildUpdateMessage>());
        if (!data || !data->guild) return;
        // Copied before ApplyGuild, which makes the new guild the current one; read afterwards,
        // the two ids would always look the same.
        const std::string before = SocialDataStore::Instance()->CurrentGuildId();
        ApplyGuild(*data->guild);
        // Since when he is in it, and what he has paid if he founded it: the answer that says so may be lost.
        if (data->guild->teamId != before) GameServerBackend::Instance()->RefreshPlayerDetails();
    } else if (code == "guildProfileUpdate") {
        const auto data = dataOf(std::type_identity<GuildProfileUpdateMessage>());
        if (data && data->profile) SocialDataStore::Instance()->UpdateGuildProfile(data->guildId, *data->profile);
    } else if (code == "guildChestUpdate") {
        const auto data = dataOf(std::type_identity<GuildChestUpdateMessage>());
        if (data && data->chestEvent) {
            SocialDataStore::Instance()->UpdateGuildChestEvent(data->guildId, *data->chestEvent);
        }
    } else if (code == "guildDisbanded" || code == "guildMemberRemoved") {
        // The code alone decides here; the body is not read.
        OnNoLongerInGuild();
    }
}

// --- What the player does

// One without an answer may have been carried out all the same: then the backend tells what is true now. An answer for
// a player who has logged out does nothing.
void GuildsProvider::SendAction(const BaseRequest& request, GSRequestTracker::Callback onAnswer) {
    // Signed out, the request is dropped and onAnswer never runs. RequestCreate and RequestUpdate
    // therefore test this themselves first, so that their form still gets a reply.
    if (!GameServerBackend::IsSignedIn()) return;
    GSRequestTracker::Send(request, [self = engine::Ref(this), playerId = GameServerBackend::Instance()->UserId(),
                                     onAnswer = std::move(onAnswer)](const services::BackendAnswer& answer) {
        if (!self || GameServerBackend::Instance()->UserId() != playerId) return;
        if (GSRequestTracker::IsTimeout(answer)) {
            // Marked before onAnswer runs: a form that OnFormAnswered leaves waiting is released
            // by the answer to this very fetch.
            self->m_ownGuild.isRequired = true;
            GameServerBackend::Instance()->RefreshPlayerDetails();
        }
        // Role changes, invitations and kicks pass no callback, so for them only a timeout has an
        // effect here.
        if (onAnswer) onAnswer(answer);
    });
}

void GuildsProvider::RequestCreate(const GuildConfig& config, GuildUpdateResults resultCallback) {
    if (!GameServerBackend::IsSignedIn()) return resultCallback(false, {});
    SendAction(Guilds_CreateAndJoinRequest(config),
               [resultCallback = std::move(resultCallback)](const services::BackendAnswer& answer) {
                   // The price is deducted at once: 500 debited gives a delta of -500. Without
                   // readable data nothing is deducted here; after a timeout, the refreshed player
                   // details have to show it.
                   if (const std::optional<FoundedGuild> founded = ScriptDataOf<FoundedGuild>(answer)) {
                       KeepJoinTime(founded->guildJoinTime);
                       PlayerManager::Player().ApplyCurrencyDelta(founded->currencyType, -founded->amountDebited);
                   }
                   // Whoever is in a guild by then has founded it.
                   Instance()->OnFormAnswered(answer, resultCallback, &PlayerIsInGuild);
               });
}

void GuildsProvider::RequestUpdate(const GuildConfig& config, GuildUpdateResults resultCallback) {
    if (!GameServerBackend::IsSignedIn()) return resultCallback(false, {});
    // The configuration is captured by value, because it is compared with the store's guild long
    // after the caller's own may have gone. Being in a guild proves nothing for an edit, so
    // HasOwnGuild compares the settings.
    SendAction(Guilds_UpdateRequest(config),
               [config, resultCallback = std::move(resultCallback)](const services::BackendAnswer& answer) {
                   Instance()->OnFormAnswered(answer, resultCallback, [config] { return HasOwnGuild(config); });
               });
}

// Without an answer, what is true is known only once the own guild has been fetched again.
void GuildsProvider::OnFormAnswered(const services::BackendAnswer& answer, const GuildUpdateResults& form,
                                    const std::function<bool()>& isSaved) {
    if (!GSRequestTracker::IsTimeout(answer)) return TellForm(answer, form);
    // [=] copies the answer, the form and the check, though they come in as references, since all
    // of them must outlast this call. If another player is signed in by then, the form is not
    // called.
    m_onOwnGuildKnown = [=, playerId = GameServerBackend::Instance()->UserId()] {
        if (GameServerBackend::Instance()->UserId() != playerId) return;
        const bool wasSaved = isSaved();
        // No bad fields are known without an answer, so a failure is explained in a dialog
        // instead.
        form(wasSaved, {});
        if (!wasSaved) TellThatNothingArrived(answer);
    };
}

void GuildsProvider::RequestJoin(const std::string& teamId) {
    if (!GameServerBackend::IsSignedIn()) return;
    const GuildPtr guild = SocialDataStore::Instance()->GetGuild(teamId);
    // Spares a request that would be refused: a minimum of 1200 with 1150 points leaves 50
    // missing, and the dialog says so. Having exactly enough gives 0 and goes on. For a guild that
    // the store doesn't know, 0 is assumed and the backend decides.
    const int missing = guild ? guild->Profile()->MinRankPointsToJoin() - PlayerManager::Player().RankPoints() : 0;
    if (missing > 0) {
        const char* const why = missing == 1 ? "STR_USER_ERROR_GUILD_RANK_TOO_LOW_FORMATTED_SINGLE"
                                             : "STR_USER_ERROR_GUILD_RANK_TOO_LOW_FORMATTED_MULTI";
        Ask({.title = "STR_ERROR", .body = Wording(why, missing), .buttons = {Yes("STR_OK")}});
        return;
    }
    SendAction(Guilds_JoinRequest(teamId), OnJoinAnswered);
}

void GuildsProvider::SendLeaving(const BaseRequest& request) {
    SendAction(request, [self = engine::Ref(this)](const services::BackendAnswer& answer) {
        if (answer.HasErrors()) return TellWhyNot(answer);
        // True just while OnNoLongerInGuild runs, so that whatever this sets off directly can tell
        // leaving by choice from being removed. It must be set back afterwards, or a later removal
        // would look like leaving too.
        self->m_isLeaving = true;
        self->OnNoLongerInGuild();
        self->m_isLeaving = false;
    });
}

void GuildsProvider::RequestLeave() {
    SendLeaving(Guilds_LeaveRequest());
}

void GuildsProvider::RequestDisband() {
    SendLeaving(Guilds_DisbandRequest());
}

void GuildsProvider::RequestChangeRole(const std::string& targetPlayerId, GuildRole newRole) {
    SendAction(Guilds_SetMemberRoleRequest(targetPlayerId, newRole));
}

void GuildsProvider::RequestInvitePlayerIntoGuild(const std::string& targetPlayerId) {
    SendAction(Guilds_SendGuildInviteRequest(targetPlayerId));
}

void GuildsProvider::RequestKick(const std::string& targetPlayerId) {
    SendAction(Guilds_KickRequest(targetPlayerId));
}

// Sends nothing itself: it queues the matchmaking dialog for the invited player, with the local
// player as the sender. Signed out, it does nothing.
void GuildsProvider::RequestPrivateUnrankedMatch(const SocialPlayer& invitedPlayer) {
    using Dialog = DialogDefinition_PrivateMatchmaker;
    if (GameServerBackend::IsSignedIn()) Dialog(invitedPlayer.PlayerId(), Dialog::Context::Sender).EnqueueNow();
}
