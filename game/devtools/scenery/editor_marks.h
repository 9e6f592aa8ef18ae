#pragma once

#include "engine/objects/component.h"
#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/core/settings/build_config.h"

// For the time while a scene is made. In the running game they do nothing.

namespace QM {

// Names and tags its object so that no build takes it along.
class EditorOnly : public engine::Component {
public:
    static constexpr const char* c_prefix = "[EDITORONLY] ";
    static void Describe(engine::TypeBuilder<EditorOnly>& type) { type.Class<Component>("QM.EditorOnly"); }
    void OnEditorUpdate();
};

class EditTimeRaycaster : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<EditTimeRaycaster>& type) {
        type.Class<Component>("QM.EditTimeRaycaster");
    }
};

}  // namespace QM

class EditorGetRawFromPos : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<EditorGetRawFromPos>& type) {
        type.Class<Component>("EditorGetRawFromPos");
    }
};

// Keeps its object switched on or off, as the scene wants it.
class SceneObjectActiveValidator : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<SceneObjectActiveValidator>& type);
    void OnValidate();

private:
    bool m_expectedActiveState = true;
};

class VideoScrubber : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<VideoScrubber>& type) { type.Class<Component>("VideoScrubber"); }
};

// Turns an axis so that what it carries aims at a target.
class TestOrientationScript : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<TestOrientationScript>& type);
    void OnUpdate() override;

private:
    engine::Ref<engine::Transform> m_targetEnemy, m_localEntityTransform, m_verticalAxisTransform;
};

// Hears of each step of a build; none needs it yet.
class CustomBuildEvents : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<CustomBuildEvents>& type);
    static void CustomBuildEventHandler(QM::BuildEvent /*event*/, QM::BuildContext& /*context*/) {}

private:
    engine::Ref<BundleContents> m_bundleContents;
};
