/*
 * Describes the knockback asset to the engine's type system and finds the response for a hit's
 * strength.
 */
#include "game/units/health/knockback_config.h"

#include <algorithm>

void KnockbackConfig::Describe(engine::TypeBuilder<KnockbackConfig>& type) {
    type.Class<engine::Asset>("KnockbackConfig");
    ENGINE_FIELDS(m_knockbackResponses);
}

void KnockbackConfig::KnockbackResponse::Describe(engine::TypeBuilder<KnockbackResponse>& type) {
    type.Record("KnockbackConfig.KnockbackResponse");
    ENGINE_FIELDS(m_strength, m_maxVerticalVelocity, m_maxHorizVelocity, m_minVelocityMultiplier, m_useRecoveryAnim,
                  m_maxBounces);
}

const KnockbackConfig::KnockbackResponse* KnockbackConfig::GetResponse(KnockbackStrength strength) const {
    // The first match wins, so a second entry for the same strength has no effect.
    const auto found = std::find_if(m_knockbackResponses.begin(), m_knockbackResponses.end(),
                                    [&](const KnockbackResponse& response) { return response.m_strength == strength; });
    // The pointer leads into the vector and dies when that reallocates.
    return found == m_knockbackResponses.end() ? nullptr : &*found;
}
