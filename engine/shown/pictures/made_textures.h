#pragma once

#include "engine/shown/pictures/texture_3d.h"
#include "engine/types/gradient.h"

// Textures that content describes by a few numbers.
namespace engine {

// From left to right; a round one from the middle to the middles of its edges.
class GradientTexture : public Texture {
public:
    static void Describe(TypeBuilder<GradientTexture>& type);

private:
    void Paint();

    std::vector<Gradient::Key> m_keys;
    bool m_round = false;
    int m_size = 64;
};

// Grey clouds that repeat without a seam, with as many pixels of each brightness as of any other.
class NoiseTexture : public Texture {
public:
    static void Describe(TypeBuilder<NoiseTexture>& type);

private:
    void Paint();

    int m_size = 64;
    int m_clouds = 4;  // across
};

// For each colour the one that takes its place. As it comes, it changes none.
class ColorLookUp : public Texture3D {
public:
    static void Describe(TypeBuilder<ColorLookUp>& type);

private:
    void Paint();
    Color Graded(Vec3 color) const;

    float m_contrast = 1;
    float m_saturation = 1;
    Color m_shadows{0, 0, 0, 1};  // what black becomes
    Color m_highlights;           // and white
};

}  // namespace engine
