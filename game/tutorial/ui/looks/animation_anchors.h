#pragma once

#include <string_view>
#include <vector>

#include "engine/objects/transform.h"
#include "game/core/services/singleton.h"

// Places in the arena that the lessons' animations aim at, by the names of their objects. It comes with the arena.
class FTUE_HUDAnimationAnchors : public QM::SceneSingleton<FTUE_HUDAnimationAnchors> {
public:
    static void Describe(engine::TypeBuilder<FTUE_HUDAnimationAnchors>& type);

    engine::Transform* GetAnimationAnchor(std::string_view anchorName) const;  // the first of that name, or none

    void OnCreated() override { OnAwake(this); }

private:
    std::vector<engine::Ref<engine::Transform>> m_animationAnchors;
};
