/*
 * Simulates an AR device in a modelled room, one step per frame. CheckAvailability leads through
 * TakeNextState to Ready or Unsupported, and StartSession only notes a wish, which TakeNextState
 * grants by loading the room once the state is Ready. While tracking, OnFrame moves the AR camera
 * before the room's camera copies it, and poses the person before ReportPerson reads the pose.
 * StopSession removes the room, and a tracking session goes back to Ready until somebody starts it
 * anew.
 */
#include "game/devtools/stand_ins/simulated_room.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/content/content.h"
#include "engine/device/device.h"
#include "engine/objects/layers.h"
#include "engine/shown/models/renderer.h"
#include "engine/time/clock.h"
#include "game/ar/model/bodies/joint_indices.h"

using engine::Input;
using engine::Vec2;
using engine::Vec3;

SimulatedRoom::SimulatedRoom() {
    m_frame.Start([this] { OnFrame(); });
}

void SimulatedRoom::CheckAvailability() {
    if (m_state == SessionState::None) m_state = SessionState::CheckingAvailability;
}

void SimulatedRoom::StartSession(engine::Camera& arCamera) {
    StopSession();
    m_camera = &arCamera;
    // Comes after StopSession, which clears the wish. A start before the state is Ready isn't
    // lost: the wish waits.
    m_isWanted = true;
}

void SimulatedRoom::StopSession() {
    // The person is forgotten without a removed report, so the next session reports them as added
    // again.
    m_isWanted = m_reportedPerson = false;
    if (m_state == SessionState::Tracking) m_state = SessionState::Ready;
    engine::Destroy(m_room.Get());
}

// Each state lasts for a frame at least, as devices need longer.
void SimulatedRoom::TakeNextState() {
    if (m_state == SessionState::CheckingAvailability) {
        m_state = isSupported ? SessionState::Ready : SessionState::Unsupported;
    } else if (m_state == SessionState::Ready && m_isWanted && becomesReady && m_camera) {
        m_state = SessionState::Tracking;
        const auto* const room = engine::Resources::Load<engine::SceneObject>("StandIns/Room");
        // Put beside the AR camera, under the same parent, so that the room goes along with
        // whatever carries both.
        m_room = &engine::Instantiate(*room, m_camera->sceneObject().Parent());
        m_person = m_room->FindChild("Person");
        m_picture = m_room->GetComponentBelow<engine::Camera>(engine::Inactive::Include);
    }
}

void SimulatedRoom::OnFrame() {
    TakeNextState();
    if (m_state != SessionState::Tracking) return;
    if (!m_camera || !m_room) return StopSession();  // they went with their scene
    LookAbout();
    ShowPicture();
    MovePerson();
    OnCameraFrame.Raise({.averageBrightness = 1333 * lamp, .averageColorTemperature = 6600});
    ReportPerson();
}

void SimulatedRoom::LookAbout() {
    constexpr float c_degreesPerPixel = 0.2f, c_metresPerNotch = 0.1f;
    if (Input::IsHeld(engine::MouseButton::Right)) {
        eye.yaw += Input::MouseDelta().x * c_degreesPerPixel;
        // A drag of 100 pixels turns by 20 degrees. The limit stops the view short of straight up
        // or down, beyond which it would tip over.
        eye.pitch = std::clamp(eye.pitch - Input::MouseDelta().y * c_degreesPerPixel, -89.0f, 89.0f);
    }
    const engine::Quat view = engine::Quat::Euler({eye.pitch, eye.yaw, 0});
    eye.position += view * Vec3{0, 0, Input::Scroll().y * c_metresPerNotch};
    eye.position.y = std::max(eye.position.y, 0.05f);
    // The presses go from 1 to 0.5, to 0.25 and back to 1.
    if (Input::WasPressed(engine::Key::L)) lamp = lamp > 0.3f ? lamp / 2 : 1;
    m_camera->transform().SetLocalPosition(eye.position);
    m_camera->transform().SetLocalRotation(view);
}

// The room is drawn first, by a camera of its own in the same place; the AR camera leaves it there.
void SimulatedRoom::ShowPicture() const {
    m_picture->transform().SetLocalPosition(m_camera->transform().LocalPosition());
    m_picture->transform().SetLocalRotation(m_camera->transform().LocalRotation());
    m_picture->fieldOfView = m_camera->fieldOfView;
    m_picture->depth = m_camera->depth - 0.5f;
    m_picture->background = m_camera->background;
    m_picture->layers = m_showsPicture ? engine::LayerMask(engine::LayerByName("ARSceneObject")) : 0;
    for (engine::Renderer* const part : m_room->GetComponentsBelow<engine::Renderer>())
        part->Values().SetColor("_Color", {lamp, lamp, lamp, 1});
}

