#include "game/online/session/blocking_spinner.h"

void BlockingSpinner::Show(const std::string& bodyStringId, Timing timing) {
    if (m_dialog.IsOpen()) return;
    m_dialog =
        DialogDefinition_Server(false, bodyStringId, timing.delay, timing.backgroundMaxAlpha, timing.backgroundFadeIn)
            .EnqueueNow();
}

void BlockingSpinner::SetText(const std::string& bodyStringId) {
    const auto dialog = m_dialog.Get();
    if (!dialog) return;
    dialog->Definition()->BodyStringID = bodyStringId;
    if (UIDialog_Server* const shown = dialog->BoundDialogUI()) shown->Setup(*dialog->Definition());
}
