#pragma once

#include "engine/canvas/image.h"
#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"

// The picture of the guild's comet: in its colours, or grey behind a lock.
class GuildChest2D : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GuildChest2D>& type);

    void Refresh(int level, bool locked) const;  // all levels look the same

private:
    engine::Ref<engine::Image> m_chestImage;
    engine::Ref<engine::SceneObject> m_lockImage;
    engine::Color m_lockedChestColor;
};
