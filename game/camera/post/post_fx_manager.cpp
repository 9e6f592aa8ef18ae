/*
 * Has a camera draw into a borrowed texture, makes bloom and blur from it in ever smaller buffers,
 * and joins everything in one compositing blit. OnBeforeRender borrows the texture if some effect
 * must read the picture; OnAfterRender takes a missing texture as the sign to draw a vignette at
 * most. OnUpdate moves the master strength while profiles change. The blur buffers and the debug
 * switch exist once per process, so all cameras share them.
 */
#include "game/camera/post/post_fx_manager.h"

#include <algorithm>
#include <array>

#include "engine/base/process_state.h"
#include "engine/canvas/frame_renderer.h"
#include "engine/device/device.h"
#include "engine/device/render_settings.h"
#include "engine/time/clock.h"
#include "game/platform/performance/performance_manager.h"

namespace {

// These values are passed to Blit as pass numbers, so their order must agree with the passes of
// the blur material.
enum BlurPass { ExtractBright, Downsample, Upsample, UpsampleRadially };

constexpr bool c_asInGame = false;  // the front end's quality governs everywhere

struct Debugging {
    bool isOn = false;
};
bool IsDebugging() {
    return engine::ProcessState<Debugging>().isOn;
}

// The small pictures in which all cameras blur, each half the size of the one before.
struct BlurBuffers {
    static constexpr int s_blurBufferCount = 4;

    static BlurBuffers& ForScreen() {
        BlurBuffers& buffers = engine::ProcessState<BlurBuffers>();
        const engine::Device& device = engine::Device::Current();
        const engine::PixelSize screen{device.screenWidth, device.screenHeight};
        if (buffers.s_bloomResultBuffer && buffers.s_screenSize == screen) return buffers;
        buffers.s_screenSize = screen;
        // A screen too small for one block of 64 takes half its size.
        const auto half = [](int size, int most) { return size < 64 ? size / 2 : std::min(size, most) / 64 * 32; };
        // At 1920 x 1080 this gives 960 x 512. Multiples of 32 can be halved three times without a
        // remainder: 960, 480, 240, 120.
        const int width = half(screen.width, 1920), height = half(screen.height, 1080);
        for (int level = 0; level < s_blurBufferCount; ++level) {
            buffers.s_blurBuffers.at(level) = engine::RenderTexture::Make(width >> level, height >> level);
        }
        buffers.s_bloomResultBuffer = engine::RenderTexture::Make(width, height);
        return buffers;
    }

    static engine::RenderTexture& Level(int level) { return *ForScreen().s_blurBuffers.at(level); }

    engine::PixelSize s_screenSize;
    std::array<std::unique_ptr<engine::RenderTexture>, s_blurBufferCount> s_blurBuffers;
    std::unique_ptr<engine::RenderTexture> s_bloomResultBuffer;
};

}  // namespace

void PostFXManager::Describe(engine::TypeBuilder<PostFXManager>& type) {
    type.Class<engine::Component>("PostFXManager");
    ENGINE_FIELDS(m_enable, m_sharedAssets, m_profile, m_masterStrength);
}

// Runs on enabling and again on starting, and makes new copies each time. Settings go to these
// copies, not to the shared materials. A missing material stays null, which IsOn and CanBlur
// check.
void PostFXManager::Init() {
    m_camera = GetComponent<engine::Camera>();
    if (!m_sharedAssets) return;
    const auto copy = [](const engine::Ref<engine::Material>& shared) { return shared ? shared->Copy() : nullptr; };
    m_bloomBlurMaterial = copy(m_sharedAssets->m_BloomBlurMaterial);
    m_compositingMaterial = copy(m_sharedAssets->m_CompositingMaterial);
    m_vignetteMaterial = engine::Material::Make("Vignette");
}

void PostFXManager::SwitchProfile(PostFXProfile* targetProfile, float blendDuration) {
    if (blendDuration <= 0) {
        m_profile = targetProfile;
        return;
    }
    m_targetProfile = targetProfile;
    // For 2 seconds the rate is 1.25. From full strength, OnUpdate fades out at twice that, in 0.4
    // seconds, and fades in at half of it, in 1.6.
    m_blendRate = 2.5f / blendDuration;
}

// A fifth of the time to fade out, the rest to fade in.
void PostFXManager::ToggleDebugging() {
    bool& isOn = engine::ProcessState<Debugging>().isOn;
    isOn = !isOn;
}

