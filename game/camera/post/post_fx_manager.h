#pragma once

#include <memory>

#include "engine/shown/pictures/render_texture.h"
#include "engine/shown/views/camera.h"
#include "engine/shown/views/camera_hooks.h"
#include "game/camera/post/post_fx_profile.h"

// Gives the picture of the camera beside it bloom, blur, a vignette and graded colours, as far as the graphics level
// allows. What later cameras draw stays as it is.
class PostFXManager : public engine::Component, public engine::CameraHooks {
public:
    static void Describe(engine::TypeBuilder<PostFXManager>& type);

    bool Enable() const { return m_enable; }
    void SetEnable(bool enable) { m_enable = enable; }
    void SwitchProfile(PostFXProfile* targetProfile, float blendDuration);  // fades the old out, then the new in
    void SetBlurOverride(float percent) { m_blurOverride = percent; }       // 0: as the profile says

    static void ToggleDebugging();  // shows which parts the effects reach

    float BlurOverride() const { return m_blurOverride; }
    PostFXProfile* Profile() const { return m_profile.Get(); }
    float MasterStrength() const { return m_masterStrength; }

    void OnEnabled() override { Init(); }
    void OnStarted() override { Init(); }
    void OnUpdate() override;
    void OnBeforeRender() override;
    void OnAfterRender() override;

    engine::Ref<PostFXSharedAssets> m_sharedAssets;

private:
    void Init();
    bool IsOn() const;
    bool HasVignette() const;
    bool Grades() const;
    bool ReadsPicture() const;
    void DrawVignetteAlone();
    bool CanBlur() const { return m_bloomBlurMaterial && m_compositingMaterial; }
    void Bloom();
    void Blur();
    void Composite(const char* keyword, bool on, engine::NameHash name, engine::Texture* texture);
    void Filter(int level, const engine::Texture& to, int pass);

    bool m_enable = true;
    engine::Ref<PostFXProfile> m_profile;
    float m_masterStrength = 1;
    engine::Ref<PostFXProfile> m_targetProfile;
    float m_blendRate = 0;
    float m_blurOverride = 0;

    engine::Ref<engine::Camera> m_camera;
    std::unique_ptr<engine::Material> m_bloomBlurMaterial;
    std::unique_ptr<engine::Material> m_compositingMaterial;
    std::unique_ptr<engine::Material> m_vignetteMaterial;
    engine::Ref<engine::RenderTexture> m_primaryRT;  // while the camera draws
};

// Beside an arena's EnvironmentModifier: the profile that battles there are seen with.
class PostFXManagerProfileOverrider : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<PostFXManagerProfileOverrider>& type);
    void ApplyOverride(PostFXManager* postFxManager) const;

private:
    engine::Ref<PostFXProfile> m_postFXProfile;
};
