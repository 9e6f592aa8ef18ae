/*
 * Finds a transform in a list set up as data by the name of its object, so that animations can ask
 * for a place by name.
 */
#include "game/tutorial/ui/looks/animation_anchors.h"

#include <algorithm>

void FTUE_HUDAnimationAnchors::Describe(engine::TypeBuilder<FTUE_HUDAnimationAnchors>& type) {
    type.Class<SceneSingleton>("FTUE_HUDAnimationAnchors");
    ENGINE_FIELDS(m_animationAnchors);
}

engine::Transform* FTUE_HUDAnimationAnchors::GetAnimationAnchor(std::string_view anchorName) const {
    // Empty entries are skipped before their name is read.
    const auto found = std::ranges::find_if(m_animationAnchors, [&](const engine::Ref<engine::Transform>& anchor) {
        return anchor && anchor->Name() == anchorName;
    });
    return found == m_animationAnchors.end() ? nullptr : found->Get();
}
