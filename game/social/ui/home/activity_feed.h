#pragma once

#include <string>

#include "engine/objects/component.h"
#include "game/platform/deep_links.h"

// One thing that the player could do now.
class ActivityFeedEntry : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ActivityFeedEntry>& type);

    virtual bool CanShow() { return true; }  // asked in every frame
    virtual void Show(bool immediate);
    virtual void Hide(bool immediate);
    virtual void OnPressed() = 0;
};

// Shows one entry at a time, each for some seconds.
class ActivityFeed : public engine::Component, public PinnableFeed {
public:
    static void Describe(engine::TypeBuilder<ActivityFeed>& type);

    static constexpr const char* c_invitePlayersId = "InvitePlayers";  // the only one that can be pinned

    void SetFixedEntry(const std::string& entryId) override;
    void ReleaseFixedEntry() override;
};
