/*
 * Turns pointer events into the button's own. Down, up and click are filtered by Takes and pass
 * through a virtual _On..._Base method to Announce, which picks a table row by action, then raises
 * the events, tells the ButtonHandler, plays the click sound and calls the subclass hook, in that
 * order. The label is set by string id or by hand, and either way clears what the other had
 * stored.
 */
#include "game/ui/input/buttons/styled_button.h"

#include "engine/canvas/canvas_group.h"
#include "game/core/text/text.h"
#include "game/ui/dialogs/dialog.h"

const engine::EnumTable& EnumTableOf(TextMode) {
    // The numbers are the enumerators' own values, so a change of order in TextMode has to be made
    // here too.
    static constexpr engine::EnumMember members[] = {{"None", 0}, {"StringID", 1}, {"Manual", 2}};
    static constexpr engine::EnumTable table{"TextMode", members};
    return table;
}

void StyledButton::Describe(engine::TypeBuilder<StyledButton>& type) {
    type.Class<engine::CanvasComponent>("StyledButton");
    ENGINE_FIELDS(m_actAsButtonHandler, m_controlBtnHandlerID, m_buttonID, m_neverDisableHandler, m_buttonHandler,
                  m_interactable, m_onClickEvent_Any, m_onDownEvent_Any, m_onUpEvent_Any, m_backgroundRect,
                  m_labelTextMode, m_labelStringID, m_labelRawText);
    // Several names lead to one getter and setter, so a write by any of them here also reaches
    // OnSetInteractable.
    for (const char* name : {"Interactable", "interactable", "m_interactable"}) {
        type.Member(name, &StyledButton::Interactable, &StyledButton::SetInteractable);
    }
    for (const char* name : {"ButtonID", "m_buttonID"})
        type.Member(name, &StyledButton::ButtonID, &StyledButton::SetButtonID);
    for (const char* name : {"StringID", "m_labelStringID"})
        type.Member(name, &StyledButton::StringID, &StyledButton::SetStringID);
    for (const char* name : {"ManualText", "m_labelRawText"})
        type.Member(name, &StyledButton::ManualText, &StyledButton::SetManualText);
    type.Member("IsEnabled", &StyledButton::IsEnabled);
    type.Operation("SetInteractable", &StyledButton::SetInteractable);
}

void StyledButton::OnCreated() {
    if (!m_actAsButtonHandler) return;
    // A handler that is already set is kept. The search has to come before SetupButtonHandler,
    // which would otherwise find no handler and return.
    if (!m_buttonHandler) FindOrCreateButtonHandler();
    SetupButtonHandler();
}

void StyledButton::SetInteractable(bool interactable) {
    // The hook hears of changes only: setting true on a button that starts as true calls nothing.
    if (interactable == m_interactable) return;
    m_interactable = interactable;
    OnSetInteractable(interactable);
}

// --- Its id

void StyledButton::SetButtonID(std::string id) {
    m_buttonID = std::move(id);
    SetupButtonHandler();
}

void StyledButton::SetupButtonHandler() {
    // Without control over the id, the handler keeps its own id and its own NeverDisable.
    if (!m_buttonHandler || !m_controlBtnHandlerID) return;
    m_buttonHandler->SetButtonID(m_buttonID);
    m_buttonHandler->NeverDisable = m_neverDisableHandler;
}

void StyledButton::FindOrCreateButtonHandler() {
    m_buttonHandler = GetComponent<ButtonHandler>();
    if (m_buttonHandler && m_controlBtnHandlerID) {
        // The handler's id wins here: if it has "A" and the button "B", the button becomes "A",
        // and SetupButtonHandler then writes "A" back.
        m_buttonID = m_buttonHandler->ButtonID();
    } else {
        m_buttonHandler = sceneObject().AddComponent<ButtonHandler>();
    }
}

// --- Its label

void StyledButton::SetStringID(std::string stringID) {
    m_labelStringID = std::move(stringID);
    m_labelRawText.clear();
    LocaliseText();
}

void StyledButton::LocaliseText() {
    if (m_label) m_label->SetText(QM::Text::Get(m_labelStringID));
}

