#pragma once

// Whether the player has accepted the privacy terms. Nothing talks to an online service before that.
class Compliance {
public:
    static bool GDPRAccepted();
    static void SetGDPRAccepted(bool accepted);  // stored at once
};
