#include "game/widgets/display/tooltips/tooltip_target.h"

#include "game/core/components/input_qm.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/screens/screen_manager.h"

namespace {

DialogInstancePtr DialogOnScreen() {
    if (!UIDialogManager::IsInstanceValid() || !UIDialogManager::Instance()->IsDialogActive()) return nullptr;
    return UIDialogManager::Instance()->CurrentDialog();
}

}  // namespace

void TooltipTarget::PointAt(engine::RectTransform& target) {
    m_target = target;
    m_position = target.Position();
    m_activeDialogWhenDisplayed = DialogOnScreen();
}

bool TooltipTarget::CallsForClosing() const {
    constexpr float c_rounding = 1e-4f;
    if (!m_target || Length(m_target->Position() - m_position) > c_rounding) return true;
    if (QM::Input_QM::IsBackButtonPressed() || DialogOnScreen() != m_activeDialogWhenDisplayed) return true;
    return ScreenManager::Instance() && ScreenManager::Instance()->IsActiveTransition();
}
