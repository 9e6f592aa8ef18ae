#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "services/games_service.h"
#include "services/social_network.h"

// The one account of a platform that isn't there. Whoever signed in is so again at the next start.
class StandInAccount {
public:
    explicit StandInAccount(const char* platform) : m_platform(platform) {}

    static constexpr const char* c_name = "Marrow";
    enum class Answer { Yes, Cancel, Fail };
    void Ask(std::function<void(Answer)> answered);  // by a card
    bool IsSignedIn() const;
    void SignIn(bool signedIn);
    std::string Credential() const;
    // The account that such a credential proves; none for another text. Only a client's own server believes it.
    static std::optional<std::string> ProvedBy(std::string_view platform, std::string_view credential);

private:
    std::string Key() const;

    const char* m_platform;  // as the backend names it
};

class VisibleGamesService : public services::GamesService {
public:
    bool IsSupported() const override { return true; }
    void Initialise(const Configuration& /*configuration*/) override { m_isInitialised = true; }
    bool IsInitialised() const override { return m_isInitialised; }
    // The first time is the device's own doing, before anything can be shown: it finds who is signed in, or nobody.
    void Authenticate(Answer answered) override;
    bool IsAuthenticated() const override { return m_isAuthenticated; }
    void SignOut() override;

    std::string UserId() const override { return "marrow"; }
    std::string UserName() const override { return StandInAccount::c_name; }
    std::string ServerAuthCode() const override { return m_account.Credential(); }
    std::string SignedIdentity() const override {
        return "https://stand-in.invalid/key|" + m_account.Credential() + "|salt|0";
    }

private:
    void Answered(StandInAccount::Answer answer, const Answer& answered);

    StandInAccount m_account{"GY"};
    bool m_isInitialised = false, m_isAuthenticated = false, m_hasAskedByItself = false;
};

class VisibleSocialNetwork : public services::SocialNetwork {
public:
    bool IsSupported() const override { return true; }
    bool IsInitialised() const override { return m_isInitialised; }
    void Initialise(std::function<void()> completed) override;
    bool IsLoggedIn() const override { return m_account.IsSignedIn(); }
    void LogInWithReadPermissions(const Permissions& permissions, Answered answered) override;
    void LogOut() override { m_account.SignIn(false); }

    std::string TokenUserId() const override { return "marrow"; }
    std::string TokenText() const override { return m_account.Credential(); }

private:
    StandInAccount m_account{"FB"};
    bool m_isInitialised = false;
};
