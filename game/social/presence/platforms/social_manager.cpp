/*
 * Holds the registry of platform controllers and the list of known people. The registry lies
 * outside the manager, so the static functions work without one. OnCreated makes the local player
 * and registers the available controllers; once ShouldRun allows it, BeginPerformOperation starts
 * listening and initialises them. After that, messages drive the rest: a logout takes the platform
 * from everybody, and an avatar request starts a download.
 */
#include "game/social/presence/platforms/social_manager.h"

#include <algorithm>

#include "engine/base/process_state.h"
#include "game/core/services/module_log.h"
#include "game/core/services/persist_across_scenes_manager.h"
#include "game/platform/privacy/compliance.h"
#include "services/web_address.h"
#include "services/web_request.h"

namespace {

struct RegisteredPlatforms {
    std::vector<engine::Ref<SocialPlatformController>> controllers;
    bool backendIsInitialized = false;
};

// Takes the pointer by value, so the record outlives the frames spent waiting even if the person
// is removed meanwhile.
engine::Routine DownloadAvatar(QM::SocialPlayerPlatformDataPtr player) {
    constexpr services::WebLimits c_limits = {.maxBytes = 1024 * 1024};
    const auto request = services::WebRequest::Get(player->AvatarURL, {}, c_limits);
    while (!request->IsDone()) co_await engine::NextFrame{};
    engine::Texture* const avatar = request->Error().empty() ? engine::Texture::FromBytes(request->Body()) : nullptr;
    if (!avatar) {
        QM::ModuleLog::Get("SocialManager").Error("Failed to download avatar");
        co_return;
    }
    constexpr int c_sideOfNoPicture = 8;  // what a network sends for somebody without one
    // Only exactly 8 by 8 is refused. The record then stays without a picture, and GetAvatar shows
    // the default.
    if (avatar->Width() != c_sideOfNoPicture || avatar->Height() != c_sideOfNoPicture) player->Avatar = avatar;
}

}  // namespace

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
    // Entries whose controller is gone are skipped. The pointers are borrowed, so ask again rather
    // than keep them.
    for (const auto& controller : engine::ProcessState<RegisteredPlatforms>().controllers)
        if (controller) present.push_back(controller.Get());
    return present;
}
void SocialManager::Register(SocialPlatformController& controller) {
    // The lookup ignores controllers that are gone, so a new one can take over their platform.
    if (!GetPlatformController(controller.GetSocialPlatform()))
        engine::ProcessState<RegisteredPlatforms>().controllers.emplace_back(controller);
}
void SocialManager::SetBackendIsInitialized(bool initialized) {
    engine::ProcessState<RegisteredPlatforms>().backendIsInitialized = initialized;
}

// --- Its life

void SocialManager::OnCreated() {
    Provider::OnCreated();
    QM::PersistAcrossScenesManager::PersistAcrossScenes(sceneObject(), true);
    // Has to come first: the local player must be at the front of m_friends, and SetPlayerAsMe
    // needs the SELF record that AddFriend creates. AddFriend fails only if that player exists
    // already, so front() is valid below.
    if (AddFriend(SocialPlatform::SELF, c_selfID, c_selfID, "", {})) m_friends.front()->SetPlayerAsMe();
    SetMe(m_friends.front().get());
    for (SocialPlatformController* const controller : sceneObject().GetComponents<SocialPlatformController>()) {
        if (controller->IsAvailable()) Register(*controller);
    }
}

bool SocialManager::ShouldRun() const {
    // Both are needed, so no controller is initialised before consent.
    return Compliance::GDPRAccepted() && engine::ProcessState<RegisteredPlatforms>().backendIsInitialized;
}

void SocialManager::BeginPerformOperation() {
    // Listening begins before any Init, so that a message sent during one isn't missed.
    m_listening.To(Messages::OnPlatformLoggedOutResult, this, &SocialManager::OnPlatformLoggedOutResult);
    m_listening.To(Messages::OnStartAvatarDownload, this, &SocialManager::OnStartAvatarDownload);
    m_listening.To(Messages::OnPostLeaderboardScoreSuccess, this, &SocialManager::OnPostLeaderboardScoreSuccess);
    for (SocialPlatformController* const controller : GetPlatformControllers()) controller->Init();
    // Says that each Init has been called, not that each platform is ready; IsInitialized tells
    // that.
    Messaging::Dispatch(Messages::OnSocialManagerInitialised);
}

