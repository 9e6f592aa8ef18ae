#pragma once

#include <memory>

#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"

// Shows what lies behind the screens while one gives way to the next, unless a camera shows models there. At other
// times the screens have grounds of their own.
class ScreenGround : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ScreenGround>& type);

    static std::shared_ptr<void> Request();  // lasts as long as what it returns

    void OnLateUpdate() override;

private:
    engine::Ref<engine::SceneObject> m_ground;
};
