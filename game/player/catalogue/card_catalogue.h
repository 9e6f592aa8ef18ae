#pragma once

#include <string>

#include "game/core/services/installed.h"

class UnitDefinition;

// All cards of the game, inside a match or not. Whoever holds their definitions hands it in.
class CardCatalogue : public QM::Installed<CardCatalogue> {
public:
    virtual ~CardCatalogue() = default;

    virtual const UnitDefinition* FindDefinition(const std::string& /*unitId*/) const { return nullptr; }
};
