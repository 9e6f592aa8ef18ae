#pragma once

#include "engine/fixed/random.h"

namespace QM {

// One generator for all that the players of a match need not agree on: looks, sounds, cameras, the computer opponent.
// Its numbers differ from run to run; a test that needs the same ones seeds it.
Random& PresentationRandom();

}  // namespace QM
