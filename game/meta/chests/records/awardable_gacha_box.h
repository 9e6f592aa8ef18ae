#pragma once

#include <string>
#include <utility>

#include "game/meta/chests/records/gacha_definition.h"

// A chest that is about to be opened in front of the player.
struct AwardableGachaBox {
    AwardableGachaBox() = default;
    AwardableGachaBox(std::string boxType, GachaVisualType visualType, ::GachaAwarded awarded,
                      bool alreadyInClientInventory)
        : GachaBoxType(std::move(boxType)),
          GachaVisualBoxType(visualType),
          GachaAwarded(std::move(awarded)),
          AlreadyInClientInventory(alreadyInClientInventory) {}
    // Without a visual id the kind's own name says how it looks.
    AwardableGachaBox(const std::string& boxType, const std::string& visualId, ::GachaAwarded awarded,
                      bool alreadyInClientInventory)
        : AwardableGachaBox(boxType,
                            GachaVisualTypeParser::TryParseGachaVisualTypeString(visualId.empty() ? boxType : visualId,
                                                                                 GachaVisualType::Unknown),
                            std::move(awarded), alreadyInClientInventory) {}

    std::string GachaBoxType;
    GachaVisualType GachaVisualBoxType = GachaVisualType::Unknown;
    ::GachaAwarded GachaAwarded;
    bool AlreadyInClientInventory = false;  // balances and cards hold the contents already
};
