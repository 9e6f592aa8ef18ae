#pragma once

#include <string>
#include <vector>

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/shown/bodies/collider.h"
#include "game/ui/text/ui_text.h"

// Covers the view in augmented reality, and says why, where the battle can't be looked at: from below its ground, and
// in a replay with the whole scenery from outside the area that a free camera may be in.
class ARModeFadeToBlack : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ARModeFadeToBlack>& type);

    void SetFreeCameraFadeSettings(const std::vector<engine::Collider*>& colliders, float maxFade);

    void OnStarted() override;
    void OnUpdate() override;

    engine::Ref<engine::Image> m_fadeQuad;
    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    std::vector<engine::Ref<engine::Collider>> m_fadeColliders;  // the allowed area

private:
    float NextFade();
    void Say(const std::string& stringId);
    float DistanceToAllowedArea(engine::Vec3 point) const;  // infinite without one

    engine::Ref<UIText> m_camPosMsg;
    std::string m_underArenaString = "STR_AR_CAMERA_BELOW_ARENA";
    std::string m_outsideAllowedAreaString = "STR_AR_CAMERA_MOVE_CLOSER";
    float m_fadeDistance = 30, m_farFadeDistance = 250;
    float m_maxFade = 0.9f, m_maxFadeUnderArena = 0.95f;

    float m_fadeAmount = 0;
    std::string m_said;
};
