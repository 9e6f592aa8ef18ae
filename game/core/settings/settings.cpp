/*
 * Answers questions about the global settings, from the asset where it loads and from built-in
 * defaults where it does not. Instance supplies the object, and many of the other answers pass on
 * to the build configuration it refers to. A missing configuration is handled in two ways:
 * identifiers and addresses raise an error through RequiredBuildConfig, while the on-screen debug
 * switches count as on. Versions are plain strings, compared as numbers through
 * ReleaseVersionAsInt. The content tools' settings are a separate class whose instance may be
 * null.
 */
#include "game/core/settings/settings.h"

#include <algorithm>
#include <array>
#include <utility>

#include "engine/base/error.h"
#include "game/core/settings/settings_asset.h"
#include "game/core/text/text_format.h"

namespace QM {

void Settings::Describe(engine::TypeBuilder<Settings>& type) {
    type.Class<engine::Asset>("QM.Settings");
    ENGINE_FIELDS(BuildConfig, GameName, GooglePlayStoreURL, AppleStoreURL, FAQURL, CustomerSupportEmail, HomepageURL,
                  ARLinkSalt, AdvertsGameID, AttributionKey, AttributionOneLinkID, AttributionIOSAppID,
                  AttributionAndroidAppID, ReleaseVersion, AssetBundleVersion, WhatsNewVersion, BundleVersion,
                  AssetBundlePathPrefix, ServerVersion, WarnOnEngineVersion, EngineVersionNumber,
                  WarnOnGitHooksMismatch, BuildDate, BuildBranch, BuildCommit, LatestGitCommitInfo, ModuleLogLevels);
}

// The asset is tried again on each call until it loads, so early calls may get the defaults and
// later ones the asset. Ask anew rather than keep the reference.
Settings& Settings::Instance() {
    static SharedAsset<Settings> shared(c_strQMSettingsAssetName);
    static Settings defaults;
    Settings* asset = shared.Get();
    return asset ? *asset : defaults;
}

// Works on a copy, so GameName keeps its spaces: "My Game" gives "My_Game". Other white space and
// punctuation stay as they are.
std::string Settings::BuildName() const {
    std::string name = GameName;
    std::replace(name.begin(), name.end(), ' ', '_');
    return name;
}

// The callers return references into the configuration, so without one there is nothing they could
// refer to.
const BuildConfig_QM& Settings::RequiredBuildConfig() const {
    if (!BuildConfig) throw engine::Error("the settings name no build configuration");
    return *BuildConfig;
}

const std::string& Settings::CrashReportingAppID() const {
    return RequiredBuildConfig().CrashReportingAppID_Android;
}
const std::string& Settings::AnalyticsEnvironmentKey() const {
    return RequiredBuildConfig().AnalyticsEnvironmentKey;
}
const std::string& Settings::AnalyticsCollectUrl() const {
    return RequiredBuildConfig().AnalyticsCollectUrl;
}
const std::string& Settings::AnalyticsEngageUrl() const {
    return RequiredBuildConfig().AnalyticsEngageUrl;
}

bool Settings::OnScreenDebugEnabled() const {
    return !BuildConfig || BuildConfig->OnScreenDebugEnabled;
}
bool Settings::OnScreenDebugUniqueErrorsOnly() const {
    return !BuildConfig || BuildConfig->OnScreenDebugUniqueErrorsOnly;
}

// The pointer to member lets one rule serve the four switches below: a part shows only when its
// own switch and the main one are both on. With OnScreenDebugLog on but OnScreenDebugEnabled off,
// the log stays hidden.
bool Settings::Shows(bool BuildConfig_QM::*part) const {
    const BuildConfig_QM* config = BuildConfig.Get();
    return !config || (config->*part && config->OnScreenDebugEnabled);
}
bool Settings::OnScreenDebugAsserts() const {
    return Shows(&BuildConfig_QM::OnScreenDebugAsserts);
}
bool Settings::OnScreenDebugExceptions() const {
    return Shows(&BuildConfig_QM::OnScreenDebugExceptions);
}
bool Settings::OnScreenDebugLog() const {
    return Shows(&BuildConfig_QM::OnScreenDebugLog);
}
bool Settings::OnScreenDebugFPS() const {
    return Shows(&BuildConfig_QM::OnScreenDebugFPS);
}

// Names must match exactly, capitals included. The first of two entries for one module wins, and a
// module without an entry gets Info.
LogLevel Settings::GetModuleLogLevel(std::string_view module) const {
    const auto found = std::find_if(ModuleLogLevels.begin(), ModuleLogLevels.end(),
                                    [&](const ModuleLogLevel& level) { return level.Module == module; });
    return found == ModuleLogLevels.end() ? LogLevel::Info : found->LogLevel;
}

int Settings::ReleaseVersionAsInt(std::string_view version) const {
    constexpr std::array c_weights{1000000, 10000, 100, 1};
    std::string_view rest = version.empty() ? std::string_view(ReleaseVersion) : version;
    std::int64_t total = 0;
    for (const int weight : c_weights) {
        const std::size_t point = rest.find('.');
        const std::optional<std::int64_t> part = ParseInteger(rest.substr(0, point));
        if (!part || !std::in_range<int>(*part)) return -1;
        total += *part * weight;
        // A short version ends here with the missing parts as zero: "1.2" gives 1020000.
        if (point == std::string_view::npos) break;
        rest.remove_prefix(point + 1);
    }
    return static_cast<int>(total);
}

bool Settings::CheckIfReleaseVersionIsValid() {
    const std::string& version = Instance().ReleaseVersion;
    // Digits since the last point, not in all. A point is accepted only after at least one, which
    // turns away ".1.2" and "1..2".
    int digits = 0;
    int points = 0;
    for (const char c : version) {
        if (c >= '0' && c <= '9') {
            ++digits;
        } else if (c == '.' && digits > 0) {
            digits = 0;
            ++points;
        } else {
            return false;
        }
    }
    // The last part has no point after it to check it, so its digits are checked here: "1.2." has
    // two points but fails.
    return points == 2 && digits > 0;
}

void ToolsSettings::Describe(engine::TypeBuilder<ToolsSettings>& type) {
    type.Class<engine::Asset>("ToolsSettings");
    ENGINE_FIELDS(S3ToolsAccessKeyID, S3ToolsSecretAccessKey);
}

// The utility returns null for editor-only assets, so callers must be ready for no settings at
// all.
ToolsSettings* ToolsSettings::Instance() {
    return SettingsAssetUtility::FindOrCreateEditorOnlySettingsAsset<ToolsSettings>("QMToolsSettings");
}

}  // namespace QM
