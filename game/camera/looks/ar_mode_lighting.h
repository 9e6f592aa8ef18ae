#pragma once

#include "engine/base/math.h"
#include "game/core/services/installed.h"

// Fits the arena's light to the room in which it stands in augmented reality. Off until that mode hands its own in.
class ARModeLighting : public QM::Installed<ARModeLighting> {
public:
    virtual ~ARModeLighting() = default;

    virtual bool IsCorrectLightingState() const { return false; }
    virtual void ModifyEnvLighting(engine::Color& /*envLightColor*/, engine::Color& /*fogColor*/,
                                   engine::Color& /*videoFeedLightBoost*/) const {}
    virtual void ModifyCharacterLighting(engine::Color& /*charLightColor*/, float& /*charLightIndirectScale*/,
                                         float& /*reflectionIntensity*/) const {}
};
