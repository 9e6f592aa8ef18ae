/*
 * Describes the build configuration to the engine's type system and turns its switches into
 * preprocessor symbols. Two tables pair each symbol's name with the bool member behind it, and
 * both the description and the symbol methods walk them, so a switch has one name in the asset and
 * in the code. The remaining options are described by hand and yield no symbol.
 */
#include "game/core/settings/build_config.h"

namespace QM {

namespace {

// The member pointer is typed by the class, so one row layout serves both the base's and the
// game's switches.
template <class Config>
struct BuildSwitch {
    const char* name;
    bool Config::*on;
};

// A new switch needs a member in the class and a row here; without the row it is neither a
// described field nor a symbol.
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
    ENGINE_FIELDS(SlowAndSafeScriptCallOptimisation);
}

void BuildConfig_QM::AndroidDef::Describe(engine::TypeBuilder<AndroidDef>& type) {
    type.Record("AndroidDef");
    ENGINE_FIELDS(SplitAPK, ExportProject, BuildAppBundles, MobileTextureSubtarget, KeystorePath, KeyAlias);
}

void BuildConfig_QM::Describe(engine::TypeBuilder<BuildConfig_QM>& type) {
    type.Class<engine::Asset>("BuildConfig_QM");
    ENGINE_FIELDS(ConfigNotes);
    for (const auto& [name, on] : c_techSwitches) type.Field(name, on);
    // CustomBuildActions is left out, as functions can't be stored in an asset.
    ENGINE_FIELDS(OnScreenDebugEnabled, OnScreenDebugAsserts, OnScreenDebugExceptions, OnScreenDebugLog,
                  OnScreenDebugFPS, OnScreenDebugUniqueErrorsOnly, OnlyLogErrorsAndExcepetions, EngineDevelopmentBuild,
                  EngineAutoConnectProfiler, EngineAllowScriptDebugging, BuildPath, AutoBuildStamp, BuildStamp,
                  BuildScriptsOnly, IOSSettings, AndroidSettings, CrashReportingAppID_IOS, CrashReportingAppID_Android,
                  CrashReportingEnableUpdateNotifications, AnalyticsEnvironmentKey, AnalyticsCollectUrl,
                  AnalyticsEngageUrl, AssetBundleForceOneBigBuild, AssetBundleAutoUpload, AssetBundlePathBase,
                  AssetBundleAddUsageToPath, AssetBundleAddBranchToPath, AssetBundleAddCommitToPath,
                  AssetBundleVersionIncludeBranch, AssetBundleVersionIncludeCommit, AssetBundleVersionIncludeTimestamp,
                  S3BucketName, S3Region);
}

// Works on a set, so adding a symbol twice or removing an absent one changes nothing.
void BuildConfig_QM::SetDefine(std::set<std::string>& defines, bool needed, const std::string& name) {
    if (needed) {
        defines.insert(name);
    } else {
        defines.erase(name);
    }
}

void BuildConfig_QM::SetTechDefinesString(std::set<std::string>& defines) const {
    // Switches that are off matter too: if the set still holds QM_SUBMISSION from an earlier build
    // and the switch is false, it is taken out.
    for (const auto& [name, on] : c_techSwitches) SetDefine(defines, this->*on, name);
    // This symbol has no switch and is removed whatever the configuration says.
    SetDefine(defines, false, "QM_OLDCRASHREPORTING");
}

std::string BuildConfig_QM::BuildStampShort() const {
    // "2031.4" becomes "31.4", while "(auto)" or an empty stamp comes back unchanged.
    return BuildStamp.starts_with("20") ? BuildStamp.substr(2) : BuildStamp;
}

void BuildConfig::Describe(engine::TypeBuilder<BuildConfig>& type) {
    // Names the base class, whose own Describe covers the fields shared with it; only the game's
    // are added here.
    type.Class<BuildConfig_QM>("BuildConfig");
    for (const auto& [name, on] : c_gameSwitches) type.Field(name, on);
    ENGINE_FIELDS(GameURL, GameOther, ScenesToBuild, MatchmakingVersionIncludeBranch, MatchmakingVersionIncludeCommit);
}

// Covers the game's switches alone. SetTechDefinesString has to run on the same set for those of
// the base.
void BuildConfig::SetGameDefinesString(std::set<std::string>& defines) const {
    for (const auto& [name, on] : c_gameSwitches) SetDefine(defines, this->*on, name);
}

const engine::EnumTable& EnumTableOf(BuildConfig::Scenes) {
    // The numbers must match the order of the enumerators in BuildConfig::Scenes. Both arrays are
    // static, so the returned reference stays valid.
    static constexpr engine::EnumMember members[] = {{"Minimum", 0}, {"Medium", 1}, {"All", 2}};
    static constexpr engine::EnumTable table{"BuildConfig.Scenes", members};
    return table;
}

}  // namespace QM
