#include "engine/shown/pictures/picture.h"

#define SDL_MAIN_HANDLED
#include <SDL_image.h>

#include <cstring>
#include <limits>
#include <memory>
#include <string>

#include "engine/base/error.h"
#include "engine/shown/pictures/picture_edits.h"

namespace engine {
namespace {

using SdlSurface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;
using SdlStream = std::unique_ptr<SDL_RWops, decltype(&SDL_RWclose)>;

constexpr std::string_view c_pngStart = "\x89PNG\r\n\x1a\n";
constexpr std::string_view c_jpegStart = "\xff\xd8";
constexpr std::string_view c_jpegEnd = "\xff\xd9";

std::uint32_t BigEndian(std::string_view bytes) {
    std::uint32_t number = 0;
    for (const char byte : bytes) number = number << 8 | static_cast<unsigned char>(byte);
    return number;
}

std::optional<Picture::Size> AllowedSize(std::uint32_t width, std::uint32_t height) {
    if (width == 0 || height == 0 || width > Picture::LargestSide || height > Picture::LargestSide) return std::nullopt;
    return Picture::Size{static_cast<int>(width), static_cast<int>(height)};
}

// Segment by segment, up to the one that begins the frame.
std::optional<Picture::Size> SizeOfJpeg(std::string_view bytes) {
    for (std::size_t at = c_jpegStart.size(); at + 9 <= bytes.size() && bytes[at] == '\xff';) {
        const auto marker = static_cast<unsigned char>(bytes[at + 1]);
        if (marker == 0xff) {
            ++at;  // padding
            continue;
        }
        // These have no length, and no place before the frame: they would let a decoder find another size than we do.
        if (marker < 0xc0 || (marker >= 0xd0 && marker <= 0xda)) return std::nullopt;
        if (marker <= 0xcf && marker != 0xc4 && marker != 0xc8 && marker != 0xcc) {
            // The decoder would make up the rest of one that is cut off.
            if (bytes.find(c_jpegEnd, at) == bytes.npos) return std::nullopt;
            return AllowedSize(BigEndian(bytes.substr(at + 7, 2)), BigEndian(bytes.substr(at + 5, 2)));
        }
        at += 2 + BigEndian(bytes.substr(at + 2, 2));
    }
    return std::nullopt;
}

SdlStream StreamOf(std::string_view bytes) {
    const bool fits = bytes.size() <= std::numeric_limits<int>::max();
    return {fits ? SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())) : nullptr, SDL_RWclose};
}

std::optional<Picture> TakeSurface(SDL_Surface* loaded) {
    SdlSurface rgba(loaded, SDL_FreeSurface);
    if (rgba && rgba->format->format != SDL_PIXELFORMAT_RGBA32)
        rgba.reset(SDL_ConvertSurfaceFormat(loaded, SDL_PIXELFORMAT_RGBA32, 0));
    if (!rgba) return std::nullopt;
    Picture picture{rgba->w, rgba->h, std::vector<Color32>(static_cast<std::size_t>(rgba->w) * rgba->h)};
    for (int row = 0; row < rgba->h; ++row) {
        const char* const from = static_cast<const char*>(rgba->pixels) + (rgba->h - 1 - row) * rgba->pitch;
        void* const to = &picture.pixels[static_cast<std::size_t>(row) * rgba->w];
        std::memcpy(to, from, sizeof(Color32) * rgba->w);
    }
    return picture;
}

SdlSurface SurfaceOf(const Picture& picture) {
    SdlSurface surface(SDL_CreateRGBSurfaceWithFormat(0, picture.width, picture.height, 32, SDL_PIXELFORMAT_RGBA32),
                       SDL_FreeSurface);
    for (int row = 0; surface && row < picture.height; ++row) {
        char* const to = static_cast<char*>(surface->pixels) + (picture.height - 1 - row) * surface->pitch;
        std::memcpy(to, &picture.pixels[static_cast<std::size_t>(row) * picture.width],
                    sizeof(Color32) * picture.width);
    }
    return surface;
}

}  // namespace

std::optional<Picture::Size> Picture::SizeOf(std::string_view bytes) {
    if (bytes.starts_with(c_jpegStart)) return SizeOfJpeg(bytes);
    if (!bytes.starts_with(c_pngStart) || bytes.size() < 24 || bytes.substr(12, 4) != "IHDR") return std::nullopt;
    return AllowedSize(BigEndian(bytes.substr(16, 4)), BigEndian(bytes.substr(20, 4)));
}

std::optional<Picture> Picture::Decode(std::string_view bytes) {
    if (!SizeOf(bytes)) return std::nullopt;
    const SdlStream stream = StreamOf(bytes);
    if (!stream) return std::nullopt;
    return TakeSurface(bytes.starts_with(c_pngStart) ? IMG_LoadPNG_RW(stream.get()) : IMG_LoadJPG_RW(stream.get()));
}

std::optional<Picture> Picture::DrawSvg(std::string_view text, Size size) {
    const SdlStream stream = StreamOf(text);
    return stream ? TakeSurface(IMG_LoadSizedSVG_RW(stream.get(), size.width, size.height)) : std::nullopt;
}

void Picture::SavePng(const std::filesystem::path& file) const {
    const SdlSurface surface = SurfaceOf(*this);
    if (!surface || IMG_SavePNG(surface.get(), file.c_str()) != 0) throw Error(file.string() + ": " + SDL_GetError());
}

std::string ToJpeg(const Picture& picture) {
    constexpr int c_quality = 92;
    const SdlSurface surface = SurfaceOf(picture);
    // Room for the worst that the format can make of it; the stream can't grow.
    std::string bytes(64 * 1024 + picture.pixels.size() * sizeof(Color32), '\0');
    const SdlStream stream(SDL_RWFromMem(bytes.data(), static_cast<int>(bytes.size())), SDL_RWclose);
    if (!surface || !stream || IMG_SaveJPG_RW(surface.get(), stream.get(), 0, c_quality) != 0)
        throw Error(std::string("a picture can't be written: ") + SDL_GetError());
    bytes.resize(static_cast<std::size_t>(SDL_RWtell(stream.get())));
    return bytes;
}

void Picture::SpreadColors() {
    constexpr int c_faintest = 8;  // fainter pixels have too few steps to tell their colour
    const int count = width * height;
    std::vector<std::uint8_t> colored(pixels.size());
    for (int i = 0; i < count; ++i) colored[i] = pixels[i].a >= c_faintest;
    std::vector<int> front;
    const auto spreadFrom = [&](int from) {
        const int x = from % width;
        for (const int to : {x > 0 ? from - 1 : -1, x + 1 < width ? from + 1 : -1, from - width, from + width}) {
            if (to < 0 || to >= count || colored[to]) continue;
            colored[to] = true;
            pixels[to] = {pixels[from].r, pixels[from].g, pixels[from].b, pixels[to].a};
            front.push_back(to);
        }
    };
    for (int i = 0; i < count; ++i) {
        if (pixels[i].a >= c_faintest) spreadFrom(i);
    }
    for (std::size_t next = 0; next < front.size(); ++next) spreadFrom(front[next]);
}

}  // namespace engine