void SimulatedRoom::MovePerson() {
    if (person.movesAlone) {
        // The arm's swing takes four seconds, from 0 to 120 degrees at two and back; the step
        // takes eight, with 0.2 to one side at two and to the other at six. Both overwrite person,
        // so values set from outside last only without movesAlone.
        const double angle = engine::Clock::SinceStartUnscaled() * std::numbers::pi / 2;
        person.armLift = 60 - 60 * static_cast<float>(std::cos(angle));
        person.step = 0.2f * static_cast<float>(std::sin(angle / 2));
    }
    engine::SceneObject* const stance = m_person->FindChild("Stance");
    stance->transform().SetLocalPosition({person.step, 0, 0});
    for (engine::SceneObject* const joint : {stance->FindChild("Hips/Spine7/LeftArm")})
        joint->transform().SetLocalRotation(engine::Quat::Euler({0, 0, person.armLift}));
}

bool SimulatedRoom::SeesPerson() const {
    const Vec3 seen = m_camera->WorldToViewport(m_person->transform().Position());
    // In front of the camera and within the viewport's 0 to 1 on both axes. Just the person's own
    // position counts: neither the limbs, nor the step, nor a table in the way.
    return seen.z > 0 && std::clamp(seen.x, 0.0f, 1.0f) == seen.x && std::clamp(seen.y, 0.0f, 1.0f) == seen.y;
}

// Sixty reports a second, also when frames are fewer: a person who is seldom reported is not followed.
void SimulatedRoom::ReportPerson() {
    constexpr double c_reportsPerSecond = 60;
    if (!m_followsPeople || !SeesPerson()) {
        if (m_reportedPerson) OnBodiesChanged.Raise({.added = {}, .updated = {}, .removed = {SeenPerson()}});
        m_reportedPerson = false;
        m_reportsDue = 0;
        return;
    }
    if (!m_reportedPerson) OnBodiesChanged.Raise({.added = {SeenPerson()}, .updated = {}, .removed = {}});
    m_reportedPerson = true;
    // At 30 frames a second each frame adds 2 and sends two updates; at 120 it adds a half, and
    // the rest is kept until a whole one is due.
    m_reportsDue += engine::Clock::UnscaledDeltaTime() * c_reportsPerSecond;
    for (; m_reportsDue >= 1; --m_reportsDue)
        OnBodiesChanged.Raise({.added = {}, .updated = {SeenPerson()}, .removed = {}});
}

// Its parts are called like the joints. Those that it lacks are where the body is, and not tracked.
services::ARKit::Body SimulatedRoom::SeenPerson() const {
    const engine::Transform& stance = m_person->FindChild("Stance")->transform();
    Body body{.id = "Person",
              .position = m_person->transform().LocalPosition() + stance.LocalPosition(),
              .rotation = stance.LocalRotation(),
              .joints = std::vector<Joint>(c_trackedJoints)};
    const engine::Quat toBody = stance.Rotation().Inverse();
    for (engine::Transform* const part : stance.sceneObject().GetComponentsBelow<engine::Transform>()) {
        const auto joint = engine::EnumFromName<JointIndices>(part->Name());
        if (!joint || *joint == JointIndices::Invalid) continue;
        // The local values are relative to the part's parent, the anchor values to the stance.
        body.joints[static_cast<std::size_t>(*joint)] = {
            .localPosition = part->LocalPosition(),
            .localRotation = part->LocalRotation(),
            .anchorPosition = stance.InverseTransformPoint(part->Position()),
            .anchorRotation = toBody * part->Rotation(),
            .tracked = true};
    }
    return body;
}

// Without a touch screen the left mouse button is a finger, and with Ctrl a second one, opposite the middle of the
// screen.
std::vector<engine::Touch> SimulatedRoom::Touches() const {
    if (!Input::Touches().empty()) return Input::Touches();
    // The release counts although the button is no longer held, or nobody would hear that the
    // finger has ended.
    const bool isReleased = Input::WasReleased(engine::MouseButton::Left);
    if (!isReleased && !Input::IsHeld(engine::MouseButton::Left)) return {};
    engine::Touch finger{.position = Input::MousePosition()};
    // After the frame of the press a finger counts as moved even when it rests; a release
    // overrides this.
    if (!Input::WasPressed(engine::MouseButton::Left)) finger.phase = engine::TouchPhase::Moved;
    if (isReleased) finger.phase = engine::TouchPhase::Ended;
    if (!Input::IsHeld(engine::Key::LeftControl) && !Input::IsHeld(engine::Key::RightControl)) return {finger};
    const engine::Device& device = engine::Device::Current();
    engine::Touch opposite = finger;
    opposite.fingerId = 1;
    // On a screen of 1920 by 1080 a finger at 500, 300 gets its opposite at 1420, 780, so dragging
    // outwards spreads the two.
    opposite.position = Vec2{float(device.screenWidth), float(device.screenHeight)} - finger.position;
    return {finger, opposite};
}