void SocialManager::OnPlatformLoggedOutResult(SocialPlatform platform, bool success) {
    // After a failed logout the account still counts, so its records stay.
    if (success) RemovePlayersInPlatform(platform, true);
}

// The address comes from outside: it could name a file of this machine.
void SocialManager::OnStartAvatarDownload(const QM::SocialPlayerPlatformDataPtr& platformData) {
    if (platformData && services::IsWebAddress(platformData->AvatarURL)) StartRoutine(DownloadAvatar(platformData));
}

// --- People

QM::SocialPlayer* SocialManager::GetMe() {
    // Looks the player up again after m_me was cleared. The result can still be null.
    if (!m_me) m_me = GetPlayerWithId(SocialPlatform::SELF, c_selfID);
    return m_me;
}

bool SocialManager::AddFriend(SocialPlatform platform, const std::string& id, const std::string& firstname,
                              const std::string& lastname, const std::vector<std::string>& associatedIds) {
    if (id.empty() || GetPlayerWithId(platform, id)) return false;
    // If somebody is known by "n1" on NATIVE, adding "f9" on FACEBOOK with "n1" as an associated
    // id gives that person a second record. Adding "f9" again then returns false.
    for (const std::string& associated : associatedIds) {
        QM::SocialPlayer* const known = GetPlayerWithId(associated);
        if (!known) continue;
        known->AddPlayerToPlatform(platform, id, firstname, lastname);
        return true;
    }
    // Each person is allocated separately, so pointers such as m_me stay valid when the list
    // grows.
    m_friends.push_back(std::make_unique<QM::SocialPlayer>(platform, id, firstname, lastname));
    return true;
}

QM::SocialPlayer* SocialManager::GetPlayerWithId(SocialPlatform platform, const std::string& id) const {
    const auto found =
        std::ranges::find_if(m_friends, [&](const auto& player) { return player->DoesPlayerHaveId(platform, id); });
    return found == m_friends.end() ? nullptr : found->get();
}
QM::SocialPlayer* SocialManager::GetPlayerWithId(const std::string& id) const {
    const auto found =
        std::ranges::find_if(m_friends, [&](const auto& player) { return player->DoesPlayerHaveId(id); });
    return found == m_friends.end() ? nullptr : found->get();
}

std::vector<QM::SocialPlayer*> SocialManager::GetPlayersInPlatform(SocialPlatform platform) const {
    return GetPlayersInPlatforms({platform});
}
std::vector<QM::SocialPlayer*> SocialManager::GetPlayersInPlatforms(
    const std::vector<SocialPlatform>& platforms) const {
    std::vector<QM::SocialPlayer*> players;
    // The result follows the order of the platforms, then that of m_friends. Somebody on two of
    // them appears once, at the first.
    for (const SocialPlatform platform : platforms) {
        for (const auto& player : m_friends) {
            if (player->IsPlayerConnectedToPlatform(platform) && !std::ranges::count(players, player.get()))
                players.push_back(player.get());
        }
    }
    return players;
}

void SocialManager::RemovePlayersInPlatform(SocialPlatform platform, bool includeMe) {
    if (platform == SocialPlatform::SELF) return;
    for (const auto& player : m_friends) {
        if (includeMe || !player->IsPlayerMe()) player->RemovePlayerFromPlatform(platform);
    }
}
void SocialManager::RemovePlayersWithNoPlatforms() {
    // m_me points into m_friends, so it is cleared before the erase destroys its person. Other
    // pointers to erased people become invalid here.
    if (m_me && m_me->GetNumberOfConnectedPlatforms() == 0) m_me = nullptr;
    std::erase_if(m_friends, [](const auto& player) { return player->GetNumberOfConnectedPlatforms() == 0; });
}
