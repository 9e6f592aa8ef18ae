/*
 * Checks the logs kept per module: switching them by a list or a filter, the file written for a
 * module, and the lines kept for a crash report. Logs are looked up by name and stay registered
 * until the process is reset, which the fixture does after each test.
 */
#include "game/core/services/module_log.h"

#include <gmock/gmock.h>

#include <fstream>

#include "engine/base/reset.h"
#include "engine/device/data_folder.h"

namespace {

using QM::ModuleLog;

class ModuleLogTest : public testing::Test {
protected:
    ~ModuleLogTest() override { engine::ResetProcess(); }
};

TEST_F(ModuleLogTest, AListOrAFilterSwitchesModulesOnAndOff) {
    ModuleLog& chests = ModuleLog::Get("ChestProvider");
    EXPECT_EQ(ModuleLog::ModuleLogs().at("ChestProvider").get(), &chests);
    QM::ModuleLogList list;
    list.InsertEntryAt(0);
    list.m_enabledModuleLogConfigs[0].Name = "ChestProvider";
    list.InsertEntryAt(1);
    // No log has this name when the list is first applied; the Get further down makes it.
    list.m_enabledModuleLogConfigs[1].Name = "MadeAfterTheList";
    list.ApplyEnabledModuleLog();
    EXPECT_FALSE(chests.IsEnabled());
    EXPECT_FALSE(ModuleLog::Get("MadeAfterTheList").IsEnabled());

    // Part of a name is enough: "ChestProvider" contains the text and is switched on,
    // "MadeAfterTheList" does not and stays off.
    ModuleLog::SetFilter("Provider");
    EXPECT_TRUE(chests.IsEnabled());
    EXPECT_FALSE(ModuleLog::Get("MadeAfterTheList").IsEnabled());

    // Leaves the other entry as the only one, which is then switched on and applied.
    list.RemoveEntryAt(0);
    list.ToggleAll(true);
    list.ApplyEnabledModuleLog();
    EXPECT_TRUE(ModuleLog::Get("MadeAfterTheList").IsEnabled());
}

TEST_F(ModuleLogTest, AModulesFileHoldsTheLinesOfThisRun) {
    const std::filesystem::path path = engine::DataFolder::Path() / "ModuleLogs/Chests_log.txt";
    std::filesystem::create_directories(path.parent_path());
    // The first line written in this run has to replace this content, and the second has to be
    // appended, so the file ends up with exactly two lines.
    std::ofstream(path) << "of an earlier run\n";
    ModuleLog::Get("Chests").WriteLineToFile("opened");
    ModuleLog::Get("Chests").WriteLineToFile("lost", QM::LogLevel::Warning);

    std::ifstream file(path);
    std::string first, second, third;
    std::getline(file, first);
    std::getline(file, second);
    // A line written without a level is marked i, a warning W. Date and time follow, then a tab
    // and the text.
    EXPECT_THAT(first, testing::MatchesRegex("<i> \\[[0-9/]+ [0-9:.]+\\]\topened"));
    EXPECT_THAT(second, testing::MatchesRegex("<W> .*\tlost"));
    EXPECT_FALSE(std::getline(file, third));
}

TEST_F(ModuleLogTest, ACrashReportTellsThePlayerAndTheScreen) {
    QM::CrashContext::SetPlayerId("5f1");
    QM::CrashContext::SetCurrentScreen("DeckScreen");
    EXPECT_THAT(QM::CrashContext::CachedLines(), testing::ElementsAre("PlayerId: 5f1", "CurrentScreen: DeckScreen"));
}

}  // namespace
