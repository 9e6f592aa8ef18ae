/*
 * Moves a pooled label over the place in the arena where it began. Init sets speed, pull, life and
 * looks from the style; OnLateUpdate then projects the world point through the battle camera, adds
 * the offset gathered so far, fades the text and returns the object to its pool once the timer
 * drops below zero.
 */
#include "game/battleview/bars/combat_text.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "engine/shown/views/camera.h"
#include "engine/time/clock.h"
#include "game/battleview/effects/effect_random.h"
#include "game/battleview/hud_parts.h"
#include "game/camera/battle/camera_manager.h"
#include "game/core/pools/pool_manager.h"

void HUDCombatText::Describe(engine::TypeBuilder<HUDCombatText>& type) {
    type.Class<QM::Poolable>("HUDCombatText");
    type.UpdatePriority(CameraManager::c_updatePriority + 100);
    ENGINE_FIELDS(m_Label, m_healColor, m_damageColor);
}

void HUDCombatText::Init(engine::RectTransform& parentRect, engine::Vec3 vWorldPos, std::string strMsg, Style eStyle,
                         const TeamColors* cols, bool bCrit) {
    const bool rapid = eStyle == Style::RapidFire;
    const bool heal = eStyle == Style::Heal;
    const float emphasis = bCrit ? 1.5f : 1;
    m_parentRect = parentRect;
    m_vWorldPos = vWorldPos;
    m_vScreenOfs = {};
    // Plain text rises at 100 against a pull of 125, so it peaks after 0.8 s at about 40 units and
    // is sinking again when its 1 s ends.
    m_vScreenAcc = {0, rapid ? -300.0f : -125.0f};
    m_vScreenVel = rapid ? engine::Vec2{EffectRandom().Range(-300.0f, 300.0f), EffectRandom().Range(150.0f, 320.0f)}
                         : engine::Vec2{0, 100};
    m_fTimer = (rapid ? 0.5f : heal ? 1.5f : 1) * emphasis;
    m_fCritBounce = bCrit ? 1 : 0;
    m_Label->SetText(std::move(strMsg));
    m_Label->SetColor(heal ? m_healColor : cols ? cols->m_healthBarColor : m_damageColor);
    m_Label->SetFontSize((rapid ? 20.0f : heal ? 60.0f : 30.0f) * emphasis);
    if (!rapid || bCrit) sceneObject().SetSiblingIndex(0);
    OnLateUpdate();  // a new label is drawn before its first update
}

void HUDCombatText::OnLateUpdate() {
    if (!m_parentRect) return;
    const float seconds = engine::Clock::DeltaTime();
    m_vScreenOfs += m_vScreenVel * seconds;
    m_vScreenVel += m_vScreenAcc * seconds;
    // Without a camera the label stays where it was, but its timer still runs out.
    if (const engine::Camera* const camera = BattleCamera()) {
        const engine::Vec3 anchor = camera->WorldToViewport(m_vWorldPos);
        cachedRectTrans()->SetAnchoredPosition(PointIn(*m_parentRect, {anchor.x, anchor.y}) + m_vScreenOfs);
    }
    m_fTimer -= seconds;
    // Opaque until the last quarter of a second: 0.1 s left gives an alpha of 0.4.
    SetAlphaOf(*m_Label, Clamp01(m_fTimer * 4));
    // Falls from 1 to 0 in a third of a second, while the sine swells the label to 1.75 halfway
    // and back to 1.
    m_fCritBounce = std::max(0.0f, m_fCritBounce - 3 * seconds);
    m_Label->transform().SetLocalScale(Uniform(1 + 0.75f * std::sin(m_fCritBounce * std::numbers::pi_v<float>)));
    if (m_fTimer < 0) QM::PoolManager::ReturnToPool(&sceneObject());
}
