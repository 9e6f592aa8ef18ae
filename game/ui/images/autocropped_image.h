#pragma once

#include <string>

#include "engine/canvas/image.h"

// Fills the raw image beside it with a picture of any shape, by cropping what doesn't fit.
class AutocroppedImage : public engine::CanvasComponent {
public:
    static void Describe(engine::TypeBuilder<AutocroppedImage>& type);

    enum class AtlasModes { Full, TopHalf, BottomHalf };  // which part of the texture is the picture
    friend const engine::EnumTable& EnumTableOf(AtlasModes);

    struct LayoutParams {
        static void Describe(engine::TypeBuilder<LayoutParams>& type);

        bool FlipX = false;
        bool FlipY = false;
        float V_Align = 0.5f;  // 0 shows the bottom, 1 the top
        float H_Align = 0.5f;
        float Zoom = 1;  // up to 5
    };

    engine::RawImage* RawImage() const { return GetComponent<engine::RawImage>(); }
    engine::Material* GetMaterial() const;
    void SetMaterial(engine::Ref<engine::Material> material);
    engine::Texture* GetTexture() const;  // the one that is shown

    // None, and what can't be loaded, leave the picture as it is.
    void AssignTexture(engine::Ref<engine::Texture> texture);
    void SetTexture(engine::Ref<engine::Texture> texture) { AssignTexture(texture); }
    void LoadAndAssignResource(const std::string& textureResourcePath, AtlasModes atlasMode, bool deferOneFrame);
    void LoadAndAssignFromAssetBundle_UNTESTED(const std::string& bundleName, const std::string& assetName,
                                               AtlasModes atlasMode, bool deferOneFrame);
    void ClearTexture(bool unloadResource);  // true gives back the pixels of a resource that was loaded here

    void SetAlignment(float h, float v);  // holds from the next crop on
    void SetLayoutParams(const LayoutParams& params);
    void SetZoom(float zoom);
    bool LayoutNeedsUpdating() const;
    void RefreshLayout(bool deferOneFrame);
    void ApplyTexture();  // a rectangle without area is tried again in the next few frames

    void OnEnabled() override;
    void OnStarted() override;
    void OnUpdate() override;
    void OnRectSizeChanged() override { RefreshLayout(false); }

private:
    static constexpr int c_maxAssignAttempts = 5;

    // All that a crop depends on, but for the alignment.
    struct Proportions {
        float container = 0;
        float texture = 0;
        float zoom = 1;
        bool operator==(const Proportions&) const = default;
    };

    void TakeLoaded(engine::Texture* texture, AtlasModes atlasMode, bool deferOneFrame);
    float HeightPart() const { return m_atlasMode == AtlasModes::Full ? 1 : 0.5f; }
    Proportions Measure() const;
    engine::Rect Crop(const Proportions& proportions) const;

    float m_vAlign = 0.5f;
    float m_hAlign = 0.5f;
    bool m_autoRefreshOnEnable = false;
    AtlasModes m_atlasMode = AtlasModes::Full;
    float m_zoom = 1;

    engine::Ref<engine::Texture> m_sourceTexture;
    bool m_textureLoadedFromResources = false;
    bool m_pendingRefresh = false;
    int m_assignTexCount = 0;
    Proportions m_lastUsed;
};
