/*
 * Remembers which overlays should be shown and tweens only those whose state changes. The list is
 * made once, on the first call to Known, and both showing and lookup work from it. Overlays that
 * leave are only told to tween out; they deactivate themselves.
 */
#include "game/ui/overlays/overlay_manager.h"

#include <algorithm>

void OverlayManager::Describe(engine::TypeBuilder<OverlayManager>& type) {
    type.Class<SceneSingleton>("OverlayManager");
}

std::vector<OverlayManager::KnownOverlay>& OverlayManager::Known() {
    if (m_knownOverlays) return *m_knownOverlays;
    // Filled even when no overlay is found, so the search is not repeated. Overlays added below
    // the object later are not picked up.
    m_knownOverlays.emplace();
    for (BaseOverlay* overlay : sceneObject().GetComponentsBelow<BaseOverlay>(engine::Inactive::Include)) {
        // Starting from the real state lets the first ShowOverlays tween out an overlay that was
        // active but is not named.
        m_knownOverlays->push_back({overlay, overlay->sceneObject().IsActiveInHierarchy()});
    }
    return *m_knownOverlays;
}

void OverlayManager::ShowOverlays(const std::vector<std::string>& overlayNames, bool immediate) {
    for (auto& [overlay, isShown] : Known()) {
        if (!overlay) continue;
        const bool isWanted = std::ranges::find(overlayNames, overlay->Type().ShortName()) != overlayNames.end();
        // Stores the new wish and compares the old one, so a repeated request does not restart a
        // tween.
        if (std::exchange(isShown, isWanted) == isWanted) continue;
        if (isWanted) {
            overlay->sceneObject().SetActive(true);
            overlay->TweenIn({}, immediate);
        } else {
            overlay->TweenOut({}, immediate);
        }
    }
}

BaseOverlay* OverlayManager::GetOverlay(const engine::TypeInfo* type) {
    for (const KnownOverlay& known : Known()) {
        // A null type matches nothing, so the lookup by class name then ends in false.
        if (type && known.overlay && known.overlay->Type().IsA(*type)) return known.overlay.Get();
    }
    return nullptr;
}

bool OverlayManager::IsOverlayActiveAndEnabled(std::string_view className) {
    const BaseOverlay* const overlay = GetOverlay(engine::TypeRegistry::Find(className));
    return overlay && overlay->IsActiveAndEnabled();
}
