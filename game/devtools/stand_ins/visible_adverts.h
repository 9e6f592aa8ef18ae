#pragma once

#include "services/adverts.h"

// In the place of an advert, a card counts three seconds.
class VisibleAdverts : public services::Adverts {
public:
    bool IsSupported() const override { return true; }
    bool IsReady(const std::string& /*placementId*/) const override { return true; }
    bool Show(const std::string& placementId, const std::string& playerId, std::function<void(Result)> closed) override;
};
