#pragma once

#include <string>
#include <string_view>

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/text_label.h"
#include "engine/types/event.h"

// Where a developer would read which level is in force. It is given no time to show, and stays hidden.
class PerformanceOverlay : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<PerformanceOverlay>& type);

    void ShowText(std::string_view text, float seconds);
    static engine::Event<const std::string&>& TextDropped();  // for a developer's tool that shows it after all

    void OnCreated() override;
    void OnUpdate() override;

private:
    void SetAlpha(float alpha);

    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    engine::Ref<engine::TextLabel> m_text;
    float m_alpha = 0;
    float m_timer = 0;
};