void PostFXManager::OnUpdate() {
    if (!m_targetProfile) return;
    // Unscaled time lets a blend go on while the game's clock is slowed or stopped.
    const float step = m_blendRate * engine::Clock::UnscaledDeltaTime();
    if (m_targetProfile != m_profile) {
        // The limit makes the strength exactly 0, so the comparison below can hold. Only then does
        // the profile change, when its effects can't be seen.
        m_masterStrength = std::max(m_masterStrength - 2 * step, 0.0f);
        if (m_masterStrength == 0) m_profile = m_targetProfile;
    } else {
        m_masterStrength = std::min(m_masterStrength + 0.5f * step, 1.0f);
        // Clearing the target ends the blend; until then each update keeps raising the strength.
        if (m_masterStrength == 1) m_targetProfile = nullptr;
    }
}

// Must be asked before HasVignette, Grades and ReadsPicture, which use the profile without
// checking it.
bool PostFXManager::IsOn() const {
    return m_enable && m_masterStrength > 0 && m_compositingMaterial && m_profile && m_sharedAssets && m_camera &&
           PerformanceManager::AllowPostFX(c_asInGame);
}

bool PostFXManager::HasVignette() const {
    return m_profile->VignetteStrength() > 0 && PerformanceManager::AllowPostFXVignette(c_asInGame);
}

bool PostFXManager::Grades() const {
    return m_profile->LUTStrength() > 0 && PerformanceManager::AllowPostFXLUT(c_asInGame);
}

// Tells whether the camera needs a texture of its own. A vignette isn't counted, as it can be laid
// over the finished picture.
bool PostFXManager::ReadsPicture() const {
    const bool blooms = m_profile->BloomEnabled() && PerformanceManager::AllowPostFXBloom(c_asInGame);
    const bool blurs =
        (m_blurOverride > 0 || m_profile->BlurEnabled()) && PerformanceManager::AllowPostFXBlur(c_asInGame);
    return blooms || blurs || (Grades() && m_profile->LUTTexture()) || IsDebugging();
}

// It needs no second picture, which is a fifth of a frame without a graphics card.
void PostFXManager::DrawVignetteAlone() {
    if (!HasVignette() || !m_profile->VignetteTexture()) return;
    m_vignetteMaterial->SetFloat("_VignetteStrength", m_profile->VignetteStrength() * m_masterStrength);
    engine::FrameRenderer::Current().Blit(m_profile->VignetteTexture(), nullptr, m_vignetteMaterial.get());
}

void PostFXManager::OnBeforeRender() {
    // Returning here leaves m_primaryRT null, and OnAfterRender then goes the short way.
    if (!IsOn() || !ReadsPicture()) return;
    const engine::Device& device = engine::Device::Current();
    const int samples = std::clamp(engine::RenderSettings::Current().samples, 1, 16);
    m_primaryRT = engine::RenderTexture::Borrow(device.screenWidth, device.screenHeight, samples);
    // Over the picture of earlier cameras: that takes part in the effects.
    const bool keepsPicture =
        m_camera->clearMode == engine::ClearMode::Depth || m_camera->clearMode == engine::ClearMode::Nothing;
    if (keepsPicture) engine::FrameRenderer::Current().Blit(nullptr, m_primaryRT.Get());
    m_camera->effectTarget = m_primaryRT;
}

void PostFXManager::OnAfterRender() {
    if (!m_primaryRT && IsOn()) DrawVignetteAlone();
    if (!m_primaryRT) return;
    m_camera->effectTarget = nullptr;
    m_primaryRT->GiveBack();  // first, for whatever goes wrong; nobody asks for it before we are done
    m_primaryRT->smooth = true;
    // Bloom comes first because both use the same levels: its result is kept in a buffer of its
    // own, and Blur may then overwrite the rest.
    Bloom();
    Blur();

    const PostFXProfile& profile = *m_profile;
    Composite("ENABLE_VIGNETTE", HasVignette(), "_VignetteTex", profile.VignetteTexture());
    m_compositingMaterial->SetFloat("_VignetteStrength", profile.VignetteStrength() * m_masterStrength);
    Composite("ENABLE_LUT", Grades(), "_LUTTex", profile.LUTTexture());
    m_compositingMaterial->SetFloat("_LUTStrength", profile.LUTStrength() * m_masterStrength);
    m_compositingMaterial->SetKeyword("POSTFX_DEBUG", IsDebugging());

    // Smoothing was for the passes that shrink the picture; the last blit takes it at full size.
    m_primaryRT->smooth = false;
    // The exchange empties the member for the next frame, while the temporary holds the texture
    // until the blit has returned.
    engine::FrameRenderer::Current().Blit(std::exchange(m_primaryRT, nullptr).Get(), nullptr,
                                          m_compositingMaterial.get());
}

// Called for effects that are off, too: otherwise the keyword and texture of an earlier frame
// would stay in the material.
void PostFXManager::Composite(const char* keyword, bool on, engine::NameHash name, engine::Texture* texture) {
    m_compositingMaterial->SetKeyword(keyword, on && texture);
    m_compositingMaterial->SetTexture(name, on ? texture : nullptr);
}

