/*
 * Holds a texture's pixels, which come from content, from code, from encoded bytes or from the
 * draw function of a picture file. OwnPixels calls that function when pixels are first needed, and
 * DrawnPixels may keep a second, larger set for drawing. SetPixels goes through BeginWriting,
 * which gives up the larger set, and then raises m_version so that others can notice the change.
 */
#include "engine/shown/pictures/texture.h"

#include <algorithm>

#include "engine/base/process_state.h"
#include "engine/device/device.h"
#include "engine/shown/new_asset.h"
#include "engine/shown/pictures/picture_file.h"

namespace engine {

void Texture::Describe(TypeBuilder<Texture>& type) {
    type.Class<Asset>("Texture");
    type.Field("width", &Texture::m_width);
    type.Field("height", &Texture::m_height);
    type.Field("readable", &Texture::m_readable);
    type.Field("pixels", &Texture::m_pixels);
    type.AfterLoad(&Texture::FillMissingPixels);
}

Texture& Texture::New(int width, int height) {
    Texture& texture = NewAsset<Texture>();
    texture.m_width = width;
    texture.m_height = height;
    texture.m_readable = true;
    texture.FillMissingPixels();
    return texture;
}

Texture* Texture::FromBytes(std::string_view bytes) {
    std::optional<Picture> picture = Picture::Decode(bytes);
    if (!picture) return nullptr;
    picture->SpreadColors();
    Texture& texture = New(picture->width, picture->height);
    texture.m_pixels = std::move(picture->pixels);
    return &texture;
}

std::unique_ptr<Texture> Texture::FromSource(PictureSource source) {
    std::unique_ptr<Texture> texture(static_cast<Texture*>(TypeInfo::Of<Texture>().Create().release()));
    texture->m_width = source.width;
    texture->m_height = source.height;
    texture->m_readable = source.readable;
    texture->m_drawnScale = source.drawnScale;
    texture->m_draw = std::move(source.draw);
    return texture;
}

std::vector<Color32>& Texture::OwnPixels() const {
    // No pixels but a draw function means that they are not made yet. Scale 1 gives one pixel for
    // each unit of the size.
    if (m_pixels.empty() && m_draw) m_pixels = m_draw(1).pixels;
    return m_pixels;
}

// A small screen would never show the largest size, which takes four times as long to make and as much to keep.
int Texture::DrawnScale() const {
    constexpr int c_smallScreen = 720;
    // On a small screen 4 becomes 2 and 2 becomes 1; 1 would become 0 and is held at 1.
    return Device::Current().screenHeight <= c_smallScreen ? std::max(m_drawnScale / 2, 1) : m_drawnScale;
}

// The span points into this texture's own vectors, so it is good only until they are written,
// remade or unloaded.
Texture::Drawn Texture::DrawnPixels() const {
    const int scale = DrawnScale();
    if (scale == 1) return {m_width, m_height, OwnPixels()};
    // The width shows whether the scale has changed: 100 units kept at 400 pixels are drawn anew
    // once 200 are wanted. A scale above 1 comes only from FromSource, together with m_draw.
    if (m_enlarged.pixels.empty() || m_enlarged.width != m_width * scale) m_enlarged = m_draw(scale);
    return {m_enlarged.width, m_enlarged.height, m_enlarged.pixels};
}

// The check comes first, so a refused write changes nothing. The old pixels are made so that
// SetPixels can compare their number, and with scale 1 DrawnPixels shows what was written instead
// of the enlarged drawing.
void Texture::BeginWriting() {
    RequireReadable();
    OwnPixels();
    m_drawnScale = 1;
    m_enlarged = {};
}

Texture& Texture::Black() {
    // A type of its own gives this texture its own place in the process state.
    struct Made {
        Ref<Texture> black;
    };
    Ref<Texture>& black = ProcessState<Made>().black;
    if (black) return *black;
    black = New(1, 1);
    black->SetPixels({{0, 0, 0, 255}});
    return *black;
}

void Texture::SetSizeWithoutPixels(int width, int height) {
    m_width = std::max(width, 1);
    m_height = std::max(height, 1);
}

void Texture::SetPicture(int width, int height, std::vector<Color32> pixels) {
    SetSizeWithoutPixels(width, height);
    m_pixels = std::move(pixels);
    // Cuts or fills up the pixels, so a list of the wrong length still ends up matching the size.
    FillMissingPixels();
    ++m_version;
}

void Texture::FillMissingPixels() {
    m_width = std::max(m_width, 1);
    m_height = std::max(m_height, 1);
    m_pixels.resize(static_cast<std::size_t>(m_width) * static_cast<std::size_t>(m_height));
}

void Texture::RequireReadable() const {
    if (!m_readable) throw Error("the texture \"" + Name() + "\" is not readable");
}

const std::vector<Color32>& Texture::Pixels() const {
    RequireReadable();
    return OwnPixels();
}

void Texture::SetPixels(std::vector<Color32> pixels) {
    BeginWriting();
    if (pixels.size() != m_pixels.size()) throw Error("the texture \"" + Name() + "\" has another number of pixels");
    m_pixels = std::move(pixels);
    ++m_version;
}

void Texture::UnloadPixels() {
    // Without a draw function they could not be made again, so they stay.
    if (!m_draw) return;
    // Assigning a new vector lets go of the memory, which clear() would keep.
    m_pixels = std::vector<Color32>();
    m_enlarged = Picture();
}

Texture& Texture::CopyReadable() const {
    Texture& copy = New(m_width, m_height);
    copy.SetName(Name());
    // Goes around the check for readable. The copy has no draw function, so it is drawn at scale
    // 1.
    copy.m_pixels = OwnPixels();
    return copy;
}

}  // namespace engine
