#include "game/widgets/display/tooltips/tooltip_target.h"

#include "game/core/components/input_qm.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/skin/press_feedback.h"

namespace {

DialogInstancePtr DialogOnScreen() {
    if (!UIDialogManager::IsInstanceValid() || !UIDialogManager::Instance()->IsDialogActive()) return nullptr;
    return UIDialogManager::Instance()->CurrentDialog();
}

}  // namespace

void TooltipTarget::PointAt(engine::RectTransform& target) {
    m_target = target;
    // What is pressed grows and shrinks about its own place, and so moves whatever else lies on it.
    const auto* const pressed = target.sceneObject().GetComponentAbove<PressFeedback>();
    m_anchor = pressed ? engine::RectTransform::Of(pressed->sceneObject()) : &target;
    m_position = m_anchor->Position();
    m_shown.Note();
    m_activeDialogWhenDisplayed = DialogOnScreen();
}

bool TooltipTarget::CallsForClosing() const {
    constexpr float c_rounding = 1e-4f;
    if (!m_target || !m_anchor || Length(m_anchor->Position() - m_position) > c_rounding) return true;
    if (QM::Input_QM::IsBackButtonPressed() || DialogOnScreen() != m_activeDialogWhenDisplayed) return true;
    return ScreenManager::Instance() && ScreenManager::Instance()->IsActiveTransition();
}
