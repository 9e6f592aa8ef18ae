#pragma once

#include "engine/canvas/canvas_component.h"

namespace engine {

// Fades a part of the canvas and switches its input. Disabled groups count for nothing.
class CanvasGroup : public CanvasComponent {
public:
    static void Describe(TypeBuilder<CanvasGroup>& type);

    float Alpha() const { return m_alpha; }
    void SetAlpha(float alpha);
    bool IsInteractable() const { return m_interactable; }  // heeded by the standard controls alone
    void SetInteractable(bool interactable);
    bool BlocksRaycasts() const { return m_blocksRaycasts; }
    void SetBlocksRaycasts(bool blocks);
    void SetIgnoreParentGroups(bool ignores);

    // What all groups on the object and above it come to, up to the first that ignores its parents.
    struct Sum {
        float alpha = 1;
        bool interactable = true;
        bool blocksRaycasts = true;
    };
    static Sum Over(const SceneObject& object);

    void OnEnabled() override { Changed(); }
    void OnDisabled() override { Changed(); }

private:
    void Changed();

    float m_alpha = 1;
    bool m_interactable = true;
    bool m_blocksRaycasts = true;
    bool m_ignoreParentGroups = false;
};

}  // namespace engine
