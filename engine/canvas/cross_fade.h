#pragma once

#include "engine/canvas/graphic.h"
#include "engine/time/routine.h"

namespace engine {

void SetAlpha(Graphic& graphic, float alpha);
// Takes the alpha of its colour there, in real time. Whoever starts the routine stops it before starting another.
Routine CrossFadeAlpha(Ref<Graphic> graphic, float alpha, float seconds);

}  // namespace engine
