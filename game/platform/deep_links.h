#pragma once

#include <string>

#include "engine/objects/object.h"
#include "game/core/services/installed.h"

// A row of entries that follow each other, where a link can hold one fast to speak of it.
class PinnableFeed {
public:
    virtual ~PinnableFeed() = default;

    virtual void SetFixedEntry(const std::string& entryId) = 0;  // "InvitePlayers"; nothing while another is pinned
    virtual void ReleaseFixedEntry() = 0;
};

// Leads the player to a place in the game, and points at what he looks for there. The id is a keyword, some with a
// second part: "Store/dailyDeals", "EditDeck/0", "UnitDetails/uFootman", "Carousel/DeckScreen". An unknown one does
// nothing.
class DeepLinks : public QM::Installed<DeepLinks> {
public:
    virtual ~DeepLinks() = default;

    // Title and text of the tooltip are text ids. It points at the object with the tag `locationId`, if there is one.
    virtual void JumpToDeepLinkWithID(const std::string& /*id*/, const std::string& /*title*/,
                                      const std::string& /*tooltip*/, const std::string& /*locationId*/,
                                      const std::string& /*iconId*/) {}
    virtual bool IsBusy() const { return false; }                        // on its way there
    virtual void SetActivityFeed(engine::Ref<PinnableFeed> /*feed*/) {}  // the one at home, each time it is enabled
};
