#pragma once

#include "engine/canvas/canvas_group.h"
#include "engine/objects/component.h"

// What the lessons show lies over everything: this hides it while a loading screen or the fade covers what it is about.
class SeenWhileUncovered : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<SeenWhileUncovered>& type);

    void OnCreated() override;
    void OnLateUpdate() override;

private:
    engine::Ref<engine::CanvasGroup> m_group;
};
