#pragma once

#include <string>
#include <vector>

#include "engine/canvas/canvas_group.h"
#include "engine/objects/component.h"
#include "game/platform/deep_links.h"
#include "game/ui/tweens/tweener_group.h"

// One thing that the player could do now.
class ActivityFeedEntry : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ActivityFeedEntry>& type);

    virtual bool CanShow() { return true; }  // asked in every frame: it makes no text and looks up no name
    virtual void Show(bool immediate);
    virtual void Hide(bool immediate);
    virtual void OnPressed() = 0;

    void OnUpdate() override;

private:
    engine::Ref<TweenerGroup> m_tweenerGroup;
    engine::Ref<engine::CanvasGroup> m_canvasGroup;
};

// Shows one entry at a time, each for some seconds.
class ActivityFeed : public engine::Component, public PinnableFeed {
public:
    static void Describe(engine::TypeBuilder<ActivityFeed>& type);

    static constexpr const char* c_invitePlayersId = "InvitePlayers";  // the only one that can be pinned

    void SetFixedEntry(const std::string& entryId) override;
    void ReleaseFixedEntry() override;

    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override;

private:
    static constexpr int c_none = -1;

    int NextAvailableIndex(int start) const;
    ActivityFeedEntry* Current() const;
    void ChangeTo(int index);

    std::vector<engine::Ref<ActivityFeedEntry>> m_entries;  // the most important first
    float m_cycleTime = 5;                                  // seconds

    int m_currentIndex = c_none;
    float m_timeElapsed = 0;
    bool m_fixedEntry = false;
};
