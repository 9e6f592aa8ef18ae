#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/core/components/cached_component.h"
#include "game/ui/tweens/tweenable.h"

// The tweens that one kind of transition plays.
struct ScreenTweenersGroup {
    static void Describe(engine::TypeBuilder<ScreenTweenersGroup>& type);

    void Reset() const;

    std::string ID;
    std::vector<engine::Ref<Tweenable_Base>> Tweeners;
};

// Base of screens and overlays: comes in by playing one of its groups of tweens, and goes by playing it backwards.
class BaseUI : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<BaseUI>& type);

    virtual bool IsTweening() const;
    virtual void TweenIn(std::string_view tweenerGroupId, bool immediate);
    virtual void TweenOut(std::string_view tweenerGroupId, bool immediate);  // without groups: deactivates at once

    const std::vector<ScreenTweenersGroup>& TweenerGroups() const { return m_tweenerGroups; }
    int GetTweenerGroupIdx(std::string_view id) const;      // the first for no id, the last for an unknown one
    int GetTweenerGroupIdxByID(std::string_view id) const;  // -1 for an unknown one

    void OnCreated() override { PreCache(); }

private:
    void PlayActiveGroup(bool forwards, bool immediate);

    std::vector<ScreenTweenersGroup> m_tweenerGroups;
    int m_activeTweenerGroupIdx = 0;
};
