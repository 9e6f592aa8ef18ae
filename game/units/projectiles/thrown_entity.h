/*
 * Declares an entity whose throw, flight time and facing all come from one movement component,
 * which it wraps for its callers.
 */
#pragma once

#include "game/sim/entities/entity.h"

class MoveComponentThrownObject;

// What a spell throws.
class ThrownEntity : public LockstepEntity {
public:
    static void Describe(engine::TypeBuilder<ThrownEntity>& type);

    void InitPositionAndOrientation(LockstepEntity& start, LockstepEntity& target, Fixed currentOrientation);
    Fixed GetDuration() const;  // seconds in the air

    void OnUpdate() override;

private:
    engine::Ref<MoveComponentThrownObject> m_moveComponentThrown;
};
