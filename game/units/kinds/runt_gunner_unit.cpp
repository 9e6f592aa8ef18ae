/*
 * Hides and shows the gunner's arrow by scaling it, driven by the events of the animation's
 * timeline.
 */
#include "game/units/kinds/runt_gunner_unit.h"

#include "engine/objects/transform.h"

void RuntGunnerUnit::Describe(engine::TypeBuilder<RuntGunnerUnit>& type) {
    type.Class<UnitBase>("RuntGunnerUnit");
    ENGINE_FIELDS(m_arrow);
}

void RuntGunnerUnit::Init(LockstepEntity* parent, FixedVec3 target) {
    UnitBase::Init(parent, target);
    if (!m_arrow) return;
    // As its first life found it: an earlier one may have ended with the arrow away.
    if (!m_arrowRegularScale) m_arrowRegularScale = m_arrow->LocalScale();
    m_arrow->SetLocalScale(*m_arrowRegularScale);
}

void RuntGunnerUnit::OnTimelineTriggerEvent(const AnimationEventTimeLineData& event) {
    UnitBase::OnTimelineTriggerEvent(event);
    if (!m_arrow) return;
    // An empty Vec3 shrinks the arrow to nothing; the regular size survives in
    // m_arrowRegularScale, which Init fills just once for this object.
    if (event.EventParamS == "arrowOff") m_arrow->SetLocalScale({});
    if (event.EventParamS == "arrowOn" && m_arrowRegularScale) m_arrow->SetLocalScale(*m_arrowRegularScale);
}
