#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/core/services/module_log.h"
#include "game/core/settings/build_config.h"

namespace QM {

// The application's global settings, the asset "QMSettings": its name, versions, links, and what a build wrote down.
class Settings : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<Settings>& type);
    static constexpr const char* c_strQMSettingsAssetName = "QMSettings";

    // Never absent: without the asset, one with the defaults.
    static Settings& Instance();

    std::string BuildName() const;  // the game's name without spaces
    const std::string& StoreURL() const { return GooglePlayStoreURL; }

    // Without a build configuration these raise an error.
    const std::string& CrashReportingAppID() const;
    const std::string& AnalyticsEnvironmentKey() const;
    const std::string& AnalyticsCollectUrl() const;
    const std::string& AnalyticsEngageUrl() const;

    // Without one everything is shown.
    bool OnScreenDebugEnabled() const;
    bool OnScreenDebugUniqueErrorsOnly() const;
    bool OnScreenDebugAsserts() const;
    bool OnScreenDebugExceptions() const;
    bool OnScreenDebugLog() const;
    bool OnScreenDebugFPS() const;

    LogLevel GetModuleLogLevel(std::string_view module) const;

    // "1.2.3" as 1020300; -1 when a part is no number. Empty: the release's own.
    int ReleaseVersionAsInt(std::string_view version = {}) const;
    static bool CheckIfReleaseVersionIsValid();  // exactly three numbers

    engine::Ref<BuildConfig_QM> BuildConfig;
    std::string GameName = "GameName";
    std::string GooglePlayStoreURL;
    std::string AppleStoreURL;
    std::string FAQURL;
    std::string CustomerSupportEmail;
    std::string HomepageURL;
    std::string ARLinkSalt;  // by which the page on the web knows our links
    std::string AdvertsGameID;
    std::string AttributionKey;
    std::string AttributionOneLinkID;
    std::string AttributionIOSAppID;
    std::string AttributionAndroidAppID;
    std::string ReleaseVersion = "1.0.0";
    std::string AssetBundleVersion = "0.0.0";
    std::string WhatsNewVersion = "1.0.0";
    std::string BundleVersion = "1";
    std::string AssetBundlePathPrefix;
    int ServerVersion = 1;
    bool WarnOnEngineVersion = true;
    std::string EngineVersionNumber;
    bool WarnOnGitHooksMismatch = true;
    std::string BuildDate;
    std::string BuildBranch;
    std::string BuildCommit;
    std::string LatestGitCommitInfo;
    std::vector<ModuleLogLevel> ModuleLogLevels;

private:
    bool Shows(bool BuildConfig_QM::*part) const;
    const BuildConfig_QM& RequiredBuildConfig() const;
};

// Credentials of the content tools; the game never has them.
class ToolsSettings : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<ToolsSettings>& type);
    static ToolsSettings* Instance();

    std::string S3ToolsAccessKeyID;
    std::string S3ToolsSecretAccessKey;
};

}  // namespace QM
