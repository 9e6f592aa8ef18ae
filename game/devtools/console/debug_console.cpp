/*
 * Shows the developer's console and feeds it with keys. ReadKeys runs in the frame loop, makes the
 * console once there is an interface, and passes text and keys to the ConsoleLine; Enter sends the
 * finished line to ConsoleCommands and prints the answer. Visibility, watchers and the one console
 * live in process state, so the static methods work before the console exists. Changes only set a
 * flag, and OnUpdate rebuilds the labels from it while the console is open.
 */
#include "game/devtools/console/debug_console.h"

#include <algorithm>
#include <utility>

#include "engine/base/guard.h"
#include "engine/base/process_state.h"
#include "engine/device/input.h"
#include "engine/objects/scene.h"
#include "engine/time/loop.h"
#include "game/devtools/console/console_commands.h"
#include "game/ui/skin/root.h"

namespace {

constexpr std::size_t c_mostPrintedLines = 16;  // as many as have room

struct Console {
    engine::Ref<DebugConsole> shown;
    // Not owned: a watcher must call Unwatch before it is destroyed.
    std::vector<DebugConsole::Watcher*> watchers;
    bool isVisible = false;
};
Console& Current() {
    return engine::ProcessState<Console>();
}

// Kept for the whole run, like the interface itself.
void MakeIfMissing() {
    // Asked in each frame, so a console that couldn't be made yet is tried again in the next.
    if (Current().shown || !engine::Scenes::FindFirst<UIRoot>()) return;
    const auto* const original = engine::Resources::Load<engine::SceneObject>("DebugConsole");
    if (!original) return;
    engine::SceneObject& kept = engine::SceneObject::New("DebugConsole");
    engine::Scenes::Persist(kept);
    // Made as a child of the persistent object, which carries it from scene to scene.
    Current().shown = engine::Instantiate(*original, &kept).GetComponent<DebugConsole>();
}

}  // namespace

void DebugConsole::Describe(engine::TypeBuilder<DebugConsole>& type) {
    type.Class<engine::Component>("DebugConsole");
    ENGINE_FIELDS(m_panel, m_printedLabel, m_typedLabel, m_suggestionsLabel, m_descriptionsLabel);
}

// --- Open or closed

bool DebugConsole::IsVisible() {
    return Current().isVisible;
}

void DebugConsole::SetVisible(bool visible) {
    Console& console = Current();
    if (visible == console.isVisible || !console.shown) return;
    // Goes through a copy, as a watcher may add or remove watchers while it is being asked.
    for (Watcher* const watcher : std::vector(console.watchers)) {
        // The first refusal leaves everything as it was. A later watcher can still refuse, so
        // being asked doesn't mean that the console will open or close.
        if (!(visible ? watcher->OnAboutToOpen() : watcher->OnAboutToClose())) return;
    }
    console.isVisible = visible;
    console.shown->m_panel->SetActive(visible);
    // Has the next update draw the labels afresh.
    console.shown->m_changed = true;
}

void DebugConsole::Watch(Watcher& watcher) {
    Current().watchers.push_back(&watcher);
}

void DebugConsole::Unwatch(Watcher& watcher) {
    std::erase(Current().watchers, &watcher);
}

// --- Keys

void DebugConsole::BeginReadingKeys() {
    engine::Loop::Join(engine::FrameStep::Callbacks, ReadKeys);
}

void DebugConsole::ReadKeys() {
    MakeIfMissing();
    DebugConsole* const console = Current().shown.Get();
    if (!console) return;
    if (!IsVisible()) {
        // While closed, the console looks for its own key only and leaves the others to the game.
        if (!engine::Input::WasPressed(engine::Key::BackQuote)) return;
        // Taken and dropped, so that the key that opens the console isn't typed into its line.
        engine::Input::TakeKeys();
        return SetVisible(true);
    }
    engine::Input::AskForText(console->m_typedLabel->ScreenRect());
    const engine::Input::Keystrokes keys = engine::Input::TakeKeys();
    const bool closes = std::ranges::count(keys.pressed, engine::Key::BackQuote) > 0;
    // The text of a closing frame is dropped, as it would hold the back quote itself.
    if (!closes) console->m_line.Type(keys.typed);
    // Follows the typed text, so that Enter in the same frame sends it along.
    for (const engine::Key key : keys.pressed) console->Follow(key);
    // Adds to the flag instead of replacing it, or a change that Print has marked could be lost.
    console->m_changed |= !keys.typed.empty() || !keys.pressed.empty();
}

void DebugConsole::Follow(engine::Key key) {
    using engine::Key;
    switch (key) {
        case Key::BackQuote:
        case Key::Escape:
            return SetVisible(false);
        case Key::Backspace:
            return m_line.Erase();
        case Key::Tab:
            return m_line.Complete();
        case Key::Up:
            return m_line.Recall(-1);
        case Key::Down:
            return m_line.Recall(1);
        case Key::Enter:
            return Enter();
        default:
            return;
    }
}

void DebugConsole::Enter() {
    const std::string line = m_line.Enter();
    if (line.empty()) return;
    // Echoed before it runs, so that whatever the command prints stands below it.
    Print("> " + line);
    engine::Guarded(this, "a console command", [&] { Print(ConsoleCommands::Run(line)); });
}

// --- What is seen

void DebugConsole::Print(const std::string& text) {
    DebugConsole* const console = Current().shown.Get();
    // Text printed before the console exists is lost.
    if (!console || text.empty()) return;
    std::size_t begin = 0;
    for (std::size_t end = 0; end != std::string::npos; begin = end + 1) {
        // "a\nb" gives "a", then the search finds no further break and the rest, "b", ends the
        // loop.
        end = text.find('\n', begin);
        console->m_printed.push_back(text.substr(begin, end - begin));
    }
    while (console->m_printed.size() > c_mostPrintedLines) console->m_printed.pop_front();
    console->m_changed = true;
}

void DebugConsole::OnUpdate() {
    // Visibility is asked first: while hidden, the flag stays set and the change is drawn after
    // opening.
    if (!IsVisible() || !std::exchange(m_changed, false)) return;
    std::string printed, names, descriptions;
    for (const std::string& line : m_printed) printed += (printed.empty() ? "" : "\n") + line;
    // Both labels get one line break per suggestion, even for an empty description, so that name
    // and description stay side by side.
    for (const ConsoleLine::Suggestion& suggestion : m_line.Suggestions()) {
        names += suggestion.shown + "\n";
        descriptions += suggestion.description + "\n";
    }
    m_printedLabel->SetText(printed);
    m_typedLabel->SetText("> " + m_line.Text() + "_");
    m_suggestionsLabel->SetText(names);
    m_descriptionsLabel->SetText(descriptions);
}
