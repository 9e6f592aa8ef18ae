#pragma once

// The developers' tools. The game has them in development builds only; tests and benchmarks may have them in all.
class DevTools {
public:
    static void Register();  // names their classes and finds their content; before the content is opened
    static void Start(bool hasOwnServer = true);  // with the application, before its first frame
};
