#pragma once

// Names the classes of the simulation's core and of the grids under it, for content and code that looks for them.
void RegisterSimTypes();
