#include "game/online/screens/base_login_screen.h"

#include "game/core/components/auto_component.h"
#include "game/online/session/requests_handler.h"
#include "game/player/model/player_manager.h"
#include "game/social/presence/platforms/social_manager.h"
#include "game/ui/dialogs/dialog_manager.h"

void BaseLoginScreen::Describe(engine::TypeBuilder<BaseLoginScreen>& type) {
    type.Class<BaseScreen>("BaseLoginScreen");
}

void BaseLoginScreen::OnStarted() {
    BaseScreen::OnStarted();
    QM::AutoComponent::Setup(*this);
}

void BaseLoginScreen::OnDestroyed() {
    if (UIDialogManager::IsInstanceValid()) ClearBlockingDialog();
    BaseScreen::OnDestroyed();
}

void BaseLoginScreen::UsePlayerSocialDisplayName() {
    const SocialPlatformController* const controller = SocialManager::GetPlatformController(SocialPlatform::NATIVE);
    const std::string name = controller ? controller->DisplayName() : "";
    if (name.empty()) return;
    GSRequestsHandler::RenamePlayer(name, [name](const services::BackendAnswer& answer) {
        if (!answer.HasErrors()) PlayerManager::Instance()->SetLocalDisplayName(name);
    });
}
