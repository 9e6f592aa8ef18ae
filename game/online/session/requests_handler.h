/*
 * Declares the static calls that register, rename and re-credential a player, with answers coming
 * back through callbacks. The records below them send the device's id and push token to the
 * backend, and read the device id that a push brings.
 */
#pragma once

#include <functional>
#include <string>

#include "game/online/requests/request_tracker.h"

// The requests that make and change an account.
class GSRequestsHandler {
public:
    struct Credentials {
        // Both strings are 32 random characters long.
        static Credentials Generate();
        std::string username;
        std::string password;
    };

    static bool HasGameServerAuthToken();
    static void RegisterNewPlayer(
        std::function<void(const services::BackendAnswer&, const Credentials&)> onRegistration);
    // Without a callback the answer goes unreported to the caller; the same holds for
    // ChangeUsernamePassword.
    static void RenamePlayer(const std::string& newDisplayName, GSRequestTracker::Callback callback = {});
    static void ChangeUsernamePassword(const Credentials& details, GSRequestTracker::Callback callback = {});

    static std::string GenerateRandomDefaultName();
    static std::string GetRandomString(std::size_t size);  // letters and digits, fit for a password
};

struct SetUserDeviceIdRequest : BaseRequest {
    explicit SetUserDeviceIdRequest(const std::string& userDeviceId) : BaseRequest("SetUserDeviceId") {
        SetEventAttribute("userDeviceId", userDeviceId);
    }
};

struct SetPushNotificationTokenRequest : BaseRequest {
    explicit SetPushNotificationTokenRequest(const std::string& token) : BaseRequest("SetPushNotificationToken") {
        // The value is fixed, so requests differ only in their token.
        SetEventAttribute("deviceOS", "FCM");
        SetEventAttribute("token", token);
    }
};

// The push "playerLoggedInOnDevice".
struct LastDeviceOfPlayer {
    // The quoted name is the key looked up in the push, so it has to match what the server sends.
    void Fields(RecordFields& field) { field("currentUserDeviceId", currentUserDeviceId); }
    std::string currentUserDeviceId;
};
using SetUserDeviceIdMessage = BaseMessage<LastDeviceOfPlayer>;
