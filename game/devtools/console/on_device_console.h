/*
 * Lets an object add console commands and take them all away again without naming them twice. The
 * adapter's Add notes each name it passes on, and UnregisterCommands works through those notes.
 * The destructor removes nothing, so UnregisterCommands has to be called before the object goes.
 */
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "game/devtools/console/console_commands.h"
#include "game/devtools/console/debug_console.h"

namespace QM {

// Binds an object to the console: its commands come and go with it.
class OnDeviceConsole {
public:
    virtual ~OnDeviceConsole() = default;
    virtual void RegisterCommands() = 0;
    virtual void UnregisterCommands() = 0;
    virtual bool IsActive() const = 0;  // the console can be seen
};

class OnDeviceConsole_Adapter : public OnDeviceConsole {
public:
    void UnregisterCommands() override {
        // The list is emptied before the loop runs, so a second call removes nothing and the
        // commands can be registered afresh.
        for (const std::string& name : std::exchange(m_registered, {})) ConsoleCommands::Remove(name);
    }
    bool IsActive() const override { return DebugConsole::IsVisible(); }

protected:
    template <class Function>
    void Add(const char* name, const char* description, std::vector<ConsoleArgument> arguments, Function function) {
        ConsoleCommands::Add(name, description, std::move(arguments), std::move(function));
        m_registered.emplace_back(name);
    }

private:
    std::vector<std::string> m_registered;
};

}  // namespace QM
