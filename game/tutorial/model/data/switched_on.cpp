/*
 * Keeps a list of what is on, each entry under a name that occurs once, with the function that
 * ends it. Entries leave the list before their function runs.
 */
#include "game/tutorial/model/data/switched_on.h"

#include <algorithm>

#include "engine/base/guard.h"

void SwitchedOn::Add(std::string name, std::function<void()> takeBack) {
    std::erase_if(m_entries, [&](const Entry& entry) { return entry.name == name; });
    m_entries.push_back({std::move(name), std::move(takeBack)});
}
void SwitchedOn::Add(std::string name, engine::RoutineHandle routine) {
    // The old routine is stopped here, since the Add below would drop its entry without stopping
    // it.
    TakeBack(name);
    Add(std::move(name), [routine] { engine::Routines::Stop(routine); });
}
void SwitchedOn::Run(std::string name, engine::Component& runner, engine::Routine routine) {
    const engine::RoutineHandle handle = runner.StartRoutine(std::move(routine));
    // One that is over at once may have begun the next of its name.
    if (!handle.IsDone()) Add(std::move(name), handle);
}

bool SwitchedOn::TakeBack(std::string_view name) {
    const auto found = std::ranges::find(m_entries, name, &Entry::name);
    if (found == m_entries.end()) return false;
    // Moved out and erased first, so that takeBack may itself add or take back entries without
    // upsetting this one.
    const Entry ended = std::move(*found);
    m_entries.erase(found);
    engine::Guarded(nullptr, ended.name, ended.takeBack);
    return true;
}
void SwitchedOn::TakeAllBack() {
    while (!m_entries.empty()) TakeBack(std::string(m_entries.back().name));
}

std::vector<std::string> SwitchedOn::Names() const {
    std::vector<std::string> names;
    for (const Entry& entry : m_entries) names.push_back(entry.name);
    return names;
}
