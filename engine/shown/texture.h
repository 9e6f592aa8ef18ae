#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/content/content.h"

namespace engine {

// A picture on the graphics device. Only a readable one keeps its pixels where code can get at them.
class Texture : public Asset {
public:
    static void Describe(TypeBuilder<Texture>& type);
    static Texture& New(int width, int height);  // readable, white

    int Width() const { return m_width; }
    int Height() const { return m_height; }
    bool IsReadable() const { return m_readable; }
    const Color32* DrawnPixels() const { return m_pixels.data(); }  // for who draws it, readable or not

    // Rows from the bottom up. Raise an error for a texture that can't be read.
    const std::vector<Color32>& Pixels() const;
    void SetPixels(std::vector<Color32> pixels);  // as many as there are
    void SetPart(int x, int y, int width, std::span<const Color32> pixels);  // whole rows of that width
    std::uint64_t Version() const { return m_version; }                      // changes with the pixels

    // A new readable texture with the same pixels, whether or not this one can be read.
    Texture& CopyReadable() const;

private:
    void FillMissingPixels();
    void RequireReadable() const;

    int m_width = 1;
    int m_height = 1;
    bool m_readable = false;
    std::vector<Color32> m_pixels;
    std::uint64_t m_version = 0;
};

}  // namespace engine
