#pragma once

#include <string>

#include "engine/canvas/canvas.h"
#include "engine/canvas/tap_series.h"
#include "game/core/messages/messaging.h"
#include "game/core/services/provider.h"
#include "game/ui/dialogs/dialog.h"
#include "game/ui/overlays/simple_canvas_fader.h"

class ButtonHandler;

// Puts the queued dialogs on the screen, one at a time over a dimmed background, and turns taps and buttons into their
// answers. It lies in the scene "Dialogs", and starts stopped.
class DialogDisplayer : public QM::Provider<DialogDisplayer> {
public:
    static void Describe(engine::TypeBuilder<DialogDisplayer>& type);

    static bool IsLoaded() { return HasInstance(); }
    static DialogInstancePtr CurrentDialogInstance();  // the one shown last, also when it was answered since

    // Stopped, it shows nothing new; the buttons of a dialog that is up still work.
    bool StopOperations() const { return m_stoppedOperations; }
    void SetStopOperations(bool stop) { m_stoppedOperations = stop; }

    void ToggleBackgroundVisisble(bool isVisible);  // hidden by this, it still takes presses

    bool AutoInstantiate() const override { return false; }
    bool ShouldRun() const override { return IsLoaded(); }
    void BeginPerformOperation() override;
    void PerformOperation() override;
    void EndPerformOperation() override;

    void OnCreated() override;
    void OnDestroyed() override;

private:
    enum class DialogUIState { TweeningIn, DialogShown, TweeningOut, NothingShown };

    void SetupBackground();
    void UpdateBackground();
    void SortBackgroundBelow(const UIDialog& panel);
    void ShowDialog(const DialogInstancePtr& dialogInstance);
    void TweenInDialogUINow();
    void OnDialogCompleted(const DialogInstancePtr& dialogInstance);
    void OnDialogTweenOutFinished();
    bool OnButtonClicked(const std::string& buttonID, ButtonHandler* button);

    engine::Ref<engine::CanvasGroup> m_backgroundCanvasGroup;  // beside a fader, a canvas and an image
    engine::Ref<engine::SceneObject> m_dialogsRoot;

    engine::Ref<SimpleCanvasFader> m_backgroundFader;
    engine::Ref<engine::Canvas> m_backgroundFadeCanvas;
    engine::Ref<engine::Image> m_backgroundImage;
    bool m_backgroundShown = false;
    bool m_stoppedOperations = true;
    DialogUIState m_dialogUIState = DialogUIState::NothingShown;
    engine::Ref<UIDialog> m_shownUIDialog;  // until it is answered
    DialogInstancePtr m_lastShown;
    engine::TapMoment m_shown;
    engine::Event<const DialogInstancePtr&>::Token m_listening = 0;
};
