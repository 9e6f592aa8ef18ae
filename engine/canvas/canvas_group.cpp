/*
 * Holds the alpha and the input switches for a part of the canvas and works out what nested groups
 * come to. A changed alpha, interactable or ignoring of parents is told to the whole tree below.
 * No sum is kept here: Over walks up the parents afresh at each call.
 */
#include "engine/canvas/canvas_group.h"

#include <algorithm>

namespace engine {

void CanvasGroup::Describe(TypeBuilder<CanvasGroup>& type) {
    type.Class<CanvasComponent>("CanvasGroup");
    type.Field("alpha", &CanvasGroup::m_alpha);
    type.Field("interactable", &CanvasGroup::m_interactable);
    type.Field("blocksRaycasts", &CanvasGroup::m_blocksRaycasts);
    type.Field("ignoreParentGroups", &CanvasGroup::m_ignoreParentGroups);
    type.Member("alpha", &CanvasGroup::Alpha, &CanvasGroup::SetAlpha);
    type.Member("interactable", &CanvasGroup::IsInteractable, &CanvasGroup::SetInteractable);
    type.Member("blocksRaycasts", &CanvasGroup::BlocksRaycasts, &CanvasGroup::SetBlocksRaycasts);
}

void CanvasGroup::SetAlpha(float alpha) {
    alpha = std::clamp(alpha, 0.0f, 1.0f);
    // Compared after clamping, so 1.5 set on a group already at 1 sends no notice.
    if (alpha == m_alpha) return;
    m_alpha = alpha;
    Changed();
}

void CanvasGroup::SetInteractable(bool interactable) {
    if (interactable == m_interactable) return;
    m_interactable = interactable;
    Changed();
}

void CanvasGroup::SetBlocksRaycasts(bool blocks) {
    m_blocksRaycasts = blocks;  // asked by each ray cast
}

void CanvasGroup::SetIgnoreParentGroups(bool ignores) {
    if (ignores == m_ignoreParentGroups) return;
    m_ignoreParentGroups = ignores;
    Changed();
}

CanvasGroup::Sum CanvasGroup::Over(const SceneObject& object) {
    Sum sum;
    for (const SceneObject* at = &object; at; at = at->Parent()) {
        const CanvasGroup* const group = at->GetComponent<CanvasGroup>();
        if (!group || !group->Enabled()) continue;
        // Groups of 0.5 and 0.4 above one another give 0.2; for the two switches a single false
        // decides.
        sum.alpha *= group->m_alpha;
        sum.interactable &= group->m_interactable;
        sum.blocksRaycasts &= group->m_blocksRaycasts;
        // Comes last, so the group that ignores its parents still counts itself.
        if (group->m_ignoreParentGroups) break;
    }
    return sum;
}

void CanvasGroup::Changed() {
    TellCanvasNotice(sceneObject(), &CanvasNotices::OnCanvasGroupsChanged, Reach::Tree);
}

}  // namespace engine
