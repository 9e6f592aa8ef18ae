#pragma once

#include <string>

#include "game/online/session/blocking_spinner.h"
#include "game/ui/screens/base_screen.h"

namespace Messages {
inline constexpr QM::Message<> OnPlayerLoggedIn{"OnPlayerLoggedIn"};
inline constexpr QM::Message<> OnConfirmLoginCancel{"OnConfirmLoginCancel"};
}  // namespace Messages

// What the screens of the sign-in share.
class BaseLoginScreen : public BaseScreen {
public:
    static void Describe(engine::TypeBuilder<BaseLoginScreen>& type);

    void OnStarted() override;
    void OnDestroyed() override;

protected:
    void ShowBlockingDialog(const std::string& bodyTextStringID = {}) {
        m_spinner.Show(bodyTextStringID.empty() ? "STR_LOGGING_IN" : bodyTextStringID);
    }
    void ClearBlockingDialog() { m_spinner.Clear(); }
    static void UsePlayerSocialDisplayName();  // renames the player as the games service knows them

private:
    BlockingSpinner m_spinner;
};
