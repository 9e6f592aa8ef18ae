#pragma once

#include <string>

#include "engine/shown/pictures/picture.h"
#include "engine/shown/pictures/texture.h"

// What is done to a picture before a player keeps it.
namespace engine {

Picture PictureOf(const Texture& texture);                                    // as it is drawn, readable or not
Picture PartOf(const Picture& picture, int x, int y, int width, int height);  // from the bottom left corner
Picture TurnedByQuarter(const Picture& picture, bool clockwise);
// Lays the stamp over it, with its lower left corner there. What would lie outside is left out.
void Stamp(Picture& picture, const Picture& stamp, int x, int y);

std::string ToJpeg(const Picture& picture);  // raises an error

}  // namespace engine
