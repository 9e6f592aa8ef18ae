/*
 * Fills a dialog with a body, an optional title and subtitle and two optional buttons, and delays
 * its appearance. A DialogInstance_Server carries the definition, either handed over directly or
 * copied from a loaded asset. Setup casts the definition it is given to DialogDefinition_Server,
 * writes the texts into the widgets and keeps the delay in m_tweenInDelay. OnShow passes that
 * delay on, so Setup has to run first for the delay to count.
 */
#include "game/ui/standard_dialogs/server.h"

#include "game/ui/text/ui_text.h"

DialogInstance_Server::DialogInstance_Server(DialogResultCallback callback, const DialogDefinition_Server& definition)
    : DialogInstance(std::move(callback), definition) {}

// The definition is copied out of the asset, so this instance owns its own and the asset pointer
// isn't kept. If no loaded asset has that name, m_definition stays as the base constructor left
// it.
DialogInstance_Server::DialogInstance_Server(DialogResultCallback callback, const std::string& definitionId)
    : DialogInstance(std::move(callback)) {
    const auto* const asset = engine::Resources::FindLoaded<DialogDefinitionAsset_Server>(definitionId);
    if (asset) m_definition = std::make_unique<DialogDefinition_Server>(asset->Definition);
}

void DialogDefinition_Server::Describe(engine::TypeBuilder<DialogDefinition_Server>& type) {
    type.Record<DialogDefinition_Base<>>("DialogDefinition_Server");
    ENGINE_FIELDS(TitleStringID, SubtitleStringID, BodyStringID, Button1StringID, Button2StringID, DelayBeforeTweenIn);
}

// Supplies the title, subtitle and button texts itself, so that a caller needs to give only the
// body.
DialogDefinition_Server::DialogDefinition_Server(bool preLocalised, std::string bodyText, float delay,
                                                 float backgroundMaxAlpha, float backgroundFadeInDuration)
    : DialogDefinition_Server(preLocalised, "", "", std::move(bodyText), "", "", delay, backgroundMaxAlpha,
                              backgroundFadeInDuration) {}

DialogDefinition_Server::DialogDefinition_Server(bool preLocalised, std::string title, std::string subtitle,
                                                 std::string bodyText, std::string button1Text, std::string button2Text,
                                                 float delay, float backgroundMaxAlpha, float backgroundFadeInDuration)
    : DialogDefinition_Server({}, preLocalised, std::move(title), std::move(subtitle), std::move(bodyText),
                              std::move(button1Text), std::move(button2Text), delay, backgroundMaxAlpha,
                              backgroundFadeInDuration) {}

// The other constructors all end here, so this is the one place that sets the fields. A new field
// needs its value here.
DialogDefinition_Server::DialogDefinition_Server(engine::Ref<UIStyle_Dialog> skin, bool preLocalised, std::string title,
                                                 std::string subtitle, std::string bodyText, std::string button1Text,
                                                 std::string button2Text, float delay, float backgroundMaxAlpha,
                                                 float backgroundFadeInDuration)
    : DialogDefinition_Base(preLocalised, skin, false, false, backgroundMaxAlpha, backgroundFadeInDuration),
      TitleStringID(std::move(title)),
      SubtitleStringID(std::move(subtitle)),
      BodyStringID(std::move(bodyText)),
      Button1StringID(std::move(button1Text)),
      Button2StringID(std::move(button2Text)),
      DelayBeforeTweenIn(delay) {}

void DialogDefinitionAsset_Server::Describe(engine::TypeBuilder<DialogDefinitionAsset_Server>& type) {
    DescribeAs(type, "DialogDefinitionAsset_Server");
}

void UIDialog_Server::Describe(engine::TypeBuilder<UIDialog_Server>& type) {
    type.Class<UIDialog>("UIDialog_Server");
    ENGINE_FIELDS(m_title, m_subtitle, m_body, m_button1Text, m_button2Text, m_button1, m_button2, m_spinner);
}

void UIDialog_Server::Setup(const DialogDefinition_Base<>& definition) {
    UIDialog::Setup(definition);
    // The parameter has the common base type, so the cast finds out whether the texts and the
    // delay exist at all. For another kind of definition only the base setup takes effect, and
    // m_tweenInDelay keeps its value.
    const auto* const wait = dynamic_cast<const DialogDefinition_Server*>(&definition);
    if (!wait) return;
    m_tweenInDelay = wait->DelayBeforeTweenIn;
    PopulateText(m_body, Localize(wait->BodyStringID));
    PopulateOptionalText(m_title, Localize(wait->TitleStringID));
    PopulateOptionalText(m_subtitle, Localize(wait->SubtitleStringID));
    // The button's object goes along with its text, since an optional button consists of both.
    PopulateOptionalText(m_button1Text, m_button1, Localize(wait->Button1StringID));
    PopulateOptionalText(m_button2Text, m_button2, Localize(wait->Button2StringID));
}

void UIDialog_Server::OnShow() {
    // Comes before the base call, so that the delay is already set when the base starts to show
    // the dialog.
    SetTweenDelay(m_tweenInDelay);
    UIDialog::OnShow();
}
