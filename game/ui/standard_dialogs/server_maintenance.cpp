/*
 * Shows a maintenance notice whose body counts down the hours and minutes that are left. Setup
 * stores the id of the body text, and UpdateTimerString looks it up and fills in the time, once
 * from Setup and then again from each OnUpdate. The website button runs OpenWebsite through the
 * operation described here.
 */
#include "game/ui/standard_dialogs/server_maintenance.h"

#include <chrono>

#include "game/core/services/tutorial_progress.h"
#include "game/core/settings/settings.h"
#include "game/core/text/text.h"
#include "game/ui/text/label_format.h"
#include "game/ui/text/ui_text.h"
#include "game/ui/ui_surroundings.h"
#include "services/address_opener.h"

namespace {

// Half an hour where nobody knows better.
std::chrono::minutes MaintenanceTimeLeft() {
    constexpr std::chrono::minutes c_guess{30};
    const std::int64_t end = UIServerStatus::Get().EstTimeUp();
    const std::optional<QM::DateTime> now = UIServerStatus::Get().ServerTimeNow();
    // Without an end time or a server time there is nothing to subtract, so the guess stands in.
    if (end < 1 || !now) return c_guess;
    const auto left = QM::DateTimeHelper::FromUnixTime_Seconds(static_cast<double>(end)) - *now;
    // Rounds down to whole minutes: 90 minutes and 40 seconds give 90, and the last 59 seconds
    // give 0. An end that has been reached or passed gives the guess again, so the result is never
    // negative.
    return left.count() > 0 ? std::chrono::floor<std::chrono::minutes>(left) : c_guess;
}

}  // namespace

void UIDialog_ServerMaintenance::Describe(engine::TypeBuilder<UIDialog_ServerMaintenance>& type) {
    type.Class<UIDialog>("UIDialog_ServerMaintenance");
    ENGINE_FIELDS(m_title, m_body, m_buttonText, m_button);
    type.Operation("OpenWebsite", &UIDialog_ServerMaintenance::OpenWebsite);
}

void UIDialog_ServerMaintenance::Setup(const DialogDefinition_Base<>& definition) {
    UIDialog::Setup(definition);
    const auto* const maintenance = dynamic_cast<const DialogDefinition_ServerMaintenance*>(&definition);
    if (!maintenance) return;
    // Has to be set before UpdateTimerString, which does nothing while the string is empty.
    m_bodyString = maintenance->BodyStringID;
    UpdateTimerString();
    PopulateOptionalText(m_title, Localize(maintenance->TitleStringID));
    PopulateOptionalText(m_buttonText, m_button, Localize(maintenance->ButtonStringID));
    Messaging::Dispatch(Messages::OnInterruptFTUE);
}

void UIDialog_ServerMaintenance::UpdateTimerString() {
    if (!m_body || m_bodyString.empty()) return;
    const std::int64_t minutes = MaintenanceTimeLeft().count();
    // Splits the minutes for the two placeholders: 95 become 1 and 35.
    m_body->SetText(FormatLabel(QM::Text::Get(m_bodyString), minutes / 60, minutes % 60));
}

void UIDialog_ServerMaintenance::OpenWebsite() {
    services::AddressOpener::Open(QM::Settings::Instance().HomepageURL);
}
