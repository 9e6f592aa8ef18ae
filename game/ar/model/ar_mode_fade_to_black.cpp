/*
 * Stores the colliders and the fade limit that a caller hands over; each call replaces the
 * previous ones entirely.
 */
#include "game/ar/model/ar_mode_fade_to_black.h"

void ARModeFadeToBlack::Describe(engine::TypeBuilder<ARModeFadeToBlack>& type) {
    type.Class<engine::Component>("ARModeFadeToBlack");
}

void ARModeFadeToBlack::SetFreeCameraFadeSettings(const std::vector<engine::Collider*>& colliders, float maxFade) {
    m_colliders.assign(colliders.begin(), colliders.end());
    m_maxFade = maxFade;
}
