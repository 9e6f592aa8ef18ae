/*
 * Turns an overlay's object off after its exit tween: TweenOut sets a flag, and OnUpdate waits
 * until no tween is running.
 */
#include "game/ui/overlays/base_overlay.h"

#include "engine/objects/scene_object.h"

void BaseOverlay::Describe(engine::TypeBuilder<BaseOverlay>& type) {
    type.Class<BaseUI>("BaseOverlay");
}

void BaseOverlay::TweenIn(std::string_view tweenerGroupId, bool immediate) {
    // Without this, an overlay called back while leaving would still be deactivated once its
    // tweens end.
    m_tweeningOut = false;
    BaseUI::TweenIn(tweenerGroupId, immediate);
}

void BaseOverlay::TweenOut(std::string_view tweenerGroupId, bool immediate) {
    m_tweeningOut = true;
    BaseUI::TweenOut(tweenerGroupId, immediate);
}

void BaseOverlay::OnUpdate() {
    if (!m_tweeningOut || IsTweening()) return;
    m_tweeningOut = false;
    sceneObject().SetActive(false);
}
