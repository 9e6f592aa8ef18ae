#pragma once

#include <map>
#include <memory>
#include <source_location>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/content.h"
#include "engine/types/event.h"

namespace QM {

enum class LogLevel { Info, ImportantInfo, Warning, Error, External };
const engine::EnumTable& EnumTableOf(LogLevel);

struct ModuleLogConfig {
    static void Describe(engine::TypeBuilder<ModuleLogConfig>& type);
    std::string Name;
    bool IsEnabled = true;
};

struct ModuleLogLevel {
    static void Describe(engine::TypeBuilder<ModuleLogLevel>& type);
    std::string Module;
    QM::LogLevel LogLevel = QM::LogLevel::Info;
};

// The logger of one module, known by its name. A list in the settings or a filter switches modules on and off; the
// global settings give each its lowest level.
class ModuleLog {
public:
    // The one of that name, made on first use. It lives as long as the process.
    static ModuleLog& Get(const std::string& name);

    void Write(std::string_view message, LogLevel level = LogLevel::Info,
               std::source_location from = std::source_location::current());
    void Warning(std::string_view message, std::source_location from = std::source_location::current()) {
        Write(message, LogLevel::Warning, from);
    }
    void Error(std::string_view message, std::source_location from = std::source_location::current()) {
        Write(message, LogLevel::Error, from);
    }
    // To a file of the module's own in the data folder; the first line of a run replaces what is there.
    void WriteLineToFile(std::string_view message, LogLevel level = LogLevel::Info);

    const std::string& Name() const { return m_strModuleName; }
    bool IsEnabled() const { return m_bIsEnabled; }
    void SetIsEnabled(bool enabled) { m_bIsEnabled = enabled; }

    static const std::map<std::string, std::unique_ptr<ModuleLog>>& ModuleLogs();
    static void SetModuleLogConfigs(std::vector<ModuleLogConfig> configs);  // for loggers that come later, too
    static void SetFilter(std::string_view filter);  // on are exactly those whose name contains it

private:
    explicit ModuleLog(std::string name);

    std::string m_strModuleName;
    bool m_bIsEnabled = true;
    bool m_bLogFileWrittenThisSession = false;
};

// The settings asset "ModuleLogList": which modules log.
class ModuleLogList : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<ModuleLogList>& type);

    void ApplyEnabledModuleLog() const { ModuleLog::SetModuleLogConfigs(m_enabledModuleLogConfigs); }
    void InsertEntryAt(int index);
    void RemoveEntryAt(int index);
    void ToggleAll(bool on);

    std::vector<ModuleLogConfig> m_enabledModuleLogConfigs;
};

// Applies that list when the application loads.
struct ModuleLogConfigApplier {
    static void Init();
};

// Failed assertions, told to whoever shows them (the on-screen overlay of development builds) and to the log.
class Debug {
public:
    using AssertEvent =
        engine::Event<const std::string& /*info*/, const std::string& /*location*/, const std::string& /*assertType*/>;
    static AssertEvent& assertMessageReceived();

    // An assertion that fails while another is being told is not told.
    static void Assert(bool condition, const std::string& info, const std::string& assertType = "Assert",
                       std::source_location from = std::source_location::current());
};

// What describes the player and the screen in a crash report.
class CrashContext {
public:
    static void SetPlayerId(std::string id);
    static void SetCurrentScreen(std::string name);
    static const std::vector<std::string>& CachedLines();
};

}  // namespace QM
