#pragma once

#include <string>

#include "engine/base/math.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text_label.h"
#include "game/core/pools/pool.h"
#include "game/match/players/team_colors.h"
#include "game/sim/host/battle_presentation.h"

// A number that rises from where a unit was hit or healed, fades, and goes back to its pool.
class HUDCombatText : public QM::Poolable {
public:
    static void Describe(engine::TypeBuilder<HUDCombatText>& type);

    using Style = HUDCombatTextStyle;

    void Init(engine::RectTransform& parentRect, engine::Vec3 vWorldPos, std::string strMsg, Style eStyle,
              const TeamColors* cols, bool bCrit);

    void OnLateUpdate() override;

private:
    engine::Ref<engine::TextLabel> m_Label;
    engine::Color m_healColor;
    engine::Color m_damageColor;

    engine::Ref<engine::RectTransform> m_parentRect;
    engine::Vec3 m_vWorldPos;
    engine::Vec2 m_vScreenOfs;
    engine::Vec2 m_vScreenVel;
    engine::Vec2 m_vScreenAcc;
    float m_fCritBounce = 0;
    float m_fTimer = 0;
};
