#pragma once

#include <functional>
#include <string>

#include "services/device_end.h"

namespace services {

// The account that a device has for all its games. No desktop has one.
class GamesService : public DeviceEnd<GamesService> {
public:
    struct Configuration {
        bool requestsServerAuthCode = false, forcesRefresh = false, requestsIdToken = false;
    };
    // On failure the text tells why: "canceled", "disabled" or another.
    using Answer = std::function<void(bool success, const std::string& text)>;
    virtual ~GamesService() = default;

    virtual bool IsSupported() const { return false; }
    virtual void Initialise(const Configuration& /*configuration*/) {}
    virtual bool IsInitialised() const { return false; }
    virtual void Activate() {}  // the queries for the local user answer for it from here on
    virtual void SetDebugLog(bool /*on*/) {}

    virtual bool IsAuthenticated() const { return false; }
    virtual void Authenticate(Answer /*answered*/) {}  // in a later frame
    virtual void SignOut() {}

    // --- Who is signed in
    virtual std::string UserId() const { return {}; }
    virtual std::string UserName() const { return {}; }
    virtual std::string ServerAuthCode() const { return {}; }  // secret
    virtual std::string IdToken() const { return {}; }         // secret
    // Proves the account to a server by the platform's signature: "key's address|signature|salt|time".
    virtual std::string SignedIdentity() const { return {}; }  // secret
};

}  // namespace services
