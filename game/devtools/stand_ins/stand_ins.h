#pragma once

// What a desktop lacks, as something that a developer can see and answer.
class StandIns {
public:
    static void Register();  // names their classes
    static void HandIn();    // before the application's first frame
};
