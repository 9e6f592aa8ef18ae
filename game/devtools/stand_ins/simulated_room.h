#pragma once

#include <vector>

#include "engine/objects/scene_object.h"
#include "services/ar_kit.h"
#include "services/frame_callback.h"

// A room with a floor, a table, a lamp and a person, seen by a device that a developer carries about: the right mouse
// button turns the view, the wheel moves it, and L dims the lamp. It is the same room in every process. See docs/ar.md.
class SimulatedRoom : public services::ARKit {
public:
    SimulatedRoom();

    // --- What a test moves itself; in metres and degrees
    struct Eye {
        engine::Vec3 position{0, 1.5f, 0};
        float yaw = 0, pitch = 25;
    };
    struct Person {
        bool movesAlone = true;
        float armLift = 0;  // of the left arm, out from the side
        float step = 0;     // sideways
    };
    Eye eye;
    Person person;
    float lamp = 1;
    bool isSupported = true, becomesReady = true, letsUseItsCamera = true;

    // --- The kit
    bool IsSupported() const override { return isSupported; }
    bool IsMocapSupported() const override { return isSupported; }
    void AskForCamera(std::function<void(bool granted)> answer) override { answer(letsUseItsCamera); }
    SessionState State() const override { return m_state; }
    void CheckAvailability() override;
    void StartSession(engine::Camera& arCamera) override;
    void StopSession() override;
    void ResetSession() override { eye = {}; }
    void SetBackgroundRendering(bool shown) override { m_showsPicture = shown; }
    void SetBodyTracking(bool active) override { m_followsPeople = active; }
    std::vector<engine::Touch> Touches() const override;

private:
    void OnFrame();
    void TakeNextState();
    void LookAbout();
    void ShowPicture() const;
    void MovePerson();
    void ReportPerson();
    Body SeenPerson() const;
    bool SeesPerson() const;

    SessionState m_state = SessionState::None;
    bool m_isWanted = false;  // somebody has started the session
    bool m_showsPicture = true, m_followsPeople = false, m_reportedPerson = false;
    double m_reportsDue = 0;

    engine::Ref<engine::Camera> m_camera, m_picture;
    engine::Ref<engine::SceneObject> m_room, m_person;
    services::FrameCallback m_frame;
};
