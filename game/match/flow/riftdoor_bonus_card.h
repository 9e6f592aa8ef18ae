#pragma once

#include <string>

// A card that capturing the gate can award.
struct RiftdoorBonusCard {
    std::string m_unitId;
    int m_level = 1;
};
