#pragma once

// Names the cards' views, the deck page's parts, the details screen and the rewards for content.
void AddCardsAndDeckTypes();
