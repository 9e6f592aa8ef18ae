#pragma once

#include "game/devtools/dev_tools.h"
#include "tests/game/client/frontend/front_end_client.h"

// The whole client with the developers' tools, as a development build starts it. No other test has them.
class DevelopersClient : public FrontEndClient {
protected:
    DevelopersClient() {
        beforeApplication = DevTools::Register;
        beforeFirstFrame = [] { DevTools::Start(); };
    }
};
