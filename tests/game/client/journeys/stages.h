#pragma once

#include "tests/game/client/application/real_client.h"

// Where players stand, from learner to league.
enum class Stage { Learner, Beginner, Events, Guild, League };
constexpr Stage c_stages[] = {Stage::Learner, Stage::Beginner, Stage::Events, Stage::Guild, Stage::League};

// Starts the client and leads a new player there: the learner into the first lesson, all others home.
void BeginAt(Stage stage, RealClient& client);
