#pragma once

#include "game/core/components/cached_component.h"

// An element that appears, after a delay, by the tweener beside it.
class RevealableUIElement : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<RevealableUIElement>& type);

    void InitAndCueReveal(float tweenDelay);  // on top of the tweener's own delay
    void Hide();

    float RevealDelay() const { return m_revealDelay; }
    engine::SceneObject& RootObject() const { return sceneObject(); }

protected:
    virtual void OnInit(float /*tweenDelay*/) {}

private:
    float m_revealDelay = 0;
};
