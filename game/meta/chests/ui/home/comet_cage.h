#pragma once

#include "engine/objects/component.h"
#include "engine/shown/motion/animator.h"
#include "engine/types/type_info.h"
#include "game/widgets/display/viewer/rotators.h"

// Holds the comet of one match-win slot in the camp: its ring spins while that unlocks, and it stands open when there
// is nothing left to guard.
class CometCage : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CometCage>& type);

    void OnUpdate() override;

private:
    int m_slotIndex = 0;
    engine::Ref<engine::SceneObject> m_innerRing;
    engine::Ref<engine::Animator> m_animator;
    engine::Ref<RotatorScaler> m_rotatorScaler;

    bool m_isOpen = false;
};
