#pragma once

#include <string>
#include <vector>

#include "engine/canvas/canvas_group.h"
#include "game/ui/text/ui_text.h"

// Says "loading", and turns a spinner once that has taken a while.
class LoadingProgressIndicator : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<LoadingProgressIndicator>& type);

    static std::string GetContentUpdateMessage();  // megabytes of all downloads

    void OnCreated() override;
    void OnUpdate() override;

private:
    engine::Ref<engine::SceneObject> m_spinnerRoot;
    engine::Ref<engine::CanvasGroup> m_spinnerGroup;
    float m_spinnerSpinRate = 360;      // degrees a second
    float m_timeBeforeShowSpinner = 0;  // seconds
    engine::Ref<UIText> m_progressText;

    float m_timer = 0;
    float m_spinnerAlpha = 0;
};

// Writes one of its tips on the label beside it. Before the first battle it hides its parent: no tip would mean a
// thing.
class LoadingTip : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<LoadingTip>& type);

    static bool AreTipsShown();
    const std::vector<std::string>& AvailableStringIds() const { return m_availableStringIds; }

    void OnStarted() override;

private:
    std::vector<std::string> m_availableStringIds;
};
