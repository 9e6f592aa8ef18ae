#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/canvas/text_label.h"
#include "engine/device/input.h"
#include "engine/objects/scene_object.h"
#include "game/devtools/console/console_line.h"

// Where a developer types commands into the running game. The key left of 1 opens and closes it.
class DebugConsole : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<DebugConsole>& type);

    // Hears of it before it opens or closes, and may refuse by false.
    class Watcher {
    public:
        virtual ~Watcher() = default;
        virtual bool OnAboutToOpen() { return true; }
        virtual bool OnAboutToClose() { return true; }
    };

    // Reads the keys of each frame before anybody else does, and makes the console once there is an interface.
    static void BeginReadingKeys();

    static bool IsVisible();
    static void SetVisible(bool visible);
    static void Hide() { SetVisible(false); }
    static void Print(const std::string& text);
    static void Watch(Watcher& watcher);
    static void Unwatch(Watcher& watcher);

    void OnUpdate() override;

private:
    static void ReadKeys();
    void Follow(engine::Key key);
    void Enter();

    engine::Ref<engine::SceneObject> m_panel;
    engine::Ref<engine::TextLabel> m_printedLabel;
    engine::Ref<engine::TextLabel> m_typedLabel;
    engine::Ref<engine::TextLabel> m_suggestionsLabel;
    engine::Ref<engine::TextLabel> m_descriptionsLabel;

    ConsoleLine m_line;
    std::deque<std::string> m_printed;
    bool m_changed = true;
};
