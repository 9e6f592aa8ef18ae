/*
 * Keeps the list of platform controllers and describes the manager and controller types to the
 * engine. The list belongs to the process state and not to a SocialManager object, so the static
 * functions need no instance. Register and GetPlatformController both go through
 * GetPlatformControllers and therefore see live controllers only.
 */
#include "game/social/presence/social_manager.h"

#include "engine/base/process_state.h"
#include "engine/types/fields.h"

namespace {

struct RegisteredPlatforms {
    std::vector<engine::Ref<SocialPlatformController>> controllers;
};

}  // namespace

void SocialPlatformController::Describe(engine::TypeBuilder<SocialPlatformController>& type) {
    type.Class<CachedComponent>("SocialPlatformController");
}

void SocialManager::Describe(engine::TypeBuilder<SocialManager>& type) {
    type.Class<Provider>("SocialManager");
    ENGINE_FIELDS(m_showMyNameAs, m_defaultAvatar);
}

SocialPlatformController* SocialManager::GetPlatformController(SocialPlatform platform) {
    for (SocialPlatformController* const controller : GetPlatformControllers())
        if (controller->GetSocialPlatform() == platform) return controller;
    return nullptr;
}
std::vector<SocialPlatformController*> SocialManager::GetPlatformControllers() {
    std::vector<SocialPlatformController*> present;
    for (const auto& controller : engine::ProcessState<RegisteredPlatforms>().controllers)
        if (controller) present.push_back(controller.Get());
    return present;
}
void SocialManager::Register(SocialPlatformController& controller) {
    // Because the lookup ignores dead references, a platform can be registered again once its
    // earlier controller is gone.
    if (!GetPlatformController(controller.GetSocialPlatform()))
        engine::ProcessState<RegisteredPlatforms>().controllers.emplace_back(controller);
}
void SocialManager::SetBackendIsInitialized(bool /*initialized*/) {}

bool SocialManager::AddFriend(SocialPlatform /*platform*/, const std::string& /*id*/, const std::string& /*firstname*/,
                              const std::string& /*lastname*/, const std::vector<std::string>& /*associatedIds*/) {
    return false;
}
