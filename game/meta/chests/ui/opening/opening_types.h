#pragma once

// The classes of the chest screen that content can name.
void RegisterChestOpeningTypes();
