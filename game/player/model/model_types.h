#pragma once

// Names the classes of the player's model, and those of the catalogue.
void RegisterPlayerModelTypes();
