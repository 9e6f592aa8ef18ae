#pragma once

#include <functional>
#include <string>

#include "services/device_end.h"

namespace services {

// A network of films that a player can watch. No desktop has one.
class Adverts : public DeviceEnd<Adverts> {
public:
    enum class Result { Failed, Skipped, Finished };
    virtual ~Adverts() = default;

    virtual bool IsSupported() const { return false; }
    virtual void Initialise(const std::string& /*gameId*/, bool /*testMode*/) {}
    virtual bool IsReady(const std::string& /*placementId*/) const { return false; }
    // False when it has nothing to show: nobody is called then. Else the answer comes in a later frame.
    virtual bool Show(const std::string& /*placementId*/, const std::string& /*playerId*/,
                      std::function<void(Result)> /*closed*/) {
        return false;
    }
};

}  // namespace services
