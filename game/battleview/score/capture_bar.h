#pragma once

#include <vector>

#include "engine/canvas/image.h"
#include "engine/objects/component.h"
#include "game/battleview/hand/card.h"
#include "game/match/players/player.h"

class HUDCaptureBarSegment : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDCaptureBarSegment>& type);

    enum class State { Empty, Filled, Hidden };

    void SetState(State state);

private:
    engine::Ref<engine::Image> m_empty;
    engine::Ref<engine::Image> m_filled;
};

// How many of a side's units have crossed the gate: a segment for each that is needed, filled from the last.
class HUDCaptureBar : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDCaptureBar>& type);

    enum class Player { Local, Remote };
    friend const engine::EnumTable& EnumTableOf(Player);

    void OnUpdate() override;

private:
    Player m_player = Player::Local;
    std::vector<engine::Ref<HUDCaptureBarSegment>> m_segments;
};
