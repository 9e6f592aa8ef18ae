/*
 * Shows and hides lesson tooltips and battle dialogs by messages that carry an id. A definition is
 * copied into a new tooltip component, which starts to listen, builds its visuals and then waits
 * for its messages. The slow motion parts pair an active flag with an optional time slower, and
 * the simple one also queues a dialog whose closing gives time back. A component passes over ids
 * that are not its own, except that tooltips also obey the key that hides them all.
 */
#include "game/tutorial/ui/looks/popups.h"

#include "engine/base/process_state.h"
#include "game/core/messages/application_messages.h"
#include "game/tutorial/model/tutorial_messages.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/tooltips/layout_variants.h"

namespace {

struct ShownPopups {
    bool tooltipShowing = false;
};

// Searches depth first: a child is tested by name, then all below it, before its next sibling. The
// object itself is not tested, and null means that no name matched.
engine::RectTransform* FindRectBelow(const engine::SceneObject& object, std::string_view name) {
    for (int index = 0; index < object.ChildCount(); ++index) {
        const engine::SceneObject& child = object.Child(index);
        if (child.Name() == name) return engine::RectTransform::Of(child);
        if (engine::RectTransform* const found = FindRectBelow(child, name)) return found;
    }
    return nullptr;
}

}  // namespace

// --- Tooltips

void TutorialPopupDefinition::Describe(engine::TypeBuilder<TutorialPopupDefinition>& type) {
    type.Class<engine::Asset>("TutorialPopupDefinition");
    ENGINE_FIELDS(TutorialID, TweenDelay, NameOfSpotlightTargetOrEmpty, Template, Expansion, Anchor, TriggerType,
                  PositionOffset, TextWidth, Slide, SortUsingCanvas, CanvasDepth, String, VOAudioID,
                  VOFadeOutOnDisappear);
}
UIToolTip_Tutorial& TutorialPopupDefinition::AttachComponentToSceneObject(
    engine::SceneObject& target, engine::Ref<engine::RectTransform> spotlightTarget) const {
    UIToolTip_Tutorial& tooltip = target.AddComponent<UIToolTip_Tutorial>();
    tooltip.InitFromDefinition(*this, spotlightTarget);
    return tooltip;
}

void TutorialTooltipReference::Describe(engine::TypeBuilder<TutorialTooltipReference>& type) {
    type.Class<engine::Component>("TutorialTooltipReference");
    ENGINE_FIELDS(m_tutorialDefinition);
}

void UIToolTip_Tutorial::Describe(engine::TypeBuilder<UIToolTip_Tutorial>& type) {
    type.Class<UIToolTip_Simple>("UIToolTip_Tutorial");
    ENGINE_FIELDS(m_tutorialID, m_tweenDelay, m_spotlightTarget);
}
bool UIToolTip_Tutorial::TooltipShowing() {
    // One flag for the whole process, shared by all tooltips of this class.
    return engine::ProcessState<ShownPopups>().tooltipShowing;
}
void UIToolTip_Tutorial::SetTooltipShowing(bool showing) {
    engine::ProcessState<ShownPopups>().tooltipShowing = showing;
}

void UIToolTip_Tutorial::InitFromDefinition(const TutorialPopupDefinition& definition,
                                            engine::Ref<engine::RectTransform> spotlightTarget) {
    m_templateOrNone = definition.Template;
    m_expansion = definition.Expansion;
    m_anchor = definition.Anchor;
    m_triggerType = definition.TriggerType;
    m_positionOffset = definition.PositionOffset;
    m_textWidth = definition.TextWidth;
    m_slide = definition.Slide;
    m_sortUsingCanvas = definition.SortUsingCanvas;
    m_canvasDepth = definition.CanvasDepth;
    m_stringID = definition.String;
    m_voAudioID = definition.VOAudioID;
    m_voFadeOutOnDisappear = definition.VOFadeOutOnDisappear;
    m_tutorialID = definition.TutorialID;
    m_tweenDelay = definition.TweenDelay;
    m_spotlightTarget = spotlightTarget;
    // A target passed in wins over the name. If the name finds nothing either, Init falls back to
    // the object's own rectangle.
    if (!m_spotlightTarget && !definition.NameOfSpotlightTargetOrEmpty.empty())
        m_spotlightTarget = FindRectBelow(sceneObject(), definition.NameOfSpotlightTargetOrEmpty);
    // Comes after the copying, since Init tests the target and SetupVisuals hands it on together
    // with the delay.
    Init();
    SetupVisuals();
}

void UIToolTip_Tutorial::Init() {
    // The flag is set as it is tested, so a second call registers no listener twice.
    if (std::exchange(m_isInitialised, true)) return;
    // Replaces the type copied from the definition, so that the messages below decide when it
    // shows.
    m_triggerType = UIToolTipLayout::TriggerTypes::Manual;
    m_listening.To(Messages::OnRequestShowTutorialPopup, this, &UIToolTip_Tutorial::OnShow);
    m_listening.To(Messages::OnRequestHideTutorialPopup, this, &UIToolTip_Tutorial::OnHide);
    if (!m_spotlightTarget) m_spotlightTarget = engine::RectTransform::Of(sceneObject());
    UIToolTip_Simple::Init();
}
void UIToolTip_Tutorial::SetupVisuals() {
    if (std::exchange(m_hasVisuals, true)) return;
    // The base goes first because CreatedTooltip is used right after it. With a layout that is no
    // spotlight the cast gives null and the target goes unused, while the delay still applies.
    UIToolTip_Simple::SetupVisuals();
    auto* const spotlight = dynamic_cast<UIToolTipLayout_Spotlight*>(CreatedTooltip());
    if (spotlight && m_spotlightTarget) spotlight->SetTarget(m_spotlightTarget);
    CreatedTooltip()->SetTweenDelay(m_tweenDelay);
}