void StyledButton::SetTextManual(const std::string& preferredText, const std::string& fallbackText) {
    m_labelStringID.clear();
    if (!m_label) return;
    m_label->LazyInitFontStyle();
    const bool canShow = m_label->Font() && m_label->Font()->HasCharacters(preferredText);
    // If the font lacks a character of "★ 5" and the fallback is "5", the label shows "5". Without
    // a fallback the preferred text is shown all the same. The stored text is the one chosen, not
    // the one asked for.
    m_labelRawText = canShow || fallbackText.empty() ? preferredText : fallbackText;
    m_label->SetText(m_labelRawText);
}

// --- Presses

bool StyledButton::Takes(const engine::PointerEvent& event) const {
    const auto* const group = sceneObject().GetComponentAbove<engine::CanvasGroup>();
    // Only an enabled group with an alpha of exactly 0 turns presses away; at 0.01 they are still
    // taken.
    return event.button == engine::MouseButton::Left && !(group && group->Enabled() && group->Alpha() == 0);
}

// It has been answered, and is still seen for a moment. A double tap would answer it twice.
bool StyledButton::IsInLeavingDialog() const {
    const auto* const dialog = sceneObject().GetComponentAbove<UIDialog>();
    return dialog && dialog->State() == UIPanel::PanelState::TweeningOut;
}

void StyledButton::OnPointerClick(engine::PointerEvent& event) {
    // The dialog is checked for clicks alone, so down and up are still announced while it leaves.
    if (Takes(event) && !IsInLeavingDialog()) _OnClick_Base();
}

void StyledButton::OnPointerDown(engine::PointerEvent& event) {
    if (Takes(event)) _OnDown_Base();
}

void StyledButton::OnPointerUp(engine::PointerEvent& event) {
    if (Takes(event)) _OnUp_Base();
}

void StyledButton::OnPressLost(engine::PointerEvent& event) {
    // Calls just the hook, so that a subclass can undo its pressed state; no up event is raised
    // and the bus isn't told. It asks for m_interactable, not IsEnabled, so it also works on a
    // button that is no longer active.
    if (event.button == engine::MouseButton::Left && m_interactable) OnMouseUp();
}

void StyledButton::_OnClick_Base() {
    Announce(MouseAction::Click);
}

void StyledButton::_OnDown_Base() {
    Announce(MouseAction::Down);
}

void StyledButton::_OnUp_Base() {
    Announce(MouseAction::Up);
}

void StyledButton::Announce(MouseAction action) {
    using Self = StyledButton;
    struct Route {
        ButtonClickedEvent Self::*any, Self::*enabled, Self::*disabled;
        void (ButtonHandler::*tellBus)(const std::string&);
        void (Self::*hook)();
    };
    // In the order of MouseAction.
    static constexpr Route routes[] = {
        {&Self::m_onDownEvent_Any, &Self::m_onDownEvent_Enabled, &Self::m_onDownEvent_Disabled,
         &ButtonHandler::PointerDown, &Self::OnMouseDown},
        {&Self::m_onClickEvent_Any, &Self::m_onClickEvent_Enabled, &Self::m_onClickEvent_Disabled,
         &ButtonHandler::Clicked, &Self::OnPressWhileEnabled},
        {&Self::m_onUpEvent_Any, &Self::m_onUpEvent_Enabled, &Self::m_onUpEvent_Disabled, &ButtonHandler::PointerUp,
         &Self::OnMouseUp},
    };
    // Down is 0, Click 1 and Up 2; a new action needs its row at the matching index.
    const Route& route = routes[static_cast<int>(action)];

    // Any listener may switch the button off, or destroy it.
    const bool enabled = IsEnabled();
    // The state read above holds for the whole call: if an "any" listener switches the button off,
    // this press still takes the enabled route.
    const engine::Ref<StyledButton> self = this;
    (this->*route.any).Raise();
    if (self) (this->*(enabled ? route.enabled : route.disabled)).Raise();
    if (self && enabled && m_actAsButtonHandler && m_buttonHandler) (*m_buttonHandler.*route.tellBus)({});
    // Disabled clicks get here as well; the flag lets a subclass choose the sound.
    if (self && action == MouseAction::Click) PlayClickSound(enabled);
    if (self && enabled) (this->*route.hook)();
}
