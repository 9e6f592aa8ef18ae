#pragma once

#include <string>

// Remembers for which version the player has been told what is new, and whether that is due now.
class WhatsNewManager {
public:
    static std::string TryGetSavedVersionNumber();  // empty: none
    static void SaveShownVersionNumber();

    static bool GetDisplayNewFeatures();
    static void EnableDisplayNewFeatures();
    static void ClearDisplayNewFeatures();
};
