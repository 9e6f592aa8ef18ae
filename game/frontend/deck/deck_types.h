#pragma once

// Names the cards' views, the deck page's parts and the details screen for content.
void AddCardsAndDeckTypes();
