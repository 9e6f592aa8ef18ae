#include "engine/window/picture.h"

#include <png.h>

#include "engine/base/error.h"

namespace engine {

void Picture::SavePng(const std::filesystem::path& file) const {
    png_image header{};
    header.version = PNG_IMAGE_VERSION;
    header.width = static_cast<png_uint_32>(width);
    header.height = static_cast<png_uint_32>(height);
    header.format = PNG_FORMAT_RGBA;
    const int upwards = -width * 4;
    if (png_image_write_to_file(&header, file.c_str(), 0, pixels.data(), upwards, nullptr)) return;
    throw Error(file.string() + ": " + header.message);
}

}  // namespace engine
