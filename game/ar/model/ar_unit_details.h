#pragma once

#include <string>
#include <vector>

#include "engine/objects/scene_object.h"

class BoneController;
class UnitDefinition;

// The screen that shows one unit, as augmented reality needs it: that unit stands in the room, and copies people.
class ARUnitDetails {
public:
    static ARUnitDetails* Current();  // none while another screen is shown

    virtual const UnitDefinition* ActiveUnitDefinition() const = 0;
    virtual std::string UnitName() const = 0;
    virtual std::string USDZFileName() const = 0;  // names the unit's page on the web
    virtual const std::vector<engine::Ref<engine::SceneObject>>& ShareArExperienceButtons() const = 0;
    virtual BoneController* GetCurrentCharacterARMocapBoneController() const = 0;  // none: it can't follow a body
    virtual engine::SceneObject* StagedCharacter() const = 0;                      // none while it loads
    virtual void ResetStagedCharacter() = 0;  // back to where it stands outside the room

protected:
    ~ARUnitDetails() = default;
};
