#pragma once

// Names the classes of units and combat, and those of all lower folders, for content and code that looks for them.
void RegisterUnitsTypes();
