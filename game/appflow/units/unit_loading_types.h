#pragma once

// Names the classes of this folder and of the downloads below it, and makes the UnitLoader that of every match.
void RegisterUnitLoadingTypes();
