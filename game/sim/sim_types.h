#pragma once

// Names the classes of the lockstep simulation, and those of all lower folders, for content and code that looks for them.
void RegisterSimTypes();
