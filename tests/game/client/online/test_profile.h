#pragma once

#include "game/online/providers/game_configuration_provider.h"
#include "tests/game/client/online/test_client.h"

// The signed-in player's deck and the server's revision of the cards, which is all that a match needs of the player.
class TestProfile : public LocalProfile, public ReceivedCatalogue {
public:
    void Fetch(TestClient& client) {
        m_deck.OnDeckUpdateReceived(*ToDataObject(client.Ask("Player_GetDecks").ScriptData()["decks"].At(0)));
        m_revision = static_cast<int>(client.Ask("GetUnitDefinitions").ScriptData()["versionRevision"].AsInt());
        if (!LocalProfile::IsHandedIn()) LocalProfile::Set(this);
        if (!ReceivedCatalogue::IsHandedIn()) ReceivedCatalogue::Set(this);
    }

    const DeckData* EquippedDeck() const override { return &m_deck; }
    bool GotUnitDefs() const override { return true; }
    int GetUnitDefinitionsVersionRevisionId() const override { return m_revision; }

private:
    DeckData m_deck;
    int m_revision = 0;
};
