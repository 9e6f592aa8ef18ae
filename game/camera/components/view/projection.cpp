/*
 * Holds three small helpers for views. OffCenterProjection eases a zoom in OnUpdate and writes it
 * to the camera, with a shift, just before rendering. GrabScreenCameraEffect copies the picture
 * after the solids into a texture for shaders, and FreeCameraFadeToBlack hands its colliders and
 * greatest fade to the match view.
 */
#include "game/camera/components/view/projection.h"

#include "engine/canvas/frame_renderer.h"
#include "engine/objects/scene_object.h"
#include "engine/shown/bodies/collider.h"
#include "game/core/utilities/math.h"
#include "game/match/surroundings/match_services.h"

void OffCenterProjection::Describe(engine::TypeBuilder<OffCenterProjection>& type) {
    type.Class<engine::Component>("OffCenterProjection");
    ENGINE_FIELDS(m_zoomLevelMax, m_zoomInDuration, m_zoomOutDuration, m_currentPos);
    type.Operation("EnableEffect", &OffCenterProjection::EnableEffect);
    type.Operation("DisableEffect", &OffCenterProjection::DisableEffect);
}

void OffCenterProjection::EnableEffect() {
    // The speed is reset only on a real change of direction, so repeated calls don't disturb a
    // zoom under way.
    if (!std::exchange(m_zoomingIn, true)) m_smoothDampVelZoom = 0;
}

void OffCenterProjection::DisableEffect() {
    if (std::exchange(m_zoomingIn, false)) m_smoothDampVelZoom = 0;
}

void OffCenterProjection::OnUpdate() {
    // Goes on from the zoom reached so far, so a switch halfway does not jump. Resting zoom is 1.
    m_currentZoom = QM::Math::SmoothDamp(m_currentZoom, m_zoomingIn ? m_zoomLevelMax : 1, m_smoothDampVelZoom,
                                         m_zoomingIn ? m_zoomInDuration : m_zoomOutDuration);
}

void OffCenterProjection::OnBeforeRender() {
    auto* const camera = GetComponent<engine::Camera>();
    // The camera has to be on this same object; without one the zoom still runs but shows nowhere.
    if (!camera) return;
    camera->zoom = m_currentZoom;
    camera->shift = m_currentPos;
}

void GrabScreenCameraEffect::Describe(engine::TypeBuilder<GrabScreenCameraEffect>& type) {
    type.Class<engine::Component>("GrabScreenCameraEffect");
}

void GrabScreenCameraEffect::OnStarted() {
    // A fixed size, whatever that of the screen, made once and used again for each grab.
    m_screenGrab = engine::RenderTexture::Make(480, 320);
}

void GrabScreenCameraEffect::OnAfterSolids() {
    if (!m_screenGrab) return;
    engine::FrameRenderer::Current().Blit(nullptr, m_screenGrab.get());
    // Set globally, so a shader can read it without its material being told.
    engine::GlobalShaderValues().SetTexture("_ScreenGrabTex", *m_screenGrab);
}

void FreeCameraFadeToBlack::Describe(engine::TypeBuilder<FreeCameraFadeToBlack>& type) {
    type.Class<engine::Component>("FreeCameraFadeToBlack");
    ENGINE_FIELDS(m_maxFade);
    type.Operation("UpdateAllowedArea", &FreeCameraFadeToBlack::UpdateAllowedArea);
}

void FreeCameraFadeToBlack::UpdateAllowedArea() {
    // Only colliders on this very object count, not those below it. Nothing here repeats the call,
    // so colliders added later need another one.
    MatchView::Get().SetFreeCameraFadeSettings(sceneObject().GetComponents<engine::Collider>(), m_maxFade);
}
