#pragma once

#include <string>
#include <vector>

#include "engine/canvas/image.h"
#include "engine/shown/models/renderer.h"

// Components that move one value of a material. Each writes a copy that its renderer or graphic has to itself.

// Hands a number that clips move to the image's material.
class ApplySheen : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ApplySheen>& type);

    void OnCreated() override { OnUpdate(); }
    void OnUpdate() override;

private:
    engine::Ref<engine::Image> m_image;
    float m_sheenTimer = 0;
};

// Runs the lines and the band of the shader "Scanlines", also while the game is paused.
class ScanlineController : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ScanlineController>& type);

    void OnUpdate() override;

private:
    engine::Ref<engine::Image> m_scanlineImage;
    engine::Ref<engine::Material> m_scanlineMaterial;  // without an image: this asset itself
    float m_scanlineScrollRate = 0;
    float m_scanlineVScale = 1;
    float m_pulseScrollRate = 0;
    float m_pulseVScale = 1;

    float m_scanlineScroll = 0;
    float m_pulseScroll = 0;
};

// Clocks for a shader that begin again before they lose precision.
class MaterialTimingController : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<MaterialTimingController>& type);

    enum class WrapMode { One, TwoPi };
    struct Mapping {
        static void Describe(engine::TypeBuilder<Mapping>& type);

        std::string m_targetName = "_TimeX";
        float m_speedMultiplier = 1;
        WrapMode m_wrapMode = WrapMode::One;
    };

    void OnLateUpdate() override;

private:
    std::vector<Mapping> m_mappings;
};
const engine::EnumTable& EnumTableOf(MaterialTimingController::WrapMode);

// Moves the main texture over the model beside it.
class UVScroll : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UVScroll>& type);

    void OnCreated() override;
    void OnUpdate() override;

private:
    engine::Vec2 m_scrollAxis;
    float m_scrollSpeed = 0;

    engine::Vec2 m_offset;
};

// Moves a number from its start towards its end, each time it is enabled. The last frame within its time is the last
// that it writes.
class ShaderAttributeTween : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ShaderAttributeTween>& type);

    void OnEnabled() override;
    void OnUpdate() override;

    float StartValue = 0;
    float EndValue = 0;

private:
    void Write(float value) const;

    std::string m_attributeName;
    float m_duration = 2;  // seconds
    float m_delay = 0;
    engine::Ref<engine::Renderer> m_renderer;

    float m_timer = 0;
};

// Colours for one renderer, without a material of its own.
class SetMaterialPropertyBlock : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<SetMaterialPropertyBlock>& type);

    struct ColorPropertyBlock {
        static void Describe(engine::TypeBuilder<ColorPropertyBlock>& type);

        std::string propertyName;
        engine::Color propertyColor;
    };

    void OnEnabled() override;

private:
    engine::Ref<engine::Renderer> m_renderer;
    std::vector<ColorPropertyBlock> m_colorProperties;
};

// Changes the assets themselves, for all who use them.
class ForceSetRenderQueue : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ForceSetRenderQueue>& type);

    void OnCreated() override;

private:
    std::vector<engine::Ref<engine::Material>> m_materials;
    int m_renderQueue = 2000;
};
