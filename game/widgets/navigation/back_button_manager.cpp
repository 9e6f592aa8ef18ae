#include "game/widgets/navigation/back_button_manager.h"

#include "engine/canvas/text_input.h"
#include "game/audio/playback/audio_controller.h"
#include "game/core/components/cached_component.h"
#include "game/core/components/input_qm.h"
#include "game/core/services/tutorial_progress.h"
#include "game/ui/dialogs/dialog_instance.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/input/pointer_input_module.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/standard_dialogs/auth_conflict.h"
#include "game/ui/standard_dialogs/server.h"
#include "game/ui/standard_dialogs/server_maintenance.h"
#include "game/ui/standard_dialogs/update_required.h"
#include "game/ui/ui_surroundings.h"
#include "game/widgets/dialogs/account_dialogs.h"
#include "game/widgets/dialogs/page_dialogs.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"
#include "game/widgets/widget_surroundings.h"

namespace {

template <class... Kinds>
bool IsDialogOfAny(const DialogInstance<>& dialog) {
    return (dynamic_cast<const Kinds*>(&dialog) || ...);
}

bool MayBackClose(const DialogInstance<>& dialog) {
    if (IsDialogOfAny<DialogInstance_RenamePlayer>(dialog)) return TutorialProgress::Get().IsLastSetComplete();
    return !IsDialogOfAny<DialogInstance_Server, DialogInstance_ServerMaintenance, DialogInstance_UpdateRequired,
                          DialogInstance_AuthConflict, DialogInstance_GDPRConfirmation, DialogInstance_GDPRWebView,
                          DialogInstance_WhatsNew>(dialog);
}

bool IsTooltipInTheWay() {
    return UnitTooltipState::Get().IsVisible() ||
           (CorvaneTooltip::Instance() && CorvaneTooltip::Instance()->IsVisible());
}

bool CloseDialogOrGoBack() {
    if (UIDialogManager::IsInstanceValid() && UIDialogManager::Instance()->IsDialogActive()) {
        const DialogInstancePtr dialog = UIDialogManager::Instance()->CurrentDialog();
        if (!MayBackClose(*dialog)) return false;
        dialog->CloseNow("");
        return true;
    }
    const TutorialProgress& tutorial = TutorialProgress::Get();
    if (tutorial.IsRunning() && !tutorial.IsLastSetComplete()) return false;
    return ScreenManager::Instance() && ScreenManager::Instance()->GoBackFromCurrentScreen();
}

}  // namespace

void BackButtonManager::Describe(engine::TypeBuilder<BackButtonManager>& type) {
    type.Class<QM::CachedComponent>("BackButtonManager");
    ENGINE_FIELDS(m_audioOnBack);
    type.UpdatePriority(-100);  // before the tooltips close on the same press
}

void BackButtonManager::OnUpdate() {
    if (!QM::Input_QM::IsBackButtonPressed() || UIConnectionLostPopup::Get().IsShown()) return;
    if (PointerInputModule_QM::IsInputRestricted() || IsTooltipInTheWay()) return;
    if (engine::TextInput::TookKeys()) return;  // the key has cancelled what was typed
    if (CloseDialogOrGoBack()) AudioController::Play(m_audioOnBack);
}
