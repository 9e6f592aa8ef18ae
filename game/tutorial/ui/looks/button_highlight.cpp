/*
 * Lays a highlight on a tagged UI object and reports presses of the buttons found there.
 * Initialise subscribes to them only if OnComplete already has callbacks, so these must be added
 * first. Each subscription leaves its own undo function, and Cleanup runs them all before it
 * destroys the object.
 */
#include "game/tutorial/ui/looks/button_highlight.h"

#include "engine/canvas/button.h"
#include "game/core/services/internet.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/input/buttons/button_new.h"

void FTUE_ButtonHighlight::Describe(engine::TypeBuilder<FTUE_ButtonHighlight>& type) {
    type.Class<engine::Component>("FTUE_ButtonHighlight");
    ENGINE_FIELDS(m_hintType, m_backgroundFade);
}

void FTUE_ButtonHighlight::Initialise(const std::string& uiTagName, bool overwriteUISort) {
    m_uiTagName = uiTagName;
    // The tag must exist at this moment, as it is used without a check. The manager calls this
    // right after its own search has found it.
    m_target = UITag::Find(uiTagName);
    engine::SceneObject& target = m_target->sceneObject();
    sceneObject().SetParent(&target, engine::Keep::LocalValues);
    engine::Canvas* const canvas = GetComponent<engine::Canvas>();
    if (overwriteUISort && canvas) canvas->SetOverrideSorting(false);

    engine::RectTransform& rect = *engine::RectTransform::Of(sceneObject());
    rect.SetLocalScale(m_target->HintScale());
    rect.SetAnchorMin({0, 0});
    rect.SetAnchorMax({1, 1});
    // A pulse reaches as far beyond its target as that is large. Its template has the screen's size.
    const engine::Vec2 size = engine::RectTransform::Of(target)->SizeDelta();
    // With the anchors stretched over the target, this is added to the target's size. A target of
    // 200 by 80 whose size delta is the same gets a pulse of 400 by 160, while other kinds stay at
    // 200 by 80, before scaling.
    rect.SetSizeDelta(m_hintType == HighlightType::Pulse ? size : engine::Vec2{});
    rect.SetAnchoredPosition(m_target->HintOffset());

    if (OnComplete.empty()) return;
    ListenTo<UIButton_Cor_New>(
        target, [](auto& button) -> auto& { return button.onClick_Interactable(); });
    ListenTo<UIButton_Cor>(
        target, [](auto& button) -> auto& { return button.onClick_Enabled(); });
    ListenTo<engine::Button>(
        target, [](auto& button) -> auto& { return button.OnClick(); });
}

template <class Button, class EventOf>
void FTUE_ButtonHighlight::ListenTo(const engine::SceneObject& target, EventOf eventOf) {
    for (Button* const button : target.GetComponentsBelow<Button>()) {
        // Button and highlight may be destroyed in either order, so both closures hold a Ref and
        // test it before use.
        const auto token = eventOf(*button).Add([self = engine::Ref(this)] {
            if (self) self->HandleButtonPressed();
        });
        m_stopListening.push_back([button = engine::Ref(button), token, eventOf] {
            if (button) eventOf(*button).Remove(token);
        });
    }
}

void FTUE_ButtonHighlight::HandleButtonPressed() {
    // Without a connection the press is dropped and no callback hears of it.
    if (!QM::Internet::IsConnected(true)) return;
    // Any of them may end the highlight.
    for (const HighlightActionComplete& complete : std::vector(OnComplete)) complete(*this);
}

void FTUE_ButtonHighlight::Cleanup() {
    // The list is emptied before its functions run, so none of them can run twice.
    for (const auto& stop : std::exchange(m_stopListening, {})) stop();
    if (m_backgroundFade) engine::Destroy(m_backgroundFade.Get());
    engine::Destroy(&sceneObject());
}
