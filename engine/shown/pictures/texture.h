#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "engine/content/content.h"
#include "engine/shown/pictures/picture.h"

namespace engine {

struct PictureSource;

// A picture on the graphics device. Only a readable one keeps its pixels where code can get at them.
class Texture : public Asset {
public:
    static void Describe(TypeBuilder<Texture>& type);
    static Texture& New(int width, int height);         // readable, white
    static Texture* FromBytes(std::string_view bytes);  // a readable one from a PNG or JPEG; none: see Picture::Decode
    static std::unique_ptr<Texture> FromSource(PictureSource source);  // its pixels are made when first needed
    static Texture& Black();

    int Width() const { return m_width; }
    int Height() const { return m_height; }
    bool IsReadable() const { return m_readable; }

    // For who draws it, readable or not. A drawing has more pixels than its size says.
    struct Drawn {
        int width, height;
        std::span<const Color32> pixels;
    };
    Drawn DrawnPixels() const;
    int DrawnScale() const;  // for the present screen

    // Rows from the bottom up. Raise an error for a texture that can't be read.
    const std::vector<Color32>& Pixels() const;
    void SetPixels(std::vector<Color32> pixels);         // as many as there are
    std::uint64_t Version() const { return m_version; }  // changes with the pixels

    void UnloadPixels();  // of a file: they are made again when next needed

    // A new readable texture with the same pixels, whether or not this one can be read.
    Texture& CopyReadable() const;

protected:
    void SetSizeWithoutPixels(int width, int height);
    void MarkWritten() { ++m_version; }
    void SetPicture(int width, int height, std::vector<Color32> pixels);  // for kinds that paint themselves

private:
    void FillMissingPixels();
    void RequireReadable() const;
    std::vector<Color32>& OwnPixels() const;
    void BeginWriting();

    int m_width = 1;
    int m_height = 1;
    bool m_readable = false;
    mutable std::vector<Color32> m_pixels;
    std::function<Picture(int scale)> m_draw;  // of a file, until code writes pixels
    int m_drawnScale = 1;
    mutable Picture m_enlarged;
    std::uint64_t m_version = 0;
};

}  // namespace engine
