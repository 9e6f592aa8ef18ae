#pragma once

// Names the classes of the HUD and of the results for content.
void RegisterHUDTypes();
