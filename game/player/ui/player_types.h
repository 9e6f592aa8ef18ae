#pragma once

// Names the classes that show the player's cards, balances and levels, and those of the model.
void RegisterPlayerTypes();
