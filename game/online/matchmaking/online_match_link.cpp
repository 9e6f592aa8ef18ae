#include "game/online/matchmaking/online_match_link.h"

#include "game/match/flow/game_manager.h"
#include "game/online/matchmaking/matchmaking_manager.h"
#include "game/online/providers/client_compatibility_provider.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/online/providers/property_provider.h"
#include "game/online/realtime/disconnect_logger_provider.h"
#include "game/online/session/game_server_backend.h"
#include "game/online/session/server_message_provider.h"
#include "game/player/model/surroundings.h"

void OnlineMatchLink::Describe(engine::TypeBuilder<OnlineMatchLink>& type) {
    type.Class<Singleton>("OnlineMatchLink");
}

void OnlineMatchLink::OnCreated() {
    OnAwake(this);
    MatchBackend::Set(this);
    ClientIdentity::Set(this);
    RunningMatch::Set(this);
    ServerMessageProvider::AddServerMessageListener({this, &OnlineMatchLink::OnServerMessage});
}

void OnlineMatchLink::OnDestroyed() {
    MatchBackend::Set(nullptr);
    ClientIdentity::Set(nullptr);
    RunningMatch::Set(nullptr);
    Singleton::OnDestroyed();
}

void OnlineMatchLink::OnServerMessage(const services::ScriptMessage& message) {
    GameManager::Instance()->BackEndServerMessageListener(message.ExtCode(), message.WholeJson());
}

bool OnlineMatchLink::IsAuthenticated() const {
    return GameServerBackend::IsSignedIn();
}

bool OnlineMatchLink::HasAuthenticatedOnceAndCompatible() const {
    return ClientCompatibilityProvider::HasAuthenticatedOnceAndCompatible();
}

bool OnlineMatchLink::ArePropertiesLoaded() const {
    return PropertyProvider::ArePropertiesLoaded();
}

std::optional<AchievementSettings> OnlineMatchLink::Achievements() const {
    const AchievementSettings* const settings = PropertyProvider::AchievementSettings();
    return settings ? std::optional(*settings) : std::nullopt;
}

std::string OnlineMatchLink::UserDeviceId() const {
    return GameServerBackend::Instance()->UserDeviceID();
}

void OnlineMatchLink::LogOut() {
    GameServerBackend::Instance()->LogOut();
}

void OnlineMatchLink::LogDisconnect(const std::string& reason) {
    DisconnectLoggerProvider::Instance()->LogDisconnect(reason);
}

QM::QMDataObjectPtr OnlineMatchLink::VerifyGameSettings(QM::QMDataObjectPtr settings) const {
    return MatchmakingManager::VerifyGameSettingsFromBotMatch(std::move(settings));
}

std::string OnlineMatchLink::MatchmakingVersion(bool withUnitDefsId) const {
    return ClientCompatibilityProvider::Instance()->GetMatchmakingVersionString(withUnitDefsId);
}

int OnlineMatchLink::UnitDefinitionsRevision() const {
    return GameConfigurationProvider::GetUnitDefinitionsVersionRevisionId();
}

std::string OnlineMatchLink::BackendUserId() const {
    return GameServerBackend::Instance()->UserId();
}

std::string OnlineMatchLink::GuildId() const {
    return GuildMembership::Get().CurrentGuild().value_or(GuildSummary()).id;
}

bool OnlineMatchLink::IsIdle() const {
    return GameManager::Instance()->IsInIdleState();
}

bool OnlineMatchLink::IsTutorialMatch() const {
    return !IsIdle() && GameManager::Instance()->MatchConfig().m_isFtueMatch;
}

bool OnlineMatchLink::IsTutorialComplete() const {
    return TutorialProgress::Get().IsLastSetComplete();
}

bool OnlineMatchLink::IsFrozen() const {
    return GameManager::Instance()->IsFrozen();
}

void OnlineMatchLink::FreezeGame(bool frozen) {
    GameManager::Instance()->FreezeGame(frozen);
}

void OnlineMatchLink::BlockPlayerInteraction(bool blocked) {
    GameManager::Instance()->BlockPlayerInteraction(blocked);
}

void OnlineMatchLink::EndBecauseSessionWasKilled() {
    GameManager::Instance()->ExitGame(GameManager::QuitType::SessionKilled);
}
