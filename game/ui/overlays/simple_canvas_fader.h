#pragma once

#include <optional>

#include "engine/canvas/canvas_group.h"

// Fades a canvas group in and out. Each time it is enabled it starts from nothing.
class SimpleCanvasFader : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<SimpleCanvasFader>& type);

    void Show();
    void Hide();
    void ShowImmediately();
    void HideImmediately();
    engine::Event<SimpleCanvasFader*>& OnStateChanged() { return m_onStateChanged; }  // by each of these four

    bool Visible() const;
    bool DesiredVisible() const;
    float CurrentVisibiltyValue() const { return m_currentValue; }
    float Alpha() const { return engine::Lerp(m_minAlpha, m_maxAlpha, m_currentValue); }

    void SetMinAlpha(float alpha) { m_minAlpha = alpha; }
    void SetMaxAlpha(float alpha) { m_maxAlpha = alpha; }
    void SetFadeInDuration(float seconds) { m_fadeInDuration = seconds; }
    void SetFadeOutDuration(float seconds) { m_fadeOutDuration = seconds; }

    // An invisible graphic still takes presses: what covers others deactivates its object when it is hidden.
    bool DisableWhenHidden() const { return m_disableOverride.value_or(m_disableWhenHidden); }
    void OverrideDisableWhenHidden(bool mode) { m_disableOverride = mode; }
    void RestoreDisableWhenHidden() { m_disableOverride.reset(); }

    void OverrideInteractable(bool interactable);  // and whether the group takes presses at all
    void RestoreInteractable();

    void OnCreated() override { FindGroup(); }
    void OnEnabled() override;
    void OnUpdate() override;

private:
    struct InputSwitches {
        bool interactable, blocksRaycasts;
    };

    engine::CanvasGroup* FindGroup();
    void SetSwitches(InputSwitches switches);
    void Desire(float value);
    void ApplyAlpha();

    engine::Ref<engine::CanvasGroup> m_canvasGroup;  // else the nearest at or above it
    float m_minAlpha = 0;
    float m_maxAlpha = 1;
    float m_fadeInDuration = 0.5f;
    float m_fadeOutDuration = 0.5f;
    bool m_disableWhenHidden = false;
    bool m_ignoreTimescale = true;

    float m_desiredValue = 1;
    float m_currentValue = 1;
    std::optional<bool> m_disableOverride;
    std::optional<InputSwitches> m_defaultSwitches;
    engine::Event<SimpleCanvasFader*> m_onStateChanged;
};
