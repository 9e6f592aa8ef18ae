#pragma once

#include <string>

#include "game/core/services/installed.h"
#include "game/player/catalogue/deck_data.h"

// The signed-in player, as far as a match reads it.
class LocalProfile : public QM::Installed<LocalProfile> {
public:
    virtual ~LocalProfile() = default;

    virtual std::string DisplayName() const { return "Player"; }
    virtual std::string GuildName() const { return {}; }
    virtual std::string GuildEmblem() const { return {}; }
    virtual int Level() const { return 1; }
    virtual int RankPoints() const { return 0; }
    virtual int Tier() const { return 1; }
    virtual int PendingTierChange() const { return 0; }  // a part of the tier that is still to be shown
    virtual int MatchesPlayed() const { return 0; }
    virtual const DeckData* EquippedDeck() const { return nullptr; }
    virtual const DeckData* DeckAtIndex(int /*index*/) const { return EquippedDeck(); }
    virtual void MarkAllCardsInDeckAsSeen() {}
    virtual void ClearLastMatchRewards() {}
    virtual int MaxEquippedDecks() const { return 1; }
    virtual void SetPendingVisibleRankPointChange(int /*change*/) {}  // to be shown in the front end
};
