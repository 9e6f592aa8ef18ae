#include "game/meta/chests/ui/home/comet_cage.h"

#include <algorithm>

#include "engine/objects/scene_object.h"
#include "engine/time/clock.h"
#include "game/meta/chests/model/slots/chest_in_slot.h"

void CometCage::Describe(engine::TypeBuilder<CometCage>& type) {
    type.Class<engine::Component>("CometCage");
    ENGINE_FIELDS(m_slotIndex, m_innerRing, m_animator, m_rotatorScaler);
}

void CometCage::OnUpdate() {
    const MatchWinGachaBox* const chest = ChestInSlot(m_slotIndex);
    const float step = engine::Clock::DeltaTime(), spin = m_rotatorScaler->SpinScale();
    m_rotatorScaler->SetSpinScale(
        std::clamp(chest && chest->IsActivelyUnlocking() ? 1.0f : 0.0f, spin - step, spin + step));
    m_isOpen = !chest || chest->IsUnlockCompleted();
    if (m_isOpen) m_innerRing->transform().SetLocalRotation({});
    m_animator->SetBool("isOpen", m_isOpen);
}
