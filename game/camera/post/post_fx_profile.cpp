/*
 * Registers the fields of the effect profile and of the shared materials under their asset names,
 * so that the engine's type builder knows them; the values are read elsewhere through plain
 * getters.
 */
#include "game/camera/post/post_fx_profile.h"

void PostFXProfile::Describe(engine::TypeBuilder<PostFXProfile>& type) {
    type.Class<engine::Asset>("PostFXProfile");
    ENGINE_FIELDS(m_bloomEnabled, m_bloomDownscaleBoost, m_bloomSampleSpreadMultiplier, m_bloomTint, m_blurEnabled,
                  m_blurRadial, m_blurBufferCount, m_blurSampleSpreadMultiplier, m_blurStrength, m_blurTint,
                  m_lutTexture, m_lutStrength, m_vignetteTexture, m_vignetteStrength);
}

void PostFXSharedAssets::Describe(engine::TypeBuilder<PostFXSharedAssets>& type) {
    type.Class<engine::Asset>("PostFXSharedAssets");
    ENGINE_FIELDS(m_BloomBlurMaterial, m_CompositingMaterial);
}
