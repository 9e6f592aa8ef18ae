/*
 * Settles sign-ins that need a decision from the player. A conflict goes from the dialog to a
 * rebind request, perhaps by way of a consent question, and the server's outcome decides whether
 * OnReconnect tries again with or without a swap. A new player needs just one question before
 * OnReconnect. Paths that don't reconnect dispatch OnAuthEnded as canceled or failed. Dialog and
 * request callbacks hold a shared pointer to their resolver, so it outlives the wait.
 */
#include "game/online/session/login/resolvers.h"

#include "game/online/session/game_server_backend.h"
#include "game/social/presence/platforms/social_manager.h"
#include "game/ui/standard_dialogs/ask.h"
#include "game/ui/standard_dialogs/auth_conflict.h"

namespace {

void EndAuth(AuthEndResult result) {
    Messaging::Dispatch(Messages::OnAuthEnded, result);
}

}  // namespace

void AuthConflictResolver::StartConflictResolution(const services::BackendAnswer& conflictData,
                                                   bool canCancelResolution) {
    // Null unless the error has "errorOnSwitch"; OnRebindAnswered then reconnects without a swap.
    m_otherPlayer = conflictData.body["error"].Has("errorOnSwitch") ? ToDataObject(conflictData.ScriptData()) : nullptr;
    // A repeated conflict renews the player data but doesn't stack a second dialog.
    if (m_dialog.IsOpen()) return;
    m_dialog =
        DialogDefinition_AuthConflict(false, 1, m_otherPlayer, canCancelResolution)
            .EnqueueNow([self = shared_from_this()](const auto& choice) { self->ResolveWithUserChoice(choice); });
}

void AuthConflictResolver::ResolveWithUserChoice(const DialogChoice& choice) {
    // A dialog closed without a choice counts as canceled.
    if (!choice || choice->empty()) return EndAuth(AuthEndResult::Canceled);
    if (choice == "UseMine" || choice == "UseTheirs") return Rebind(choice == "UseMine", false);
    if (choice == "Cancel") {
        if (auto* const controller = SocialManager::GetPlatformController(Platform)) controller->LogOut();
        return EndAuth(AuthEndResult::Canceled);
    }
    // After asking for the reload it goes on to the Failure below, which an unknown choice gets
    // too.
    if (choice == "LogOut") LogOutAndRestart();
    EndAuth(AuthEndResult::Failure);
}

void AuthConflictResolver::LogOutAndRestart() {
    GameServerBackend::Instance()->LogOut();
    Messaging::Dispatch(Messages::OnRequestReloadGame, "conflict_resolver");
}

void AuthConflictResolver::Rebind(bool keepMyAccount, bool consent) {
    GSRequestTracker::Send(
        RebindSocialAccountRequest(keepMyAccount, SocialPlatformHelper::GetGameServerShortCode(Platform), consent),
        [=, self = shared_from_this()](const auto& answer) { self->OnRebindAnswered(answer, keepMyAccount); });
}

void AuthConflictResolver::OnRebindAnswered(const services::BackendAnswer& answer, bool keepMyAccount) {
    // This test comes before HasErrors, because the need for consent arrives as an error and would
    // otherwise end the attempt as a failure.
    if (answer.ErrorJson().find("CONSENT_NEEDED") != std::string::npos) return AskForConsent(keepMyAccount);
    const std::string& outcome = answer.ScriptData()["outcome"].AsString();
    if (answer.HasErrors() || !OnReconnect || (outcome != "RECONNECT" && outcome != "SWAP")) {
        return EndAuth(AuthEndResult::Failure);
    }
    const auto reconnect = OnReconnect;  // the attempt sets it anew
    // "RECONNECT" keeps the present player. "SWAP" goes on only with another player known: it
    // clears the saved credentials first, then reconnects with swap set.
    if (outcome == "RECONNECT" || !m_otherPlayer) return reconnect(false);
    GameServerBackend::ClearSavedCredentials();
    reconnect(true);
    Messaging::Dispatch(Messages::OnAccountSwapped);
}

void AuthConflictResolver::AskForConsent(bool keepMyAccount) {
    Ask({.title = "STR_WARNING", .body = "STR_DATA_LOSS_RISK", .buttons = {No("STR_NO"), Yes("STR_YES")}},
        [=, self = shared_from_this()](bool yes) {
            // Yes sends the same choice again, now with the request's "force" attribute true.
            yes ? self->Rebind(keepMyAccount, true) : EndAuth(AuthEndResult::Canceled);
        });
}

void AuthNewPlayerResolver::StartResolution() {
    Ask({.title = "STR_WARNING",
         .body = "STR_LOGIN_NEW_USER_RESOLUTION_BODY",
         .buttons = {Yes("STR_YES"), No("STR_NO")}},
        [self = shared_from_this()](bool yes) { self->ResolveWithUserChoice(yes); });
}

void AuthNewPlayerResolver::ResolveWithUserChoice(bool yes) {
    // Without an OnReconnect even a yes ends as canceled, after the social platforms are logged
    // out.
    if (const auto reconnect = OnReconnect; reconnect && yes) return reconnect(true);
    GameServerBackend::Instance()->LogOutSocialPlatforms();
    EndAuth(AuthEndResult::Canceled);
}
