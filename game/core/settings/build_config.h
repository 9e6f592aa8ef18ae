/*
 * Holds the settings of a build as an engine asset, with the defaults written at the members.
 * BuildConfig_QM carries the general part and BuildConfig adds the game's; each has a method that
 * writes its own switches into a shared set of preprocessor symbols, so a complete set takes both
 * calls. While a build runs, a BuildContext points to the configuration in use and is handed to
 * the custom actions together with the event.
 */
#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/content/content.h"

namespace QM {

// Declared ahead because CustomBuildActions names it, while its definition needs BuildConfig_QM.
struct BuildContext;

enum class BuildEvent { PreBuild, PostBuild, PreBuildAssetBundles, PostBuildAssetBundles, UpdateAssetBundlePathPrefix };

// What a build is made with: its switches, the developer overlay, and the services it reports to. Keys and credentials
// are no part of it: the tools that need them read them from protected configuration.
class BuildConfig_QM : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<BuildConfig_QM>& type);
    static constexpr const char* c_filePrefix = "BuildConfig_";

    // Options for one platform, stored as a record inside the configuration.
    struct IOSDef {
        static void Describe(engine::TypeBuilder<IOSDef>& type);
        bool SlowAndSafeScriptCallOptimisation = false;
    };
    struct AndroidDef {
        static void Describe(engine::TypeBuilder<AndroidDef>& type);
        bool SplitAPK = false;
        bool ExportProject = false;
        bool BuildAppBundles = false;
        int MobileTextureSubtarget = 0;
        // Only the place of the keystore and the name of the key in it; the passwords have no
        // field here.
        std::string KeystorePath;
        std::string KeyAlias;
    };

    // Adds the symbol when it is needed, removes it otherwise.
    static void SetDefine(std::set<std::string>& defines, bool needed, const std::string& name);
    // Changes only the symbols it knows and leaves the others in the set as they are.
    void SetTechDefinesString(std::set<std::string>& defines) const;
    // Empty for each configuration; the symbols come from the two methods that fill a set.
    std::string GetBuildDefinesString() const { return {}; }
    std::string BuildStampShort() const;  // a year without its century

    std::string ConfigNotes;

    // Switches
    bool QM_DEBUG = true;
    // The member's name is also the symbol's. Each switch here has a row in c_techSwitches, and a
    // rename has to change both.
    bool QM_ONSCREEN_CONSOLE = true;
    bool QM_SUBMISSION = false;
    bool QM_FIXEDPOINT = true;
    bool QM_FACEBOOK = true;
    bool QM_GAMESERVER = true;
    bool QM_DEVICE_LOGGING = true;
    bool QM_CRASHREPORTING = true;
    bool QM_ATTRIBUTION = false;
    bool QM_ASSETBUNDLE_DEBUG = false;
    bool QM_MEMORY_MONITORING = false;
    bool QM_MEMORY_MONITOR_ONSCREEN = false;

    // Options
    bool OnScreenDebugEnabled = true;
    bool OnScreenDebugAsserts = true;
    bool OnScreenDebugExceptions = true;
    bool OnScreenDebugLog = true;
    bool OnScreenDebugFPS = true;
    bool OnScreenDebugUniqueErrorsOnly = true;
    bool OnlyLogErrorsAndExcepetions = false;
    bool EngineDevelopmentBuild = false;
    bool EngineAutoConnectProfiler = false;
    bool EngineAllowScriptDebugging = false;
    // The braces are kept as plain text here; nothing in this class fills in the platform.
    std::string BuildPath = "builds/{platform}";
    bool AutoBuildStamp = true;
    // A placeholder and not a real stamp: BuildStampShort returns it unchanged.
    std::string BuildStamp = "(auto)";
    bool BuildScriptsOnly = false;
    IOSDef IOSSettings;
    AndroidDef AndroidSettings;
    std::string CrashReportingAppID_IOS;
    std::string CrashReportingAppID_Android;
    bool CrashReportingEnableUpdateNotifications = true;
    std::string AnalyticsEnvironmentKey;
    std::string AnalyticsCollectUrl;
    std::string AnalyticsEngageUrl;
    bool AssetBundleForceOneBigBuild = false;
    bool AssetBundleAutoUpload = true;
    std::string AssetBundlePathBase;
    bool AssetBundleAddUsageToPath = false;
    bool AssetBundleAddBranchToPath = false;
    bool AssetBundleAddCommitToPath = false;
    // These three concern the version of the bundles, the three before them their path; they are
    // set independently.
    bool AssetBundleVersionIncludeBranch = false;
    bool AssetBundleVersionIncludeCommit = false;
    bool AssetBundleVersionIncludeTimestamp = false;
    std::string S3BucketName;
    std::string S3Region;

    // Called by the build with each event; not stored.
    std::vector<std::function<void(BuildEvent, BuildContext&)>> CustomBuildActions;
};

// The game's own share of it.
class BuildConfig : public BuildConfig_QM {
public:
    static void Describe(engine::TypeBuilder<BuildConfig>& type);
    // EnumTableOf pairs these with 0, 1 and 2, so a new or moved enumerator needs the same change
    // there.
    enum class Scenes { Minimum, Medium, All };

    void SetGameDefinesString(std::set<std::string>& defines) const;

    // The switches from here to ALLOW_GAME_TEST_LOOPS each have a row in c_gameSwitches, which
    // describes them and makes their symbols.
    bool QM_LIVE_GAMESERVER_SERVER = false;
    bool LESS_LOG_SPAM_PLEASE = false;
    bool DETAILED_SYNC_CHECK = false;
    bool EXTREME_SYNC_CHECK = false;
    bool PERFORMANCEMANAGER_OVERLAY = true;
    bool ENABLE_FTUE_DEBUG_COMPLETE = true;
    bool ENABLE_SERVER_LIST = true;
    bool CORVANE_ENTITLEMENT_ASSOCIATED_DOMAINS = true;
    bool TRACK_DEVICE_REQUESTS = false;
    bool ALLOW_GAME_TEST_LOOPS = false;
    std::string GameURL;
    std::string GameOther;
    Scenes ScenesToBuild = Scenes::All;
    bool MatchmakingVersionIncludeBranch = true;
    bool MatchmakingVersionIncludeCommit = true;
};
// The argument's value isn't used; its type alone picks the table.
const engine::EnumTable& EnumTableOf(BuildConfig::Scenes);

// One run of the build, as custom build actions see it.
struct BuildContext {
    enum class BuildUsage { Dev, QA, Demo, Submission };
    enum class BuildType { Manual, CommandLine };

    // Not owned, and null until someone sets it. Being const, it lets an action read the
    // configuration but not change it.
    const BuildConfig_QM* m_buildConfig = nullptr;
    BuildUsage m_buildUsage = BuildUsage::Dev;
    BuildType m_buildType = BuildType::Manual;
    std::string m_targetServer;
    std::string m_gitCommit;
    std::map<std::string, std::string> m_commandLineArgs;
    // Stays "INVALID" until a platform is set, so a forgotten one shows up in paths or logs
    // instead of passing as empty.
    std::string m_buildPlatform = "INVALID";
};

}  // namespace QM
