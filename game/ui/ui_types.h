#pragma once

// Names the classes of the UI framework, and those of the folders below it.
void RegisterUITypes();
