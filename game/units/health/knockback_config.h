#pragma once

#include <vector>

#include "engine/content/content.h"
#include "engine/fixed/fixed.h"
#include "game/units/attacks/attack_info.h"

// How a kind of unit is thrown by hits of each strength.
class KnockbackConfig : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<KnockbackConfig>& type);

    struct KnockbackResponse {
        static void Describe(engine::TypeBuilder<KnockbackResponse>& type);

        KnockbackStrength m_strength = KnockbackStrength::Low;
        Fixed m_maxVerticalVelocity = Fixed::One;
        Fixed m_maxHorizVelocity = Fixed::One;
        Fixed m_minVelocityMultiplier = Fixed::CreateFromHundredths(75);  // of both, when the throw is drawn weakest
        bool m_useRecoveryAnim = true;
        int m_maxBounces = 1;
    };

    const KnockbackResponse* GetResponse(KnockbackStrength strength) const;  // none: it isn't thrown

    std::vector<KnockbackResponse> m_knockbackResponses;
};
