/*
 * Builds a row of pips by cloning a template and lights the first few of them. SetupPips has to
 * run before SetVisiblePips, which works on the list it filled. Each pip remembers its own state,
 * so repeating a count changes nothing and plays no tweens.
 */
#include "game/widgets/display/bars/progress_pips.h"

#include <string>
#include <utility>

#include "engine/canvas/image.h"
#include "engine/objects/scene_object.h"
#include "game/core/utilities/extension_methods.h"
#include "game/ui/tweens/tweenable.h"
#include "game/ui/tweens/tweener_group.h"

void ProgressPip::Describe(engine::TypeBuilder<ProgressPip>& type) {
    type.Class<engine::Component>("ProgressPip");
}

void ProgressPip::SetVisibility(bool visible, bool tryDisplayTweenerGroupWhenShown) {
    // The remembered state starts empty and equals neither value, so the first call takes effect
    // even when it is false.
    if (std::exchange(m_currentVisibility, visible) == visible) return;
    if (auto* const image = GetComponent<engine::Image>()) QM::ExtensionMethods::SetAlpha(*image, visible ? 1 : 0);
    auto* const tweens = GetComponent<TweenerGroup>();
    if (tweens && visible && tryDisplayTweenerGroupWhenShown) tweens->Play(ITweenable::Direction::Forward);
}

void ProgressBarWithPips::Describe(engine::TypeBuilder<ProgressBarWithPips>& type) {
    type.Class<engine::Component>("ProgressBarWithPips");
    ENGINE_FIELDS(m_pipTemplate);
    type.Operation("SetupPips", &ProgressBarWithPips::SetupPips);
}

void ProgressBarWithPips::SetupPips(int pipCount) {
    engine::SceneObject* const row = m_pipTemplate->sceneObject().Parent();
    // The template shares the row with its copies. Switching it off first keeps it out of the
    // removal of active children below.
    m_pipTemplate->sceneObject().SetActive(false);
    QM::ExtensionMethods::DestroyActiveChildren(row);
    m_pips.clear();
    for (int i = 0; i < pipCount; ++i) {
        ProgressPip& pip = engine::Instantiate(*m_pipTemplate, row);
        pip.SetName("Pip-" + std::to_string(i));
        // A copy of the inactive template starts inactive too.
        pip.sceneObject().SetActive(true);
        m_pips.emplace_back(pip);
    }
}

void ProgressBarWithPips::SetVisiblePips(int visiblePipCount, bool playTweenerGroupsOnNewlyShownPips) {
    // With 5 pips and a count of 2, pips 0 and 1 are lit. A count above 5 lights them all, and
    // zero or less lights none.
    for (int i = 0; i < std::ssize(m_pips); ++i) {
        if (m_pips[i]) m_pips[i]->SetVisibility(i < visiblePipCount, playTweenerGroupsOnNewlyShownPips);
    }
}
