#include "game/online/providers/client_compatibility_provider.h"

#include "engine/base/letter_case.h"
#include "engine/device/device.h"
#include "engine/time/clock.h"
#include "game/core/settings/settings.h"
#include "game/core/text/languages.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/online/providers/property_provider.h"
#include "game/online/providers/server_connection_provider.h"
#include "game/online/requests/server_time.h"
#include "game/online/session/blocking_spinner.h"
#include "game/online/session/game_server_backend.h"
#include "game/platform/privacy/compliance.h"
#include "services/backend/backend_client.h"

namespace {

struct VersionVerdict {
    struct GameServerSettings {
        void Fields(RecordFields& field) { field("connectivity", connectivity); }
        ConnectivitySettings connectivity;
    };

    void Fields(RecordFields& field) {
        field("matchMakingVersion", matchMakingVersion)("serverClientVersion", serverClientVersion);
        field("compatible", compatible)("updateAvailable", updateAvailable)("abGroups", abGroups);
        field("serverTime", serverTime)("clientOffset", clientOffset)("gsSettings", gsSettings);
    }

    std::string matchMakingVersion;
    std::string serverClientVersion;
    bool compatible = false;
    bool updateAvailable = false;
    std::map<std::string, std::string> abGroups;
    std::int64_t serverTime = 0;
    float clientOffset = 0;
    std::optional<GameServerSettings> gsSettings;
};

std::string BuildTag(std::string text, std::string_view separators) {
    for (char& letter : text) {
        const bool separates = separators.find(letter) != std::string_view::npos;
        letter = separates ? '_' : engine::UpperCase(letter);
    }
    return "_" + text;
}

std::string DebugBuildIdentifier() {
    const QM::Settings& settings = QM::Settings::Instance();
    const auto* const build = dynamic_cast<const QM::BuildConfig*>(settings.BuildConfig.Get());
    std::string tags;
    if (build && build->MatchmakingVersionIncludeBranch) tags += BuildTag(settings.BuildBranch, "/-.");
    if (build && build->MatchmakingVersionIncludeCommit) tags += BuildTag(settings.BuildCommit, "-");
    return tags;
}

const char* PlatformForServer() {
    const std::string& platform = engine::Device::Current().platform;
    if (platform == "Android") return "android";
    if (platform == "iOS") return "ios";
    return platform == "Windows" ? "editor" : "invalid_platform";
}

}  // namespace

SetClientVersionRequest::SetClientVersionRequest(const std::string& clientVersion,
                                                 const std::string& debugBuildIdentifier)
    : BaseRequest("SetClientVersion") {
    const QM::DateTime localTime = engine::Clock::UtcNow() + engine::Clock::LocalOffset();
    SetEventAttribute("clientVersion", clientVersion);
    SetEventAttribute("debugBuildIdentifier", debugBuildIdentifier);
    SetEventAttribute("platform", PlatformForServer());
    SetEventAttribute("device", engine::Device::Current().model);
    SetEventAttribute("localTime_ms",
                      static_cast<std::int64_t>(QM::DateTimeHelper::ToUnixTime_Milliseconds(localTime)));
    SetEventAttribute("clientFlags",
                      std::vector<std::string>{"useNewDailyDealDefs", "useRandomlySelectedQuests",
                                               "useArchetypeAIBotProfilesForMatchmaking", "useStoreOffers",
                                               "trackQuestAndAchieveClaims", "isFCMEnabled"});
    if (QM::Languages::GetCurrentLanguage() != QM::Language::None) {
        SetEventAttribute("systemLanguage", QM::Languages::GetCurrentLanguageID());
    }
}

void ClientCompatibilityProvider::Describe(engine::TypeBuilder<ClientCompatibilityProvider>& type) {
    type.Class<AutoRefetchProvider>("ClientCompatibilityProvider");
}

