#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "game/battleview/effects/effect_group.h"

// The effect groups of a unit by name. What a unit lacks, the match's own table may have. Only shown: nothing that is
// simulated depends on it, and no error leaves it.
class UnitEffectsManager : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UnitEffectsManager>& type);

    void Init();                           // the match's own table is in force from then on
    static UnitEffectsManager* OfMatch();  // none without one
    void SetSpeedMultiplier(float speedModifier) { m_speedModifier = speedModifier; }

    // The group that now plays, to stop it early; none when nobody has it, or nobody watches. A duration of -1 is the
    // effect's own.
    std::shared_ptr<EffectGroup> PlayEffectGroup(std::string_view groupID, engine::Vec3 position,
                                                 engine::Quat rotation = {}, float duration = -1);
    std::shared_ptr<EffectGroup> PlayEffectGroup(std::string_view groupID, bool attachToTransform,
                                                 engine::Transform* attachTransform, engine::Vec3 offset,
                                                 float duration);

private:
    enum class Twins { Reported, Allowed };  // groups of the same name

    template <class... Placement>
    std::shared_ptr<EffectGroup> PlayAll(std::string_view groupID, Twins twins, const Placement&... placement);

    bool m_isGlobalManager = false;
    std::vector<EffectGroup> m_attackEffectGroups;
    float m_speedModifier = 1;
};
