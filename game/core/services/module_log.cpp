/*
 * Holds one logger per module name and decides which messages reach the engine's log; failed
 * assertions and the lines for crash reports share its state. A message passes if its logger is on
 * and its level is not below the one the settings give the module. Configurations switch existing
 * loggers at once and are kept for those made later. The shared state is reached through TheLog(),
 * which registers its own reset on first use.
 */
#include "game/core/services/module_log.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <optional>

#include "engine/base/log.h"
#include "engine/base/reset.h"
#include "engine/device/data_folder.h"
#include "engine/time/clock.h"
#include "game/core/settings/settings.h"
#include "game/core/settings/settings_asset.h"

namespace QM {

namespace {

struct LogState {
    std::map<std::string, std::unique_ptr<ModuleLog>> logs;
    // Empty until SetModuleLogConfigs() is called, and again after a reset; new loggers then start
    // switched on.
    std::optional<std::vector<ModuleLogConfig>> configs;
    // A reset replaces the event, so its subscribers have to subscribe again.
    Debug::AssertEvent assertMessageReceived;
    bool recursiveAssert = false;
    std::string playerId;
    std::string currentScreen;
    std::vector<std::string> crashLines;
};

// Loggers themselves stay: modules keep references to theirs.
LogState& TheLog() {
    static LogState state;
    // A static of its own, so that the reset is registered once and not at each call.
    [[maybe_unused]] static const bool resets = [] {
        engine::OnReset([] {
            // Taken out before the assignment below, which would otherwise destroy the loggers
            // with the old state.
            auto logs = std::move(state.logs);
            state = LogState();
            state.logs = std::move(logs);
            for (auto& [name, log] : state.logs) log->SetIsEnabled(true);
        });
        return true;
    }();
    return state;
}

std::string FileName(std::string_view path) {
    // Without a slash, npos + 1 wraps to 0 and the whole path is returned.
    return std::string(path.substr(path.find_last_of('/') + 1));
}

// "[dd/MM/yyyy hh:mm:ss.ffff]" on the 12-hour clock, in the device's own time.
std::string TimeStamp() {
    using namespace std::chrono;
    // The local offset is already added here, so gmtime_r must split the time up without shifting
    // it again.
    const auto now = engine::Clock::UtcNow() + engine::Clock::LocalOffset();
    const std::time_t seconds = system_clock::to_time_t(floor<std::chrono::seconds>(now));
    std::tm parts{};
    gmtime_r(&seconds, &parts);
    // Four digits of the second: .123456 is 123456 microseconds, which gives 1234.
    const auto fraction = duration_cast<microseconds>(now - floor<std::chrono::seconds>(now)).count() / 100;
    char text[64];
    // Hour 0 becomes 11 % 12 + 1 = 12, and hour 13 becomes 24 % 12 + 1 = 1.
    std::snprintf(text, sizeof text, "[%02d/%02d/%04d %02d:%02d:%02d.%04d]", parts.tm_mday, parts.tm_mon + 1,
                  parts.tm_year + 1900, (parts.tm_hour + 11) % 12 + 1, parts.tm_min, parts.tm_sec,
                  static_cast<int>(fraction));
    return text;
}

char LevelLetter(LogLevel level) {
    // Indexed by the level's number, so the order must follow the enum. External, 4, lies past the
    // end and gives '?'.
    constexpr std::string_view c_letters = "iIWE";
    const auto index = static_cast<std::size_t>(level);
    return index < c_letters.size() ? c_letters[index] : '?';
}

engine::LogLevel PlatformLevel(LogLevel level) {
    if (level == LogLevel::Warning) return engine::LogLevel::Warning;
    // ImportantInfo and External have no counterpart here and go out as Info.
    return level == LogLevel::Error ? engine::LogLevel::Error : engine::LogLevel::Info;
}

void RebuildCrashLines() {
    // Both lines are written anew whichever value changes; one not yet set stands there with
    // nothing after its colon.
    TheLog().crashLines = {"PlayerId: " + TheLog().playerId, "CurrentScreen: " + TheLog().currentScreen};
}

}  // namespace

const engine::EnumTable& EnumTableOf(LogLevel) {
    // The numbers repeat the order of the enum, which Write() also relies on when it compares
    // levels.
    static constexpr engine::EnumMember members[] = {
        {"Info", 0}, {"ImportantInfo", 1}, {"Warning", 2}, {"Error", 3}, {"External", 4}};
    static constexpr engine::EnumTable table{"LogLevel", members};
    return table;
}

void ModuleLogConfig::Describe(engine::TypeBuilder<ModuleLogConfig>& type) {
    type.Record("ModuleLogConfig");
    ENGINE_FIELDS(Name, IsEnabled);
}

void ModuleLogLevel::Describe(engine::TypeBuilder<ModuleLogLevel>& type) {
    type.Record("ModuleLogLevel");
    ENGINE_FIELDS(Module, LogLevel);
}

// --- Loggers

ModuleLog::ModuleLog(std::string name) : m_strModuleName(std::move(name)) {
    if (!TheLog().configs) return;
    for (const ModuleLogConfig& config : *TheLog().configs) {
        if (config.Name != m_strModuleName) continue;
        m_bIsEnabled = config.IsEnabled;
        return;
    }
}

ModuleLog& ModuleLog::Get(const std::string& name) {
    // The lookup inserts a null pointer for a new name, which the next line fills. The constructor
    // is private, so std::make_unique could not call it.
    std::unique_ptr<ModuleLog>& log = TheLog().logs[name];
    if (!log) log.reset(new ModuleLog(name));
    return *log;
}

const std::map<std::string, std::unique_ptr<ModuleLog>>& ModuleLog::ModuleLogs() {
    return TheLog().logs;
}

void ModuleLog::SetModuleLogConfigs(std::vector<ModuleLogConfig> configs) {
    // Loggers that the list does not name keep their present state.
    for (const ModuleLogConfig& config : configs) {
        const auto log = TheLog().logs.find(config.Name);
        if (log != TheLog().logs.end()) log->second->m_bIsEnabled = config.IsEnabled;
    }
    // Moved only now, since the loop above still reads the list.
    TheLog().configs = std::move(configs);
}

void ModuleLog::SetFilter(std::string_view filter) {
    // An empty filter is found in every name and so switches all existing loggers on. Loggers made
    // later do not know of the filter.
    for (auto& [name, log] : TheLog().logs) log->m_bIsEnabled = name.find(filter) != std::string::npos;
}

void ModuleLog::Write(std::string_view message, LogLevel level, std::source_location from) {
    // With a module level of Warning, 2, an ImportantInfo, 1, is dropped and an Error, 3, is
    // written.
    if (!m_bIsEnabled || level < Settings::Instance().GetModuleLogLevel(m_strModuleName)) return;
    engine::Log(PlatformLevel(level), FileName(from.file_name()) + " (" + std::to_string(from.line()) + ") " +
                                          m_strModuleName + ": " + std::string(message));
}

// Neither the module's switch nor its lowest level is asked here; the level only chooses the
// letter.
void ModuleLog::WriteLineToFile(std::string_view message, LogLevel level) {
    const std::filesystem::path folder = engine::DataFolder::Path() / "ModuleLogs";
    std::filesystem::create_directories(folder);
    // Opened and closed for each line. The flag belongs to the logger, which outlives a reset, so
    // lines after a reset are still appended.
    std::ofstream file(folder / (m_strModuleName + "_log.txt"),
                       m_bLogFileWrittenThisSession ? std::ios::app : std::ios::trunc);
    file << '<' << LevelLetter(level) << "> " << TimeStamp() << '\t' << message << '\n';
    m_bLogFileWrittenThisSession = true;
}

// --- The settings asset

void ModuleLogList::Describe(engine::TypeBuilder<ModuleLogList>& type) {
    type.Class<engine::Asset>("ModuleLogList");
    ENGINE_FIELDS(m_enabledModuleLogConfigs);
}

void ModuleLogList::InsertEntryAt(int index) {
    // The index is not checked: it must lie between 0 and the size, where the size itself appends.
    m_enabledModuleLogConfigs.insert(m_enabledModuleLogConfigs.begin() + index, {"###", false});
}

void ModuleLogList::RemoveEntryAt(int index) {
    // Here the index must name an existing entry, so the size itself is not allowed.
    m_enabledModuleLogConfigs.erase(m_enabledModuleLogConfigs.begin() + index);
}

void ModuleLogList::ToggleAll(bool on) {
    for (ModuleLogConfig& config : m_enabledModuleLogConfigs) config.IsEnabled = on;
}

void ModuleLogConfigApplier::Init() {
    const auto* list = SettingsAssetUtility::FindOrCreateSettingsAsset<ModuleLogList>("ModuleLogList");
    // Without a list the loggers stay as they are.
    if (list) list->ApplyEnabledModuleLog();
}

// --- Assertions

// "int game::Hand::Draw(bool) const [with T = int]" is "Hand.Draw".
static std::string NameOfCaller(std::string_view signature) {
    // In the example this leaves "int game::Hand::Draw", the next line "game::Hand::Draw". The
    // last "::" then parts type and method, and the type loses "game::". A name without "::" is
    // returned as it is.
    signature = signature.substr(0, signature.find('('));
    signature.remove_prefix(signature.rfind(' ') + 1);
    const std::size_t method = signature.rfind("::");
    if (method == std::string_view::npos) return std::string(signature);
    std::string_view type = signature.substr(0, method);
    if (const std::size_t outer = type.rfind("::"); outer != std::string_view::npos) type.remove_prefix(outer + 2);
    return std::string(type) + "." + std::string(signature.substr(method + 2));
}

Debug::AssertEvent& Debug::assertMessageReceived() {
    return TheLog().assertMessageReceived;
}

void Debug::Assert(bool condition, const std::string& info, const std::string& assertType, std::source_location from) {
    if (condition || TheLog().recursiveAssert) return;
    const std::string location = FileName(from.file_name()) + "(" + std::to_string(from.line()) + ")";
    const std::string function = NameOfCaller(from.function_name());

    // Guards against endless recursion: a listener whose own assertion fails would otherwise raise
    // the event again from within.
    TheLog().recursiveAssert = true;
    TheLog().assertMessageReceived.Raise(info, function + "\n" + location, assertType);
    TheLog().recursiveAssert = false;
    // Written after the listeners have been told, so what they log themselves comes first.
    engine::Log(engine::LogLevel::Error, location + " " + function + "() " + assertType + ": " + info);
}

// --- Crash reports

void CrashContext::SetPlayerId(std::string id) {
    TheLog().playerId = std::move(id);
    RebuildCrashLines();
}

void CrashContext::SetCurrentScreen(std::string name) {
    TheLog().currentScreen = std::move(name);
    RebuildCrashLines();
}

const std::vector<std::string>& CrashContext::CachedLines() {
    return TheLog().crashLines;
}

}  // namespace QM
