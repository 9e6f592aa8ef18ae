#pragma once

#include "engine/canvas/canvas_group.h"
#include "game/core/services/singleton.h"
#include "game/ui/ui_surroundings.h"

// The overlay that covers the way into the front end, and out of a match. It fades by real time.
class LoadingScreenGeneralPurpose : public QM::Singleton<LoadingScreenGeneralPurpose>, private UILoadingScreens {
public:
    static void Describe(engine::TypeBuilder<LoadingScreenGeneralPurpose>& type);

    static bool HasGone() { return !IsInstanceValid() || Instance()->IsFullyInvisible(); }

    void Show() { m_fadeDir = 1; }
    void Hide();  // and tells the tutorial
    void HideNoMessage() { m_fadeDir = -1; }

    float FadeRate() const { return m_fadeRate; }
    bool IsFading() const { return (m_fadeDir > 0 && m_fadeValue < 1) || (m_fadeDir < 0 && m_fadeValue > 0); }
    bool IsFullyVisible() const { return m_fadeValue == 1; }
    bool IsFullyInvisible() const { return m_fadeValue == 0; }

    void OnCreated() override;
    void OnUpdate() override;
    void OnDestroyed() override;

private:
    bool AreFinished() const override;
    bool IsGeneralPurposeFullyVisible() const override { return IsFullyVisible(); }
    int NumActive() const override;

    engine::Ref<engine::SceneObject> m_root;
    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    float m_fadeRate = 4;  // a second. With 0 no match would ever be left

    float m_fadeValue = 0;
    int m_fadeDir = 0;
};
