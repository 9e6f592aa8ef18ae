#pragma once

// Names the classes of units and combat, for content and code that looks for them.
void RegisterUnitsTypes();
