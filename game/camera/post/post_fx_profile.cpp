#include "game/camera/post/post_fx_profile.h"

void PostFXProfile::Describe(engine::TypeBuilder<PostFXProfile>& type) {
    type.Class<engine::Asset>("PostFXProfile");
    type.Field("m_bloomEnabled", &PostFXProfile::m_bloomEnabled);
    type.Field("m_bloomDownscaleBoost", &PostFXProfile::m_bloomDownscaleBoost);
    type.Field("m_bloomSampleSpreadMultiplier", &PostFXProfile::m_bloomSampleSpreadMultiplier);
    type.Field("m_bloomTint", &PostFXProfile::m_bloomTint);
    type.Field("m_blurEnabled", &PostFXProfile::m_blurEnabled);
    type.Field("m_blurRadial", &PostFXProfile::m_blurRadial);
    type.Field("m_blurBufferCount", &PostFXProfile::m_blurBufferCount);
    type.Field("m_blurSampleSpreadMultiplier", &PostFXProfile::m_blurSampleSpreadMultiplier);
    type.Field("m_blurStrength", &PostFXProfile::m_blurStrength);
    type.Field("m_blurTint", &PostFXProfile::m_blurTint);
    type.Field("m_lutTexture", &PostFXProfile::m_lutTexture);
    type.Field("m_lutStrength", &PostFXProfile::m_lutStrength);
    type.Field("m_vignetteTexture", &PostFXProfile::m_vignetteTexture);
    type.Field("m_vignetteStrength", &PostFXProfile::m_vignetteStrength);
}

void PostFXSharedAssets::Describe(engine::TypeBuilder<PostFXSharedAssets>& type) {
    type.Class<engine::Asset>("PostFXSharedAssets");
    type.Field("m_BloomBlurMaterial", &PostFXSharedAssets::m_BloomBlurMaterial);
    type.Field("m_CompositingMaterial", &PostFXSharedAssets::m_CompositingMaterial);
}
