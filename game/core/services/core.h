#pragma once

#include <functional>

namespace QM {

// What the start of the framework brings up in folders above it, in this order. Each does nothing until it is there.
struct CoreServices {
    std::function<void()> initOnScreenDebug;
    std::function<void()> initScreenFade;
    std::function<void()> initNotifications;
};

// Brings the framework's process-wide services up. Whoever comes first does the work; further calls change nothing.
class Core {
public:
    static void Init();
    static CoreServices& Services();
};

}  // namespace QM
