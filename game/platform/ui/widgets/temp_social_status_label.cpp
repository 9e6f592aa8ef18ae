/*
 * Keeps a login label in step with its button: while enabled it listens for login and logout
 * results, and it reads the button's state anew for each refresh.
 */
#include "game/platform/ui/widgets/temp_social_status_label.h"

#include "game/core/messages/application_messages.h"
#include "game/core/text/text.h"

void TempSocialStatusLabel::Describe(engine::TypeBuilder<TempSocialStatusLabel>& type) {
    type.Class<Component>("TempSocialStatusLabel");
    ENGINE_FIELDS(m_stateText, m_button);
}

void TempSocialStatusLabel::OnEnabled() {
    m_listening.To(Messages::OnPlatformLoginResult, this, &TempSocialStatusLabel::OnPlatformLoginResult);
    m_listening.To(Messages::OnPlatformLoggedOutResult, this, &TempSocialStatusLabel::OnPlatformLoggedOutResult);
    // Results that came while the label was disabled were not heard, so the text is set afresh.
    Refresh();
}

void TempSocialStatusLabel::Refresh() {
    // The text names what a press would do, so a signed-in state shows the log-out string.
    m_stateText->SetText(QM::Text::Get(m_button->GetLoginState() ? "STR_PLATFORM_LOG_OUT" : "STR_PLATFORM_LOG_IN"));
}
