/*
 * Makes a tooltip for an interface element from a template and passes it the component's settings.
 * OnStarted runs Init, which creates the tooltip, and then SetupVisuals, which needs it to exist.
 * Disable may run Init earlier; the start then finds the tooltip there and only sets it up. The
 * simple kind adds one text and a voice.
 */
#include "game/ui/tooltips/creators.h"

#include "engine/canvas/canvas.h"
#include "engine/content/content.h"
#include "game/core/text/text.h"
#include "game/ui/input/buttons/button.h"

void UIToolTipCreatorBase::Describe(engine::TypeBuilder<UIToolTipCreatorBase>& type) {
    type.Class<engine::Component>("UIToolTipCreatorBase");
    ENGINE_FIELDS(m_templateOrNone, m_expansion, m_anchor, m_triggerType, m_positionOffset, m_textWidth, m_slide,
                  m_sortUsingCanvas, m_canvasDepth, m_placeOnObject);
}

void UIToolTipCreatorBase::OnStarted() {
    Init();
    SetupVisuals();
}

void UIToolTipCreatorBase::Init() {
    if (m_createdTooltip) return;
    // The default template is loaded only if none was assigned. If that fails too, there is
    // nothing to copy and the start can't go on.
    if (!m_templateOrNone) m_templateOrNone = engine::Resources::Load<UIToolTipLayout>(c_defaultTemplateResourcePath);
    if (!m_templateOrNone)
        throw engine::Error("there is no template \"" + std::string(c_defaultTemplateResourcePath) + "\"");
    m_createdTooltip = engine::Instantiate(*m_templateOrNone, &sceneObject());
    // Drops the position that the template was saved with, so the tooltip begins at its element's
    // origin.
    m_createdTooltip->transform().SetLocalPosition({});
    if (m_sortUsingCanvas) SortAboveScreen();
}

void UIToolTipCreatorBase::SortAboveScreen() {
    engine::SceneObject& tooltip = m_createdTooltip->sceneObject();
    auto* canvas = tooltip.GetComponent<engine::Canvas>();
    // A template may bring its own canvas, which is then used as it is.
    if (!canvas) canvas = &tooltip.AddComponent<engine::Canvas>();
    canvas->SetOverrideSorting(true);
    canvas->SetSortingOrder(m_canvasDepth);
    if (const engine::Canvas* const around = engine::Canvas::Above(sceneObject())) {
        // The layer comes from the root canvas, not the nearest one. With no canvas around, the
        // tooltip keeps the template's layer.
        tooltip.SetLayer(around->RootCanvas().sceneObject().Layer());
    }
}

void UIToolTipCreatorBase::SetupVisuals() {
    // The flag is set before Initialise runs, so a second call does nothing, even one made from
    // within it.
    if (std::exchange(m_setup, true)) return;
    m_createdTooltip->Initialise(m_triggerType, m_expansion, m_anchor, m_slide, m_positionOffset,
                                 GetComponent<UIButton_Base>(), m_textWidth, transform(), m_placeOnObject,
                                 BlockOtherTooltips(), HideForOtherTooltips());
}

void UIToolTipCreatorBase::Enable() {
    // No tooltip yet means that Disable hasn't run either, so there is nothing to undo.
    if (m_createdTooltip) m_createdTooltip->Enable();
}

void UIToolTipCreatorBase::Disable() {
    Init();  // so that it holds when said before the first frame
    m_createdTooltip->Disable();
}

void UIToolTip_Simple::Describe(engine::TypeBuilder<UIToolTip_Simple>& type) {
    type.Class<UIToolTipCreatorBase>("UIToolTip_Simple");
    ENGINE_FIELDS(m_stringID, m_voAudioID, m_voFadeOutOnDisappear);
}

void UIToolTip_Simple::SetupVisuals() {
    UIToolTipCreatorBase::SetupVisuals();
    // The base's flag guards only the base's part, so this runs on each call. It takes the text as
    // it is at this moment.
    m_createdTooltip->SetText(QM::Text::Get(m_stringID));
    m_voiceOver.FadeOutLength = m_voFadeOutOnDisappear;
}

void UIToolTip_Simple::PlayVO() {
    // Stopped first, so that a repeated call starts over. Without an audio id this only silences
    // the voice.
    m_voiceOver.StopAudio();
    if (!m_voAudioID.empty()) m_voiceOver.Play(m_voAudioID);
}
