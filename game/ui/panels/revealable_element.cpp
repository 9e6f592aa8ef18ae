/*
 * Shows an element by activating it and playing the tweener beside it, if there is one, after a
 * delay.
 */
#include "game/ui/panels/revealable_element.h"

#include "engine/objects/scene_object.h"
#include "game/ui/tweens/tweener.h"

void RevealableUIElement::Describe(engine::TypeBuilder<RevealableUIElement>& type) {
    type.Class<QM::CachedComponent>("RevealableUIElement");
}

void RevealableUIElement::InitAndCueReveal(float tweenDelay) {
    m_revealDelay = tweenDelay;
    sceneObject().SetActive(true);
    if (auto* const tween = GetComponent<Tweener>()) {
        // Adds to the delay the tweener already has: 0.2 there and 0.3 here make 0.5.
        tween->SetDelay(tween->m_delay + tweenDelay);
        tween->Play(Tweener::Direction::Forward);
    }
    OnInit(m_revealDelay);
}

void RevealableUIElement::Hide() {
    sceneObject().SetActive(false);
}
