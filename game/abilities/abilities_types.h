#pragma once

// Names the classes of abilities, spells and status effects, for content and code that looks for them, and gives units
// their status effects.
void RegisterAbilitiesTypes();