void UIToolTip_Tutorial::OnShow(const std::string& tutorialId) {
    if (tutorialId != m_tutorialID) return;
    Messaging::Dispatch(Messages::OnTutorialPopupShown, tutorialId);
    CreatedTooltip()->Show();
    SetTooltipShowing(true);
    PlayVO();
}
void UIToolTip_Tutorial::OnHide(const std::string& tutorialId) {
    if (tutorialId != m_tutorialID && tutorialId != c_hideAllKey) return;
    // Carries the id that was asked for: when all are hidden, each tooltip sends the key and not
    // its own id.
    Messaging::Dispatch(Messages::OnTutorialPopupHidden, tutorialId);
    CreatedTooltip()->Hide();
    SetTooltipShowing(false);
    GetAudioReference()->StopAudio();
}

// --- Slow motion

void UISlowMoTutorial::Describe(engine::TypeBuilder<UISlowMoTutorial>& type) {
    type.Class<engine::Component>("UISlowMoTutorial");
    ENGINE_FIELDS(m_tutorialID, m_useSlowdown, m_slowdown);
}
void UISlowMoTutorial::OnCreated() {
    // Without slowdown m_timeslower stays null, and activating or deactivating only changes the
    // flag.
    if (!m_useSlowdown) return;
    m_timeslower = GetComponent<TutorialTimeSlower>();
    // A slower already on the object is used again and set up anew.
    if (!m_timeslower) m_timeslower = sceneObject().AddComponent<TutorialTimeSlower>();
    m_timeslower->Setup(m_slowdown);
}
void UISlowMoTutorial::Activate() {
    m_active = true;
    if (m_timeslower) m_timeslower->Begin();
}
void UISlowMoTutorial::Deactivate(bool immediate) {
    m_active = false;
    if (m_timeslower) m_timeslower->Abort(immediate);
}
void UISlowMoTutorial::OnDestroyed() {
    if (m_active) Deactivate(true);
}

void UISlowMoTutorial_Simple::Describe(engine::TypeBuilder<UISlowMoTutorial_Simple>& type) {
    type.Class<UISlowMoTutorial>("UISlowMoTutorial_Simple");
    ENGINE_FIELDS(m_definition);
}
void UISlowMoTutorial_Simple::OnCreated() {
    m_listening.To(Messages::OnRequestShowBattleTutorialDialog, this, &UISlowMoTutorial_Simple::OnShow);
    m_listening.To(Messages::OnRequestHideBattleTutorialDialog, this, &UISlowMoTutorial_Simple::OnHide);
    m_listening.To(Messages::OnReloadGame, this, &UISlowMoTutorial_Simple::OnReloadGame);
    UISlowMoTutorial::OnCreated();
}
void UISlowMoTutorial_Simple::OnDestroyed() {
    m_listening.Stop();
    UISlowMoTutorial::OnDestroyed();
}

void UISlowMoTutorial_Simple::Activate() {
    // Without a definition there is no dialog whose closing could give time back, so nothing is
    // slowed and the flag stays false.
    if (!m_definition) return;
    UISlowMoTutorial::Activate();
    // The dialog may outlive this component, hence the reference that is tested first. The call
    // names the base class because the override would try to close the very dialog that is
    // closing.
    const auto onClosed = [self = engine::Ref(this)](const DialogChoice&) {
        if (self && self->IsActive()) self->UISlowMoTutorial::Deactivate(false);
    };
    m_dialog = UIDialogManager::Instance()->EnqueueDialog_FromDef(m_definition->DefinitionBase(), onClosed);
}
void UISlowMoTutorial_Simple::Deactivate(bool /*immediate*/) {
    // Clears the flag before the dialog is closed, so that its onClosed callback finds the
    // component inactive and does not deactivate it a second time.
    UISlowMoTutorial::Deactivate(false);
    // Another one may be open, and this one still wait: the player answers that one himself.
    if (const DialogInstancePtr dialog = m_dialog.lock()) dialog->CloseNow("");
}
// Its dialog went without an answer.
void UISlowMoTutorial_Simple::OnReloadGame() {
    // Goes past the override, as no dialog is left to close, and asks for time back at once.
    if (IsActive()) UISlowMoTutorial::Deactivate(true);
}
void UISlowMoTutorial_Simple::OnShow(const std::string& tutorialId) {
    if (tutorialId != m_tutorialID) return;
    Messaging::Dispatch(Messages::OnBattleTutorialPopupShown, tutorialId);
    Activate();
}
void UISlowMoTutorial_Simple::OnHide(const std::string& tutorialId) {
    if (tutorialId != m_tutorialID) return;
    Messaging::Dispatch(Messages::OnBattleTutorialPopupHidden, tutorialId);
    // The player may have closed the dialog already; then only the message goes out.
    if (IsActive()) Deactivate(false);
}