void PostFXManager::Filter(int level, const engine::Texture& to, int pass) {
    const engine::RenderTexture& from = BlurBuffers::Level(level);
    // Half a pixel of the source, not of the target: 0.5 / 960 across for the largest level of a
    // 1920 wide screen.
    const float x = 0.5f / static_cast<float>(from.Width()), y = 0.5f / static_cast<float>(from.Height());
    m_bloomBlurMaterial->SetVector("_HalfPixel", {x, y, -x, y});
    engine::FrameRenderer::Current().Blit(&from, &to, m_bloomBlurMaterial.get(), pass);
}

void PostFXManager::Bloom() {
    const PostFXProfile& profile = *m_profile;
    const bool underBlur = CanBlur() && profile.BlurEnabled() && PerformanceManager::AllowPostFXBlur(c_asInGame);
    // Bloom gives way to the profile's blur: at a blur strength of 0.25 it keeps 0.75, at 1 it is
    // skipped. The blur override has no part in this.
    const float strength = m_masterStrength * (underBlur ? 1 - profile.BlurStrength() : 1);
    const bool on =
        CanBlur() && strength > 0 && profile.BloomEnabled() && PerformanceManager::AllowPostFXBloom(c_asInGame);
    engine::RenderTexture& result = *BlurBuffers::ForScreen().s_bloomResultBuffer;
    Composite("ENABLE_BLOOM", on, "_BloomTex", &result);
    if (!on) return;

    engine::FrameRenderer::Current().Blit(m_primaryRT.Get(), &BlurBuffers::Level(0), m_bloomBlurMaterial.get(),
                                          ExtractBright);
    m_bloomBlurMaterial->SetFloat("_DownscaleMultiplier", profile.BloomDownscaleBoost() * 0.125f);
    m_bloomBlurMaterial->SetFloat("_SampleSpreadMultipler", profile.BloomSampleSpreadMultiplier());
    constexpr int c_last = BlurBuffers::s_blurBufferCount - 1;
    for (int level = 0; level < c_last; ++level) Filter(level, BlurBuffers::Level(level + 1), Downsample);
    // The way up goes 3 to 2, 2 to 1, then 1 to the result, which has the size of level 0.
    for (int level = c_last; level > 0; --level)
        Filter(level, level > 1 ? BlurBuffers::Level(level - 1) : result, Upsample);
    const engine::Color tint = profile.BloomTint();
    m_compositingMaterial->SetColor("_BloomTint", {tint.r * strength, tint.g * strength, tint.b * strength, tint.a});
}

void PostFXManager::Blur() {
    const PostFXProfile& profile = *m_profile;
    // A positive override replaces the profile's strength and blurs even where the profile has
    // blur off.
    const float amount = m_blurOverride > 0 ? m_blurOverride : profile.BlurEnabled() ? profile.BlurStrength() : 0;
    const bool on = CanBlur() && amount > 0 && PerformanceManager::AllowPostFXBlur(c_asInGame);
    Composite("ENABLE_BLUR", on, "_BlurTex", &BlurBuffers::Level(0));
    if (!on) return;

    engine::FrameRenderer::Current().Blit(m_primaryRT.Get(), &BlurBuffers::Level(0));
    m_bloomBlurMaterial->SetFloat("_DownscaleMultiplier", 0.125f);
    m_bloomBlurMaterial->SetFloat("_SampleSpreadMultipler", profile.BlurSampleSpreadMultiplier());
    // A count of 3 gives a last level of 2, so the picture goes 0, 1, 2, 1, 0. It ends in level 0,
    // the texture already given to the compositing material.
    const int last = std::clamp(profile.BlurBufferCount(), 2, BlurBuffers::s_blurBufferCount) - 1;
    const BlurPass up = profile.BlurRadial() ? UpsampleRadially : Upsample;
    for (int level = 0; level < last; ++level) Filter(level, BlurBuffers::Level(level + 1), Downsample);
    for (int level = last; level > 0; --level) Filter(level, BlurBuffers::Level(level - 1), up);
    m_compositingMaterial->SetFloat("_BlurStrength", amount * m_masterStrength);
    m_compositingMaterial->SetColor("_BlurTint", profile.BlurTint());
}

void PostFXManagerProfileOverrider::Describe(engine::TypeBuilder<PostFXManagerProfileOverrider>& type) {
    type.Class<engine::Component>("PostFXManagerProfileOverrider");
    ENGINE_FIELDS(m_postFXProfile);
}

void PostFXManagerProfileOverrider::ApplyOverride(PostFXManager* postFxManager) const {
    // A duration of 0 sets the profile at once, without a fade.
    if (postFxManager) postFxManager->SwitchProfile(m_postFXProfile.Get(), 0);
}
