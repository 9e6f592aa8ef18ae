#pragma once

// What developers see over the game: errors, counters, alerts.
class Overlays {
public:
    static void Register();  // names their classes
    static void Start();     // before the application's first frame
};
