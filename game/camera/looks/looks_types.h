#pragma once

// Names the classes by which units, the arena and the cameras' pictures look as they do.
void RegisterLooksTypes();
