#include "game/frontend/details/camera_controller.h"

#include <algorithm>

#include "engine/objects/transform.h"
#include "engine/time/clock.h"
#include "game/widgets/display/fitters/aspect_fitters.h"

namespace {

constexpr float c_framingRate = 1.5f;
constexpr int c_framingFrameDelay = 4;

}  // namespace

void UnitDetailsCameraController::Describe(engine::TypeBuilder<UnitDetailsCameraController>& type) {
    type.Class<engine::Component>("UnitDetailsCameraController");
    ENGINE_FIELDS(m_stage, m_narrowYaw, m_wideYaw, m_superWideYaw, m_narrowDistance, m_wideDistance,
                  m_superWideDistance);
}

UnitDetailsCameraController::Pose UnitDetailsCameraController::PoseFor(const UnitContainerFrontEnd& unit) const {
    const engine::Vec3 stage = m_stage->transform().Position();
    engine::Vec3 away =
        (unit.m_detailsCameraPosition - stage) * BlendByAspect(m_narrowDistance, m_wideDistance, m_superWideDistance);
    away.y = 0;
    const engine::Quat yaw = engine::Quat::Euler({0, BlendByAspect(m_narrowYaw, m_wideYaw, m_superWideYaw), 0});
    return {{stage.x + away.x, unit.m_detailsCameraPosition.y, stage.z + away.z},
            yaw * engine::Quat::LookRotation(-away) * engine::Quat::Euler({unit.m_detailsCameraRotation.x, 0, 0})};
}

void UnitDetailsCameraController::Take(const Pose& pose) const {
    transform().SetPosition(pose.position);
    transform().SetRotation(pose.rotation);
}

void UnitDetailsCameraController::OnStarted() {
    if (m_activeUnitContainer) Take(PoseFor(*m_activeUnitContainer));
}

void UnitDetailsCameraController::OnUpdate() {
    UnitContainerFrontEnd* const loaded = m_stage->GetLoadedUnitContainer();
    if (loaded && m_activeUnitContainer != loaded) {
        m_activeUnitContainer = loaded;
        m_lerpSource = {transform().Position(), transform().Rotation()};
        m_lerpDestination = PoseFor(*loaded);
        m_lerpTimer = 1;
        m_lerpFrameDelay = c_framingFrameDelay;
    }
    if (m_lerpFrameDelay > 0) --m_lerpFrameDelay;
    if (m_lerpTimer <= 0 || m_lerpFrameDelay > 0) return;
    m_lerpTimer = std::max(m_lerpTimer - c_framingRate * engine::Clock::UnscaledDeltaTime(), 0.0f);
    const float t = m_lerpTimer * m_lerpTimer * (3 - 2 * m_lerpTimer);
    Take({engine::Lerp(m_lerpDestination.position, m_lerpSource.position, t),
          engine::Slerp(m_lerpDestination.rotation, m_lerpSource.rotation, t)});
}
