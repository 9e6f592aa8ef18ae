/*
 * Adds detail coordinates to the image's mesh, but leaves an image without active sprite to the
 * base class.
 */
#include "game/ui/images/detail_image.h"

void DetailImage::Describe(engine::TypeBuilder<DetailImage>& type) {
    type.Class<engine::Image>("DetailImage");
}

void DetailImage::BuildMesh(engine::VertexStream& stream) {
    if (!ActiveSprite()) return Image::BuildMesh(stream);
    engine::BuildImageMesh(stream, Shape(), engine::DetailCoordinates::Yes);
}
