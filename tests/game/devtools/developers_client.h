#pragma once

#include "engine/device/device.h"
#include "game/devtools/dev_tools.h"
#include "tests/game/client/frontend/front_end_client.h"

// The whole client with the developers' tools, as a development build starts it. No other test has them.
class DevelopersClient : public FrontEndClient {
protected:
    DevelopersClient() {
        beforeApplication = [] {
            engine::Device::Current().developmentBuild = true;  // also when the tests are no development build
            DevTools::Register();
        };
        beforeFirstFrame = [] { DevTools::Start(); };
    }
};
