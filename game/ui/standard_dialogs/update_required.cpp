/*
 * Fills the dialog that asks for an update and opens the store from it. Setup writes the body and
 * the optional title, and OpenStorePage runs as a described operation.
 */
#include "game/ui/standard_dialogs/update_required.h"

#include "game/core/settings/settings.h"
#include "game/ui/text/ui_text.h"
#include "services/address_opener.h"

void UIDialog_UpdateRequired::Describe(engine::TypeBuilder<UIDialog_UpdateRequired>& type) {
    type.Class<UIDialog>("UIDialog_UpdateRequired");
    ENGINE_FIELDS(m_title, m_body);
    type.Operation("OpenStorePage", &UIDialog_UpdateRequired::OpenStorePage);
}

void UIDialog_UpdateRequired::Setup(const DialogDefinition_Base<>& definition) {
    UIDialog::Setup(definition);
    const auto* const update = dynamic_cast<const DialogDefinition_UpdateRequired*>(&definition);
    // A definition of another type gets the base setup only, and both texts stay untouched.
    if (!update) return;
    PopulateText(m_body, Localize(update->BodyStringID));
    PopulateOptionalText(m_title, Localize(update->TitleStringID));
}

void UIDialog_UpdateRequired::OpenStorePage() {
    // The address is read from the settings at each call, so none is kept in the dialog.
    services::AddressOpener::Open(QM::Settings::Instance().StoreURL());
}
