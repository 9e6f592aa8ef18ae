/*
 * Builds and fills the general dialog with its texts, buttons and pictures. An instance starts
 * either from a definition or from the name of a loaded asset, whose definition it copies. Setup
 * then moves the definition's values into the labels and images, and makes sure that a dialog
 * without any button still gets one.
 */
#include "game/ui/standard_dialogs/general.h"

#include "game/ui/text/ui_text.h"

DialogInstance_General::DialogInstance_General(DialogResultCallback callback,
                                               const DialogDefinition_General& definition)
    : DialogInstance(std::move(callback), definition) {}

DialogInstance_General::DialogInstance_General(DialogResultCallback callback, const std::string& definitionId)
    : DialogInstance(std::move(callback)) {
    // Only assets that are already loaded are found; this does not load one. Without a match,
    // m_definition stays as the base constructor left it.
    const auto* const asset = engine::Resources::FindLoaded<DialogDefinitionAsset_General>(definitionId);
    // The instance owns a copy, so it does not depend on the asset afterwards.
    if (asset) m_definition = std::make_unique<DialogDefinition_General>(asset->Definition);
}

void DialogDefinition_General::Describe(engine::TypeBuilder<DialogDefinition_General>& type) {
    type.Record<DialogDefinition_Base<>>("DialogDefinition_General");
    ENGINE_FIELDS(Title, Subtitle, BodyText, Sprite_left, Sprite_right, Sprite_top, Sprite_bottom, Button1Text,
                  Button2Text, ShowDismissButton);
}

// The short form has no skin and no pictures. It passes false and true for the two background
// arguments, the same values that the guidance and info dialogs have as defaults.
DialogDefinition_General::DialogDefinition_General(bool preLocalised, std::string title, std::string subtitle,
                                                   std::string body, std::string button1text, std::string button2text,
                                                   bool showDismissButton)
    : DialogDefinition_General({}, preLocalised, std::move(title), std::move(subtitle), std::move(body),
                               std::move(button1text), std::move(button2text), {}, {}, {}, {}, false, true,
                               showDismissButton) {}

// The other constructor with arguments ends here, so this is the one place where arguments become
// fields. A new field needs a parameter here and a value in the short form above.
DialogDefinition_General::DialogDefinition_General(engine::Ref<UIStyle_Dialog> skin, bool preLocalised,
                                                   std::string title, std::string subtitle, std::string bodytext,
                                                   std::string button1text, std::string button2text,
                                                   engine::Ref<engine::Sprite> left, engine::Ref<engine::Sprite> right,
                                                   engine::Ref<engine::Sprite> top, engine::Ref<engine::Sprite> bottom,
                                                   bool overrideBackgroundClosesDialog, bool bgClosesDialog,
                                                   bool showDismissButton)
    : DialogDefinition_Base(preLocalised, skin, overrideBackgroundClosesDialog, bgClosesDialog),
      Title(std::move(title)),
      Subtitle(std::move(subtitle)),
      BodyText(std::move(bodytext)),
      Sprite_left(left),
      Sprite_right(right),
      Sprite_top(top),
      Sprite_bottom(bottom),
      Button1Text(std::move(button1text)),
      Button2Text(std::move(button2text)),
      ShowDismissButton(showDismissButton) {}

void DialogDefinitionAsset_General::Describe(engine::TypeBuilder<DialogDefinitionAsset_General>& type) {
    DescribeAs(type, "DialogDefinitionAsset_General");
}

void UIDialog_General::Describe(engine::TypeBuilder<UIDialog_General>& type) {
    type.Class<UIDialog>("UIDialog_General");
    ENGINE_FIELDS(m_title, m_subtitle, m_body, m_button1, m_button2, m_button1Text, m_button2Text, m_image_left,
                  m_image_right, m_image_top, m_image_bottom, m_dismissButton);
}

void UIDialog_General::Setup(const DialogDefinition_Base<>& definition) {
    // The base part comes first and is set up for any definition; the rest needs a general one.
    UIDialog::Setup(definition);
    const auto* const general = dynamic_cast<const DialogDefinition_General*>(&definition);
    if (!general) return;

    PopulateText(m_body, Localize(general->BodyText));
    PopulateOptionalText(m_title, Localize(general->Title));
    PopulateOptionalText(m_subtitle, Localize(general->Subtitle));

    // Judged by the definition's own strings, before they are localised. A definition with just a
    // body has no way out and gets "#OK#" on its first button. If Button2Text or the dismiss
    // button is there, the first button keeps its empty text.
    const bool hasNoWayOut =
        general->Button1Text.empty() && general->Button2Text.empty() && !general->ShowDismissButton;
    // Label and button go in together, as the button depends on whether its label has a text.
    PopulateOptionalText(m_button1Text, m_button1, hasNoWayOut ? "#OK#" : Localize(general->Button1Text));
    PopulateOptionalText(m_button2Text, m_button2, Localize(general->Button2Text));
    ShowIf(m_dismissButton, general->ShowDismissButton);

    // Each side is independent of the others, and a definition may leave any of them without a
    // sprite.
    PopulateOptionalImage(m_image_left, general->Sprite_left);
    PopulateOptionalImage(m_image_right, general->Sprite_right);
    PopulateOptionalImage(m_image_top, general->Sprite_top);
    PopulateOptionalImage(m_image_bottom, general->Sprite_bottom);
}
