#include "game/ui/skin/root.h"

#include "engine/content/content.h"
#include "engine/objects/scene.h"
#include "game/core/services/core.h"
#include "game/ui/overlays/screen_fade.h"

void UIRoot::Describe(engine::TypeBuilder<UIRoot>& type) {
    type.Class<engine::Component>("UIRoot");
}

void UIRoot::MakeIfMissing() {
    if (engine::Scenes::FindFirst<UIRoot>()) return;
    const auto* const root = dynamic_cast<engine::SceneObject*>(engine::Content::Load("ui/root"));
    if (!root) throw engine::Error("the content has no \"ui/root\"");
    // Its parts ask, as they are created, whether they are kept.
    engine::SceneObject& kept = engine::SceneObject::New("Interface");
    engine::Scenes::Persist(kept);
    engine::Instantiate(*root, &kept);
}

void UIRoot::OnCreated() {
    engine::Scenes::Persist(sceneObject());
    // Only from here on: a match without a window starts the framework too, and has no use for a fade.
    QM::Core::Services().initScreenFade = [] { ScreenFade::Init(); };
}
