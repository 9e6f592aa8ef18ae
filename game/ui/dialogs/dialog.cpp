/*
 * Gives dialogs their common behaviour: taking over an instance and its definition, preparing the
 * background, playing sounds and closing. The instance arrives first and brings the definition to
 * Setup, whose values SetupBackground then needs. Closing goes back through the instance or the
 * dialog manager, and the panel doesn't destroy itself here. The helpers at the end let a kind of
 * dialog fill a template in which some parts are missing.
 */
#include "game/ui/dialogs/dialog.h"

#include <algorithm>

#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/raycaster.h"
#include "game/audio/playback/audio_controller.h"
#include "game/core/text/text.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/overlays/simple_canvas_fader.h"
#include "game/ui/text/ui_text.h"

const engine::EnumTable& EnumTableOf(UIDialog::CloseType) {
    // The numbers have to match the order of the CloseType enum.
    static constexpr engine::EnumMember members[] = {
        {"UIDialogManager", 0}, {"CloseNow", 1}, {"CloseSelfIfVisible", 2}};
    static constexpr engine::EnumTable table{"CloseType", members};
    return table;
}

void UIDialog::Describe(engine::TypeBuilder<UIDialog>& type) {
    type.Class<UIPanel>("UIDialog");
    ENGINE_FIELDS(m_showBackground, m_backgroundMaxAlpha, m_backgroundFadeInDuration, m_backgroundSprite,
                  m_backgroundBlocksInput, m_backgroundClosesDialog, m_audioOnShow, m_audioOnDismiss,
                  m_dismissOnButtonPress, m_dismissOnTapAnywhere, m_dismissOnBackgroundTap, m_overrideSortingOrder);
    type.Operation("OnCloseClicked", &UIDialog::OnCloseClicked);
    // Despite its name this operation takes the CloseSelfIfVisible way. The CloseNow way is
    // reached through OnCloseClicked with that type.
    type.Operation("CloseNow", &UIDialog::CloseNow);
}

// --- Showing

void UIDialog::DisplayInstance(DialogInstancePtr instance) {
    // Stored before Setup, so a kind that fills in its texts there can already use the instance.
    // Setup is virtual and reaches the kind's Fill from here. Without a definition it is skipped,
    // and the template's values stay.
    m_displayedInstance = instance;
    if (instance->BaseDefinition()) Setup(*instance->BaseDefinition());
}

void UIDialog::Setup(const DialogDefinition_Base<>& definition) {
    // Has to be set before a kind fills in its texts, as Localize goes by it.
    m_prelocalizedStrings = definition.PreLocalized;
    // Without the override the template's two settings hold, and these may differ from each other.
    // With it both take the definition's value.
    if (definition.OverrideBackgroundClosesDialog) {
        m_backgroundClosesDialog = m_dismissOnBackgroundTap = definition.BackgroundClosesDialog;
    }
    if (m_overrideSortingOrder != 0) SortByOwnCanvas();
    m_backgroundFadeInDuration = definition.BackgroundFadeInDuration;
    m_backgroundMaxAlpha = definition.BackgroundMaxAlpha;
}

void UIDialog::SortByOwnCanvas() {
    auto* canvas = GetComponent<engine::Canvas>();
    // A canvas that the template brings is used as it is. The extra channel and the raycaster come
    // only with one that is added here.
    if (!canvas) {
        canvas = &sceneObject().AddComponent<engine::Canvas>();
        canvas->SetExtraChannels(engine::VertexChannels::SecondUv);
        sceneObject().AddComponent<engine::CanvasRaycaster>();
    }
    canvas->SetOverrideSorting(true);
    canvas->SetSortingOrder(m_overrideSortingOrder);
}

void UIDialog::SetupBackground(engine::Image& imageToSetup) {
    // Only the image is switched off for a dialog without a background. Its object stays active,
    // and the button and fader are still set up below.
    imageToSetup.SetEnabled(m_showBackground);
    if (m_showBackground) {
        imageToSetup.sceneObject().SetActive(true);
        imageToSetup.SetRaycastTarget(m_backgroundBlocksInput);
        imageToSetup.SetSprite(m_backgroundSprite);
    }
    if (auto* const button = imageToSetup.GetComponent<engine::Button>()) {
        // The image is passed in and may have served another dialog, whose handler would otherwise
        // still run on a press.
        button->OnClick().RemoveAll();
        // The button may outlive the dialog, so the handler holds a reference that it can test.
        // The setting is read at the press, so a change made after this setup counts.
        button->OnClick().Add([dialog = engine::Ref<UIDialog>(this)] {
            if (dialog && dialog->m_backgroundClosesDialog) dialog->CloseSelfIfVisible();
        });
    }
    if (auto* const fader = imageToSetup.GetComponent<SimpleCanvasFader>()) {
        // A maximum of 0 becomes 0.01, while 0.7 stays 0.7.
        fader->SetMaxAlpha(std::max(m_backgroundMaxAlpha, 0.01f));  // at 0 it would take no presses
        fader->SetFadeInDuration(m_backgroundFadeInDuration);
    }
}

void UIDialog::OnShow() {
    AudioController::Play(m_audioOnShow);
}

void UIDialog::OnDismiss() {
    AudioController::Play(m_audioOnDismiss);
}

// --- Closing

void UIDialog::OnCloseClicked(CloseType closeType) {
    switch (closeType) {
        case CloseType::UIDialogManager:
            // This may close a dialog other than this one, since the manager decides which is
            // current.
            return UIDialogManager::Instance()->CompleteCurrentDialog(std::nullopt);
        case CloseType::CloseNow:
            // Doesn't ask whether the dialog is visible, unlike the case below.
            if (m_displayedInstance) m_displayedInstance->CloseNow();
            return;
        case CloseType::CloseSelfIfVisible:
            return CloseSelfIfVisible();
    }
}

void UIDialog::CloseSelfIfVisible(const DialogChoice& choice) {
    // The visibility check covers a missing instance, too. A choice made while the dialog isn't
    // visible is dropped.
    if (IsCurrentlyVisible()) m_displayedInstance->CloseNow(choice);
}

// --- For the kinds

std::string UIDialog::Localize(const std::string& strId) const {
    // Finished text must not be looked up again, as it would be taken for an id.
    return m_prelocalizedStrings ? strId : QM::Text::GetIfNotNullOrEmpty(strId);
}

void UIDialog::PopulateText(const engine::Ref<UIText>& textObject, const std::string& text) {
    if (textObject) textObject->SetText(text);
}

void UIDialog::PopulateOptionalText(const engine::Ref<UIText>& textObject, const std::string& text) {
    // The text's own object is the one to hide here. The overload below is for a text inside a
    // larger holder, such as a button, that should vanish with it.
    if (textObject) PopulateOptionalText(textObject, textObject->sceneObject(), text);
}

void UIDialog::PopulateOptionalText(const engine::Ref<UIText>& textObject,
                                    const engine::Ref<engine::SceneObject>& holder, const std::string& text) {
    if (!textObject || !holder) return;
    holder->SetActive(!text.empty());  // first: a button writes its own text when it is first active
    textObject->SetText(text);
}

void UIDialog::PopulateOptionalImage(const engine::Ref<engine::Image>& image,
                                     engine::Ref<engine::Sprite> spriteOrNull) {
    if (!image) return;
    // The sprite is set before the object is shown, so the previous picture doesn't appear.
    image->SetSprite(spriteOrNull);
    image->sceneObject().SetActive(static_cast<bool>(spriteOrNull));
}

void UIDialog::ShowIf(const engine::Ref<engine::SceneObject>& object, bool shown) {
    if (object) object->SetActive(shown);
}
