#pragma once

#include <functional>
#include <memory>
#include <string>

#include "game/online/requests/base_request.h"
#include "game/online/session/blocking_spinner.h"
#include "game/platform/social_platform.h"

struct RebindSocialAccountRequest : BaseRequest {
    RebindSocialAccountRequest(bool keepMyAccount, const std::string& platform, bool force)
        : BaseRequest("RebindSocialAccount") {
        SetEventAttribute("keepMyAccount", keepMyAccount);
        SetEventAttribute("platform", platform);
        SetEventAttribute("force", force);
    }
};

// A platform's account belongs to another player than this device's, or this one is linked to another: asks the player
// which to keep.
class AuthConflictResolver : public std::enable_shared_from_this<AuthConflictResolver> {
public:
    void StartConflictResolution(const services::BackendAnswer& conflictData, bool canCancelResolution);
    void ResolveWithUserChoice(const DialogChoice& choice);  // "UseMine", "UseTheirs", "LogOut" or "Cancel"
    void LogOutAndRestart();

    SocialPlatform Platform = SocialPlatform::NONE;
    std::function<void(bool swap)> OnReconnect;

private:
    void Rebind(bool keepMyAccount, bool consent);
    void OnRebindAnswered(const services::BackendAnswer& answer, bool keepMyAccount);
    void AskForConsent(bool keepMyAccount);

    QM::QMDataObjectPtr m_otherPlayer;
    OpenDialog<> m_dialog;
};

// A platform's account belongs to nobody: asks whether a new player is wanted.
class AuthNewPlayerResolver : public std::enable_shared_from_this<AuthNewPlayerResolver> {
public:
    void StartResolution();
    void ResolveWithUserChoice(bool yes);

    std::function<void(bool swap)> OnReconnect;
};