ClientCompatibilityProvider::ClientCompatibilityProvider() : m_spinner(std::make_unique<BlockingSpinner>()) {}
ClientCompatibilityProvider::~ClientCompatibilityProvider() = default;

void ClientCompatibilityProvider::OnCreated() {
    AutoRefetchProvider::OnCreated();
    FetchGate::Set(this);
    Messaging::AddListener(Messages::OnAccountSwapped, this, &ClientCompatibilityProvider::OnAccountSwapped);
    Messaging::AddListener(Messages::OnLogout, this, &ClientCompatibilityProvider::Invalidate);
}

void ClientCompatibilityProvider::OnDestroyed() {
    FetchGate::Set(nullptr);
    AutoRefetchProvider::OnDestroyed();
}

bool ClientCompatibilityProvider::IsAuthenticatedAndCompatible() {
    return IsCompatible() && GameServerBackend::IsSignedIn();
}

bool ClientCompatibilityProvider::HasAuthenticatedOnceAndCompatible() {
    return IsCompatible() && GameServerBackend::IsInstanceValid() &&
           GameServerBackend::Instance()->IsProviderAuthenticated();
}

bool ClientCompatibilityProvider::CanPlayGame() {
    return IsCompatible() && PropertyProvider::ArePropertiesLoaded();
}

bool ClientCompatibilityProvider::IsOpen() const {
    return IsAuthenticatedAndCompatible() && !GameConfigurationProvider::GameIsReloading();
}

std::string ClientCompatibilityProvider::GetMatchmakingVersionString(bool withUnitDefsId) const {
    if (!withUnitDefsId) return m_matchmakingVersionString;
    return m_matchmakingVersionString + "_UD" +
           std::to_string(GameConfigurationProvider::GetUnitDefinitionsVersionRevisionId());
}

bool ClientCompatibilityProvider::ShouldRun() const {
    return GameServerBackend::IsInstanceValid() && GameServerBackend::Instance()->IsProviderAuthenticated() &&
           Compliance::GDPRAccepted() && services::BackendClient::Current().IsAvailable();
}

void ClientCompatibilityProvider::SendFetchRequest(GSRequestTracker::Callback handler) {
    GSRequestTracker::Send(SetClientVersionRequest(QM::Settings::Instance().ReleaseVersion, DebugBuildIdentifier()),
                           std::move(handler));
}

void ClientCompatibilityProvider::OnGotFetchData(const std::string& responseJSON) {
    const auto verdict = TryReadRecord<VersionVerdict>(ParseJson(responseJSON).Get("scriptData"));
    if (!verdict) return QueueLengtheningRetryAfterFailure("The version check's answer can't be read.", 2);

    m_matchmakingVersionString = verdict->matchMakingVersion;
    m_serverClientVersion = verdict->serverClientVersion;
    m_currentABGroups = verdict->abGroups;
    ServerTime::SetServerTime(verdict->serverTime);
    ServerTime::SetClientOffset(verdict->clientOffset);
    if (verdict->gsSettings && ServerConnectionProvider::HasInstance()) {
        ServerConnectionProvider::Instance()->InitGameServerConnectivitySettings(verdict->gsSettings->connectivity);
    }
    m_state = verdict->compatible ? CompatibilityState::Compatible : CompatibilityState::Incompatible;
    m_updateAvailable = verdict->updateAvailable;

    Messaging::Dispatch(Messages::OnReceivedClientCompatibilityResponse);
    if (std::exchange(m_accountSwappedReload, false) && verdict->compatible) {
        Messaging::Dispatch(Messages::OnRequestReloadGame, "account_swapped");
    }
    ClearBlockingDialog();
}

void ClientCompatibilityProvider::OnAccountSwapped() {
    ShowBlockingDialog();
    Invalidate();
    m_accountSwappedReload = true;
}

void ClientCompatibilityProvider::ShowBlockingDialog() {
    m_spinner->Show();
}

void ClientCompatibilityProvider::ClearBlockingDialog() {
    m_spinner->Clear();
}
