#pragma once

#include "engine/shown/pictures/picture.h"

// A figure cut out of two pictures of it, one before black and one before white.
engine::Picture CutOut(const engine::Picture& onBlack, const engine::Picture& onWhite);

// The figure with an outline and a rim of light, before a glow in that colour; an ability's has rays, too.
engine::Picture PaintPortrait(const engine::Picture& figure, engine::Color ground, bool withRays);

// So many times smaller, from the rows that begin at `bottom`.
engine::Picture Shrunk(const engine::Picture& picture, int times, int bottom, int height);

// Without the clear rows and columns around what it shows.
engine::Picture Trimmed(const engine::Picture& picture);
