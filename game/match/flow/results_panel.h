#pragma once

#include "game/match/flow/quit_type.h"

// Shows the results of a match and then asks the application for its next state.
class ResultsPanel {
public:
    virtual ~ResultsPanel() = default;
    virtual void StartGameResultsState(QuitType result) = 0;
};
