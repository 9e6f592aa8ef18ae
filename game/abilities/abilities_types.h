#pragma once

// Names the classes of abilities, spells and status effects, and those of all lower folders, for content and code that
// looks for them; gives units their status effects.
void RegisterAbilitiesTypes();
