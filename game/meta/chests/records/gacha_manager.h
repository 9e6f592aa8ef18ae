#pragma once

#include <string>

#include "game/core/services/installed.h"

// The kinds of chest that there are. Until it is handed in, none is known.
class GachaManager : public QM::Installed<GachaManager> {
public:
    struct Definition {
        std::string visualDisplayId;
        std::string gachaBoxDisplayOverride;
    };

    virtual ~GachaManager() = default;

    virtual const Definition* GetDefinitionByType(const std::string& /*gachaBoxType*/) const { return nullptr; }
};
