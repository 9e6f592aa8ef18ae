/*
 * Holds the settings that PostFXManager reads while it draws: switches, strengths, tints and
 * textures for each effect, with the two materials kept in an asset apart. The getters hand out
 * the values as they are, so limits are applied by the reader.
 */
#pragma once

#include "engine/shown/materials/material.h"
#include "engine/shown/pictures/texture_3d.h"

// What is done to a camera's picture.
class PostFXProfile : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<PostFXProfile>& type);

    bool BloomEnabled() const { return m_bloomEnabled; }
    float BloomDownscaleBoost() const { return m_bloomDownscaleBoost; }  // 1 keeps the brightness
    float BloomSampleSpreadMultiplier() const { return m_bloomSampleSpreadMultiplier; }
    engine::Color BloomTint() const { return m_bloomTint; }

    bool BlurEnabled() const { return m_blurEnabled; }
    bool BlurRadial() const { return m_blurRadial; }
    int BlurBufferCount() const { return m_blurBufferCount; }
    float BlurSampleSpreadMultiplier() const { return m_blurSampleSpreadMultiplier; }
    // Also dims bloom while blur is on: at 1, no bloom is left.
    float BlurStrength() const { return m_blurStrength; }
    engine::Color BlurTint() const { return m_blurTint; }

    engine::Texture* LUTTexture() const { return m_lutTexture.Get(); }
    // At 0 or below the grading is left out altogether.
    float LUTStrength() const { return m_lutStrength; }
    engine::Texture* VignetteTexture() const { return m_vignetteTexture.Get(); }
    float VignetteStrength() const { return m_vignetteStrength; }

    bool m_bloomEnabled = false;
    // Multiplied by 0.125 for the shader, so a profile with bloom has to raise it above 0.
    float m_bloomDownscaleBoost = 0;
    float m_bloomSampleSpreadMultiplier = 1;
    engine::Color m_bloomTint;
    bool m_blurEnabled = false;
    bool m_blurRadial = false;
    int m_blurBufferCount = 2;  // held to 2 to 4
    float m_blurSampleSpreadMultiplier = 1;
    float m_blurStrength = 1;
    engine::Color m_blurTint;
    engine::Ref<engine::Texture3D> m_lutTexture;
    float m_lutStrength = 1;
    engine::Ref<engine::Texture> m_vignetteTexture;
    float m_vignetteStrength = 1;
};

class PostFXSharedAssets : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<PostFXSharedAssets>& type);

    // Each manager works on copies of these, so its settings don't reach other cameras.
    engine::Ref<engine::Material> m_BloomBlurMaterial;
    engine::Ref<engine::Material> m_CompositingMaterial;
};
