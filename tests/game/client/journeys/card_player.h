#pragma once

// A person in a battle who plays the cards as they come, with the finger of the `RealClient`: troops in front of the
// own tower, spells and heroes' abilities onto the enemy.
class CardPlayer {
public:
    // Drags a card that can be paid for into the arena, if there is one. Runs at least one frame.
    void TakeATurn();
    int CardsPlayed() const { return m_cardsPlayed; }

private:
    int m_tries = 0;
    int m_cardsPlayed = 0;
};
