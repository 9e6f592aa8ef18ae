#pragma once

#include "engine/types/enum_table.h"
#include "game/core/messages/messaging.h"

// What the opening of a chest tells those who accompany it.

class UnitContainerFrontEnd;

struct GachaTapSequence {
    enum class RewardType { Intro = 0, Currency = 1, Unit = 4, NewUnit = 5, None = 6 };  // of one step
};

inline const engine::EnumTable& EnumTableOf(GachaTapSequence::RewardType) {
    static constexpr engine::EnumMember members[] = {
        {"Intro", 0}, {"Currency", 1}, {"Unit", 4}, {"NewUnit", 5}, {"None", 6}};
    static constexpr engine::EnumTable table{"GachaTapSequence.RewardType", members};
    return table;
}

// How one kind of chest opens.
struct Gacha3DOpeningSetup {
    float OpeningWait = 0;  // seconds until it is ready to be tapped
};

namespace Messages {
inline constexpr QM::Message<const Gacha3DOpeningSetup*> OnGachaSequenceStarted{"OnGachaSequenceStarted"};
inline constexpr QM::Message<> OnGachaSequenceEnded{"OnGachaSequenceEnded"};
inline constexpr QM::Message<UnitContainerFrontEnd*> OnCharacterStageLoaded{"OnCharacterStageLoaded"};
}  // namespace Messages
