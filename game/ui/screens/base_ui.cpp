#include "game/ui/screens/base_ui.h"

#include <algorithm>

#include "engine/objects/scene_object.h"

void ScreenTweenersGroup::Describe(engine::TypeBuilder<ScreenTweenersGroup>& type) {
    type.Record("ScreenTweenersGroup");
    ENGINE_FIELDS(ID, Tweeners);
}

void ScreenTweenersGroup::Reset() const {
    for (const engine::Ref<Tweenable_Base>& tween : Tweeners) {
        if (tween) tween->Reset();
    }
}

void BaseUI::Describe(engine::TypeBuilder<BaseUI>& type) {
    type.Class<QM::CachedComponent>("BaseUI");
    ENGINE_FIELDS(m_tweenerGroups);
}

int BaseUI::GetTweenerGroupIdxByID(std::string_view id) const {
    const auto found = std::ranges::find(m_tweenerGroups, id, &ScreenTweenersGroup::ID);
    return found == m_tweenerGroups.end() ? -1 : static_cast<int>(found - m_tweenerGroups.begin());
}

int BaseUI::GetTweenerGroupIdx(std::string_view id) const {
    if (m_tweenerGroups.empty()) return -1;
    if (id.empty()) return 0;
    const int named = GetTweenerGroupIdxByID(id);
    return named >= 0 ? named : static_cast<int>(m_tweenerGroups.size()) - 1;
}

bool BaseUI::IsTweening() const {
    if (m_tweenerGroups.empty()) return false;
    return std::ranges::any_of(m_tweenerGroups[m_activeTweenerGroupIdx].Tweeners,
                               [](const engine::Ref<Tweenable_Base>& tween) { return tween && tween->IsTweening(); });
}

void BaseUI::TweenIn(std::string_view tweenerGroupId, bool immediate) {
    m_activeTweenerGroupIdx = GetTweenerGroupIdx(tweenerGroupId);
    sceneObject().SetActive(true);
    if (m_tweenerGroups.empty()) return;
    // The others first: a tween may belong to several groups.
    for (const ScreenTweenersGroup& group : m_tweenerGroups) {
        if (&group != &m_tweenerGroups[m_activeTweenerGroupIdx]) group.Reset();
    }
    PlayActiveGroup(true, immediate);
}

void BaseUI::TweenOut(std::string_view tweenerGroupId, bool immediate) {
    m_activeTweenerGroupIdx = GetTweenerGroupIdx(tweenerGroupId);
    if (m_tweenerGroups.empty()) return sceneObject().SetActive(false);
    PlayActiveGroup(false, immediate);
}

void BaseUI::PlayActiveGroup(bool forwards, bool immediate) {
    for (const engine::Ref<Tweenable_Base>& tween : m_tweenerGroups[m_activeTweenerGroupIdx].Tweeners) {
        if (tween) tween->PlayOrSkip(forwards, immediate);
    }
}
