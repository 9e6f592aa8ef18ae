/*
 * Checks the rules behind a build: which symbols its switches give, which release versions are
 * accepted, how two versions compare and what Settings passes on from the BuildConfig it is given.
 * Settings::Instance() is one object shared by the whole process and there is no fixture here, so
 * a test that changes it has to clean up at its own end.
 */
#include "game/core/settings/build_config.h"

#include <gmock/gmock.h>

#include "engine/base/error.h"
#include "engine/base/reset.h"
#include "engine/shown/new_asset.h"
#include "game/core/data/version_number.h"
#include "game/core/settings/settings.h"

namespace {

TEST(BuildConfig, ASwitchIsASymbolWhileItIsOn) {
    QM::BuildConfig config;
    config.QM_SUBMISSION = true;
    config.QM_DEBUG = false;
    config.EXTREME_SYNC_CHECK = true;
    // The set is changed in place and starts with leftovers. QM_DEBUG is switched off and must go,
    // QM_OLDCRASHREPORTING is not switched on here and must go too, but OF_OTHERS belongs to no
    // switch and must stay.
    std::set<std::string> defines{"QM_DEBUG", "QM_OLDCRASHREPORTING", "OF_OTHERS"};
    config.SetTechDefinesString(defines);
    config.SetGameDefinesString(defines);
    for (const char* on : {"QM_SUBMISSION", "EXTREME_SYNC_CHECK", "OF_OTHERS"}) EXPECT_TRUE(defines.contains(on)) << on;
    for (const char* off : {"QM_DEBUG", "QM_OLDCRASHREPORTING", "DETAILED_SYNC_CHECK"})
        EXPECT_FALSE(defines.contains(off)) << off;
    config.BuildStamp = "20261227-1";
    // Only the century is dropped: the first two characters go and the number after the dash
    // stays.
    EXPECT_EQ(config.BuildStampShort(), "261227-1");
}

TEST(BuildConfig, AReleaseHasExactlyThreeNumbers) {
    QM::Settings& settings = QM::Settings::Instance();
    // Counting dots is not enough: "1.0." has two like "1.0.0", but its last part is empty. Each
    // part must be there and consist of digits, which also rules out "1.0.0-dev".
    const std::pair<const char*, bool> cases[] = {{"1.0.0", true}, {"1.0", false},    {"1.0.0.1", false},  {"", false},
                                                  {"1.0.", false}, {"1..0.0", false}, {"1.0.0-dev", false}};
    for (const auto& [version, isValid] : cases) {
        settings.ReleaseVersion = version;
        EXPECT_EQ(QM::Settings::CheckIfReleaseVersionIsValid(), isValid) << version;
    }
    engine::ResetProcess();
}

TEST(BuildConfig, AnUpdateIsMajorOrMinor) {
    using QM::VersionNumber;
    const struct {
        const char *to, *from;
        bool major, minor;
    } cases[] = {{"2.0.0.0", "1.9.9.9", true, false},  {"1.3.0.0", "1.2.9.0", true, false},
                 {"1.2.9.0", "1.2.0.0", false, true},  {"1.2.0.1", "1.2.0.0", false, true},
                 {"1.2.0.0", "1.2.0.0", false, false}, {"1.9.9.9", "2.0.0.0", false, false}};
    for (const auto& test : cases) {
        const VersionNumber to = VersionNumber::ConvertFromString(test.to);
        const VersionNumber from = VersionNumber::ConvertFromString(test.from);
        EXPECT_EQ(VersionNumber::IsMajorUpdate(to, from), test.major) << test.to << " from " << test.from;
        EXPECT_EQ(VersionNumber::IsMinorUpdate(to, from), test.minor) << test.to << " from " << test.from;
    }
    const VersionNumber version = VersionNumber::ConvertFromString("2.3.4.5");
    // Each later number takes two decimal digits: 2 * 1000000 + 3 * 10000 + 4 * 100 + 5 = 2030405.
    EXPECT_EQ(version.ToInt(), 2030405);
    EXPECT_EQ(VersionNumber::GetSmallestIncrement(version).ToString(), "2.3.4.6");
}

TEST(BuildConfig, TheSettingsTellWhatTheBuildShows) {
    QM::Settings& settings = QM::Settings::Instance();
    settings.GameName = "Two Words More";
    EXPECT_EQ(settings.BuildName(), "Two_Words_More");
    // Without a BuildConfig the on-screen log counts as on, whereas the analytics address throws
    // and doesn't come back empty.
    EXPECT_TRUE(settings.OnScreenDebugLog());
    EXPECT_THROW(settings.AnalyticsCollectUrl(), engine::Error) << "no build was named";

    auto& config = engine::NewAsset<QM::BuildConfig>();
    config.AnalyticsEnvironmentKey = "key";
    config.AnalyticsCollectUrl = "collect";
    config.AnalyticsEngageUrl = "engage";
    // The settings refer to this very asset. The loop below changes config only, and the settings
    // must follow.
    settings.BuildConfig = config;
    // Three different words in a fixed order, so two getters that were mixed up would show.
    EXPECT_EQ(settings.AnalyticsEnvironmentKey() + settings.AnalyticsCollectUrl() + settings.AnalyticsEngageUrl(),
              "keycollectengage");
    for (const bool all : {true, false}) {
        for (const bool log : {true, false}) {
            config.OnScreenDebugEnabled = all;
            config.OnScreenDebugLog = log;
            EXPECT_EQ(settings.OnScreenDebugLog(), all && log);
        }
    }
    EXPECT_EQ(QM::ToolsSettings::Instance(), nullptr) << "the game has no credentials of tools";
    settings.GameName.clear();
    engine::ResetProcess();
}

}  // namespace
