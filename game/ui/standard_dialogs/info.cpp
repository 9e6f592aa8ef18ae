/*
 * Builds and fills a notice with a single button. Setup passes the definition's texts and its
 * picture to the dialog, and supplies a button text where the definition has none.
 */
#include "game/ui/standard_dialogs/info.h"

#include "game/ui/text/ui_text.h"

void DialogDefinition_Info::Describe(engine::TypeBuilder<DialogDefinition_Info>& type) {
    type.Record<DialogDefinition_Base<>>("DialogDefinition_Info");
    ENGINE_FIELDS(TitleStringID, BodyStringID, SubtitleStringID, ButtonStringID, Sprite);
}

// The button's text comes before the subtitle here, but after it among the fields. Both are
// strings, so the compiler does not notice if a caller swaps them.
DialogDefinition_Info::DialogDefinition_Info(bool preLocalised, std::string title, std::string bodyText,
                                             std::string buttonText, std::string subtitle,
                                             engine::Ref<engine::Sprite> sprite, engine::Ref<UIStyle_Dialog> skin,
                                             bool overrideBackgroundClosesDialog, bool bgClosesDialog)
    : DialogDefinition_Base(preLocalised, skin, overrideBackgroundClosesDialog, bgClosesDialog),
      TitleStringID(std::move(title)),
      BodyStringID(std::move(bodyText)),
      SubtitleStringID(std::move(subtitle)),
      ButtonStringID(std::move(buttonText)),
      Sprite(sprite) {}

void DialogDefinitionAsset_Info::Describe(engine::TypeBuilder<DialogDefinitionAsset_Info>& type) {
    DescribeAs(type, "DialogDefinitionAsset_Info");
}

void UIDialog_Info::Describe(engine::TypeBuilder<UIDialog_Info>& type) {
    type.Class<UIDialog>("UIDialog_Info");
    ENGINE_FIELDS(m_title, m_subtitle, m_body, m_button1, m_button1Text, m_image);
}

void UIDialog_Info::Setup(const DialogDefinition_Base<>& definition) {
    UIDialog::Setup(definition);
    const auto* const info = dynamic_cast<const DialogDefinition_Info*>(&definition);
    // A definition of another kind leaves these labels, the button and the image untouched.
    if (!info) return;
    PopulateText(m_body, Localize(info->BodyStringID));
    PopulateOptionalText(m_title, Localize(info->TitleStringID));
    PopulateOptionalText(m_subtitle, Localize(info->SubtitleStringID));
    // An empty button text becomes "#OK#", whatever other ways there are to close the dialog; the
    // general dialog does this only when it has no other way out. The substitute does not go
    // through Localize.
    PopulateOptionalText(m_button1Text, m_button1,
                         info->ButtonStringID.empty() ? "#OK#" : Localize(info->ButtonStringID));
    PopulateOptionalImage(m_image, info->Sprite);
}
