#pragma once

#include <utility>

#include "engine/objects/scene_object.h"
#include "engine/time/loop.h"
#include "engine/types/type_info.h"
#include "game/social/presence/platforms/platform_controllers.h"
#include "game/social/presence/platforms/social_manager.h"
#include "server/host/host.h"

// The answers of a device's games service, whose account is "Marrow". It must outlive the client.
class TestPlatform : public services::GamesService {
public:
    static void BelieveEveryCredential(server::HostSettings& settings) {
        settings.server.verifySocial = [](std::string_view, std::string_view credential) {
            return std::string(credential);
        };
    }

    // Before the first frame of a whole client.
    void HandIn() { services::GamesService::Set(this); }
    // Later, and where nothing else makes controllers: with one that signs in by itself.
    void Connect() {
        HandIn();
        if (SocialManager::GetPlatformController(SocialPlatform::NATIVE)) return;
        engine::SceneObject& object = engine::SceneObject::New("Platforms");
        object.SetActive(false);
        auto& controller = object.AddComponent<SocialPlatformController_GPGS>();
        controller.Type().FindMember("m_autoLoginOnCreate")->write(controller, engine::ToValue(true));
        object.SetActive(true);
        SocialManager::Register(controller);
    }
    static void Login(LoginContext context = LoginContext::UserInstantiated) {
        SocialManager::GetPlatformController(SocialPlatform::NATIVE)->Login(context);
    }

    bool succeeds = true;
    bool becomesReady = true;   // a success without it leaves nobody signed in
    bool answersAtOnce = true;  // else when told to
    void AnswerNow() {
        isSignedIn = succeeds && becomesReady;
        if (const Answer answered = std::exchange(m_waiting, {})) answered(succeeds, "");
    }
    bool isSignedIn = false;

    bool IsSupported() const override { return true; }
    void Initialise(const Configuration& /*configuration*/) override { m_isInitialised = true; }
    bool IsInitialised() const override { return m_isInitialised; }
    bool IsAuthenticated() const override { return isSignedIn; }
    void Authenticate(Answer answered) override {
        m_waiting = std::move(answered);
        if (answersAtOnce) engine::Loop::Deliver([this] { AnswerNow(); });
    }
    void SignOut() override { isSignedIn = false; }
    std::string UserId() const override { return "marrow"; }
    std::string UserName() const override { return "Marrow"; }
    std::string ServerAuthCode() const override { return "marrow"; }

private:
    Answer m_waiting;
    bool m_isInitialised = false;
};
