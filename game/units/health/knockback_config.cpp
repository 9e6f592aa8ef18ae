#include "game/units/health/knockback_config.h"

#include <algorithm>

void KnockbackConfig::Describe(engine::TypeBuilder<KnockbackConfig>& type) {
    type.Class<engine::Asset>("KnockbackConfig");
    type.Field("m_knockbackResponses", &KnockbackConfig::m_knockbackResponses);
}

void KnockbackConfig::KnockbackResponse::Describe(engine::TypeBuilder<KnockbackResponse>& type) {
    type.Record("KnockbackConfig.KnockbackResponse");
    type.Field("m_strength", &KnockbackResponse::m_strength);
    type.Field("m_maxVerticalVelocity", &KnockbackResponse::m_maxVerticalVelocity);
    type.Field("m_maxHorizVelocity", &KnockbackResponse::m_maxHorizVelocity);
    type.Field("m_minVelocityMultiplier", &KnockbackResponse::m_minVelocityMultiplier);
    type.Field("m_useRecoveryAnim", &KnockbackResponse::m_useRecoveryAnim);
    type.Field("m_maxBounces", &KnockbackResponse::m_maxBounces);
}

const KnockbackConfig::KnockbackResponse* KnockbackConfig::GetResponse(KnockbackStrength strength) const {
    const auto found = std::find_if(m_knockbackResponses.begin(), m_knockbackResponses.end(),
                                    [&](const KnockbackResponse& response) { return response.m_strength == strength; });
    return found == m_knockbackResponses.end() ? nullptr : &*found;
}
