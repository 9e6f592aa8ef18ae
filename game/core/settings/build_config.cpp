#include "game/core/settings/build_config.h"

namespace QM {

namespace {

template <class Config>
struct BuildSwitch {
    const char* name;
    bool Config::*on;
};

constexpr BuildSwitch<BuildConfig_QM> c_techSwitches[] = {
    {"QM_DEBUG", &BuildConfig_QM::QM_DEBUG},
    {"QM_ONSCREEN_CONSOLE", &BuildConfig_QM::QM_ONSCREEN_CONSOLE},
    {"QM_SUBMISSION", &BuildConfig_QM::QM_SUBMISSION},
    {"QM_FIXEDPOINT", &BuildConfig_QM::QM_FIXEDPOINT},
    {"QM_FACEBOOK", &BuildConfig_QM::QM_FACEBOOK},
    {"QM_GAMESERVER", &BuildConfig_QM::QM_GAMESERVER},
    {"QM_DEVICE_LOGGING", &BuildConfig_QM::QM_DEVICE_LOGGING},
    {"QM_CRASHREPORTING", &BuildConfig_QM::QM_CRASHREPORTING},
    {"QM_ATTRIBUTION", &BuildConfig_QM::QM_ATTRIBUTION},
    {"QM_ASSETBUNDLE_DEBUG", &BuildConfig_QM::QM_ASSETBUNDLE_DEBUG},
    {"QM_MEMORY_MONITORING", &BuildConfig_QM::QM_MEMORY_MONITORING},
    {"QM_MEMORY_MONITOR_ONSCREEN", &BuildConfig_QM::QM_MEMORY_MONITOR_ONSCREEN},
};

constexpr BuildSwitch<BuildConfig> c_gameSwitches[] = {
    {"QM_LIVE_GAMESERVER_SERVER", &BuildConfig::QM_LIVE_GAMESERVER_SERVER},
    {"LESS_LOG_SPAM_PLEASE", &BuildConfig::LESS_LOG_SPAM_PLEASE},
    {"DETAILED_SYNC_CHECK", &BuildConfig::DETAILED_SYNC_CHECK},
    {"EXTREME_SYNC_CHECK", &BuildConfig::EXTREME_SYNC_CHECK},
    {"PERFORMANCEMANAGER_OVERLAY", &BuildConfig::PERFORMANCEMANAGER_OVERLAY},
    {"ENABLE_FTUE_DEBUG_COMPLETE", &BuildConfig::ENABLE_FTUE_DEBUG_COMPLETE},
    {"ENABLE_SERVER_LIST", &BuildConfig::ENABLE_SERVER_LIST},
    {"CORVANE_ENTITLEMENT_ASSOCIATED_DOMAINS", &BuildConfig::CORVANE_ENTITLEMENT_ASSOCIATED_DOMAINS},
    {"TRACK_DEVICE_REQUESTS", &BuildConfig::TRACK_DEVICE_REQUESTS},
    {"ALLOW_GAME_TEST_LOOPS", &BuildConfig::ALLOW_GAME_TEST_LOOPS},
};

}  // namespace

void BuildConfig_QM::IOSDef::Describe(engine::TypeBuilder<IOSDef>& type) {
    type.Record("IOSDef");
    type.Field("SlowAndSafeScriptCallOptimisation", &IOSDef::SlowAndSafeScriptCallOptimisation);
}

void BuildConfig_QM::AndroidDef::Describe(engine::TypeBuilder<AndroidDef>& type) {
    type.Record("AndroidDef");
    type.Field("SplitAPK", &AndroidDef::SplitAPK);
    type.Field("ExportProject", &AndroidDef::ExportProject);
    type.Field("BuildAppBundles", &AndroidDef::BuildAppBundles);
    type.Field("MobileTextureSubtarget", &AndroidDef::MobileTextureSubtarget);
    type.Field("KeystorePath", &AndroidDef::KeystorePath);
    type.Field("KeyAlias", &AndroidDef::KeyAlias);
}

void BuildConfig_QM::Describe(engine::TypeBuilder<BuildConfig_QM>& type) {
    type.Class<engine::Asset>("BuildConfig_QM");
    type.Field("ConfigNotes", &BuildConfig_QM::ConfigNotes);
    for (const auto& [name, on] : c_techSwitches) type.Field(name, on);
    type.Field("OnScreenDebugEnabled", &BuildConfig_QM::OnScreenDebugEnabled);
    type.Field("OnScreenDebugAsserts", &BuildConfig_QM::OnScreenDebugAsserts);
    type.Field("OnScreenDebugExceptions", &BuildConfig_QM::OnScreenDebugExceptions);
    type.Field("OnScreenDebugLog", &BuildConfig_QM::OnScreenDebugLog);
    type.Field("OnScreenDebugFPS", &BuildConfig_QM::OnScreenDebugFPS);
    type.Field("OnScreenDebugUniqueErrorsOnly", &BuildConfig_QM::OnScreenDebugUniqueErrorsOnly);
    type.Field("OnlyLogErrorsAndExcepetions", &BuildConfig_QM::OnlyLogErrorsAndExcepetions);
    type.Field("EngineDevelopmentBuild", &BuildConfig_QM::EngineDevelopmentBuild);
    type.Field("EngineAutoConnectProfiler", &BuildConfig_QM::EngineAutoConnectProfiler);
    type.Field("EngineAllowScriptDebugging", &BuildConfig_QM::EngineAllowScriptDebugging);
    type.Field("BuildPath", &BuildConfig_QM::BuildPath);
    type.Field("AutoBuildStamp", &BuildConfig_QM::AutoBuildStamp);
    type.Field("BuildStamp", &BuildConfig_QM::BuildStamp);
    type.Field("BuildScriptsOnly", &BuildConfig_QM::BuildScriptsOnly);
    type.Field("IOSSettings", &BuildConfig_QM::IOSSettings);
    type.Field("AndroidSettings", &BuildConfig_QM::AndroidSettings);
    type.Field("CrashReportingAppID_IOS", &BuildConfig_QM::CrashReportingAppID_IOS);
    type.Field("CrashReportingAppID_Android", &BuildConfig_QM::CrashReportingAppID_Android);
    type.Field("CrashReportingEnableUpdateNotifications", &BuildConfig_QM::CrashReportingEnableUpdateNotifications);
    type.Field("AnalyticsEnvironmentKey", &BuildConfig_QM::AnalyticsEnvironmentKey);
    type.Field("AnalyticsCollectUrl", &BuildConfig_QM::AnalyticsCollectUrl);
    type.Field("AnalyticsEngageUrl", &BuildConfig_QM::AnalyticsEngageUrl);
    type.Field("AssetBundleForceOneBigBuild", &BuildConfig_QM::AssetBundleForceOneBigBuild);
    type.Field("AssetBundleAutoUpload", &BuildConfig_QM::AssetBundleAutoUpload);
    type.Field("AssetBundlePathBase", &BuildConfig_QM::AssetBundlePathBase);
    type.Field("AssetBundleAddUsageToPath", &BuildConfig_QM::AssetBundleAddUsageToPath);
    type.Field("AssetBundleAddBranchToPath", &BuildConfig_QM::AssetBundleAddBranchToPath);
    type.Field("AssetBundleAddCommitToPath", &BuildConfig_QM::AssetBundleAddCommitToPath);
    type.Field("AssetBundleVersionIncludeBranch", &BuildConfig_QM::AssetBundleVersionIncludeBranch);
    type.Field("AssetBundleVersionIncludeCommit", &BuildConfig_QM::AssetBundleVersionIncludeCommit);
    type.Field("AssetBundleVersionIncludeTimestamp", &BuildConfig_QM::AssetBundleVersionIncludeTimestamp);
    type.Field("S3BucketName", &BuildConfig_QM::S3BucketName);
    type.Field("S3Region", &BuildConfig_QM::S3Region);
}

void BuildConfig_QM::SetDefine(std::set<std::string>& defines, bool needed, const std::string& name) {
    if (needed) {
        defines.insert(name);
    } else {
        defines.erase(name);
    }
}

void BuildConfig_QM::SetTechDefinesString(std::set<std::string>& defines) const {
    for (const auto& [name, on] : c_techSwitches) SetDefine(defines, this->*on, name);
    SetDefine(defines, false, "QM_OLDCRASHREPORTING");
}

std::string BuildConfig_QM::BuildStampShort() const {
    return BuildStamp.starts_with("20") ? BuildStamp.substr(2) : BuildStamp;
}

void BuildConfig::Describe(engine::TypeBuilder<BuildConfig>& type) {
    type.Class<BuildConfig_QM>("BuildConfig");
    for (const auto& [name, on] : c_gameSwitches) type.Field(name, on);
    type.Field("GameURL", &BuildConfig::GameURL);
    type.Field("GameOther", &BuildConfig::GameOther);
    type.Field("ScenesToBuild", &BuildConfig::ScenesToBuild);
    type.Field("MatchmakingVersionIncludeBranch", &BuildConfig::MatchmakingVersionIncludeBranch);
    type.Field("MatchmakingVersionIncludeCommit", &BuildConfig::MatchmakingVersionIncludeCommit);
}

void BuildConfig::SetGameDefinesString(std::set<std::string>& defines) const {
    for (const auto& [name, on] : c_gameSwitches) SetDefine(defines, this->*on, name);
}

const engine::EnumTable& EnumTableOf(BuildConfig::Scenes) {
    static constexpr engine::EnumMember members[] = {{"Minimum", 0}, {"Medium", 1}, {"All", 2}};
    static constexpr engine::EnumTable table{"BuildConfig.Scenes", members};
    return table;
}

}  // namespace QM
