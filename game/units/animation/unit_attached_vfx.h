#pragma once

#include "engine/objects/component.h"

// An effect that lies in the model of a unit or spell and is switched on and off there.
class UnitAttachedVFX : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UnitAttachedVFX>& type) {
        type.Class<engine::Component>("UnitAttachedVFX");
    }

    virtual void Play() = 0;
    virtual void Hide() = 0;
    virtual bool IsPlaying() const = 0;
};
