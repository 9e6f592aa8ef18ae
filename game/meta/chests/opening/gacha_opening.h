#pragma once

#include <string>

#include "engine/types/enum_table.h"
#include "engine/types/type_info.h"

// What those who accompany the opening of a chest know of it.

// A step of the reveal.
enum class GachaRewardStepType { Intro = 0, Currency = 1, Unit = 4, NewUnit = 5, None = 6 };

inline const engine::EnumTable& EnumTableOf(GachaRewardStepType) {
    static constexpr engine::EnumMember members[] = {
        {"Intro", 0}, {"Currency", 1}, {"Unit", 4}, {"NewUnit", 5}, {"None", 6}};
    static constexpr engine::EnumTable table{"GachaTapSequence.RewardType", members};
    return table;
}

enum class GachaOpeningStyle { Comets, Chest };

inline const engine::EnumTable& EnumTableOf(GachaOpeningStyle) {
    static constexpr engine::EnumMember members[] = {{"Comets", 0}, {"Chest", 1}};
    static constexpr engine::EnumTable table{"Comet3DSceneController.OpeningStyle", members};
    return table;
}

// How one kind of chest opens.
struct Gacha3DOpeningSetup {
    static void Describe(engine::TypeBuilder<Gacha3DOpeningSetup>& type) {
        type.Record("Comet3DSceneController.Gacha3DOpeningSetup");
        ENGINE_FIELDS(OpeningStyle, AssetName, OpeningWait, UsesGachaChestAudioComponent);
    }

    GachaOpeningStyle OpeningStyle = GachaOpeningStyle::Comets;
    std::string AssetName;  // of the model, in the bundle "ui/gacha_boxes"
    float OpeningWait = 2;  // seconds until the first reward
    bool UsesGachaChestAudioComponent = false;
};
