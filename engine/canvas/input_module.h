#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/canvas/pointer_event.h"

namespace engine {

class EventSystem;

// Turns touches, the mouse and navigation keys into notices. Each step may be overridden by a module that blocks or
// restricts input.
class InputModule : public Component {
public:
    static void Describe(TypeBuilder<InputModule>& type);

    virtual bool IsSupported() const;
    virtual bool ShouldActivate() const;
    virtual void Activate();
    virtual void Deactivate();
    virtual void Process();  // once a frame

    const PointerEvent* Pointer(int pointerId) const;  // none for one that is not there

    bool forceActive = false;
    float inputActionsPerSecond = 10;
    float repeatDelay = 0.5f;
    std::string horizontalAxis = "Horizontal";
    std::string verticalAxis = "Vertical";
    std::string submitButton = "Submit";
    std::string cancelButton = "Cancel";

protected:
    EventSystem& GetEventSystem() const;

    bool ProcessTouches();  // false when there was none
    void ProcessMouse();
    bool SendUpdateToSelected();
    bool SendMoveToSelected();
    bool SendSubmitToSelected();
    // In place of Process while input is blocked: a press that is let go is lost, without up, click or drop. Taps count
    // as part of their series.
    void EndLiftedPresses();

    // What a module that restricts input answers otherwise.
    virtual bool Reads(const Touch& touch) const { return !touch.indirect; }
    virtual bool MayPress(const SceneObject* /*pointed*/) const { return true; }
    virtual bool MayClick() const { return true; }

    // The steps for one pointer.
    virtual void ProcessPress(PointerEvent& pointer, bool pressed, bool released, bool isTouch);
    virtual void ProcessMove(PointerEvent& pointer);
    virtual void ProcessDrag(PointerEvent& pointer);

    PointerEvent& GetPointer(int pointerId);
    void RemovePointer(int pointerId);                             // its record stays valid until the next frame
    void EnterObject(PointerEvent& pointer, SceneObject* object);  // exit notices up to the common ancestor, then enter
    void DeselectIfChanged(SceneObject* pointed, UiEvent& event);

private:
    PointerEvent& ReadPointer(int pointerId, Vec2 position);
    void Press(PointerEvent& pointer, bool isTouch);
    bool AddTap(SceneObject* pointed, Vec2 position) const;  // false when it is meant for something else
    // A press ends in EndLiftedPresses or in one of these two, which go on to EndPress for its drag; or already in
    // ProcessDrag, with up alone, when another object takes the drag.
    void Release(PointerEvent& pointer, bool isTouch);  // let go: up, then click or drop
    void CancelPointers();                              // another window is in front, or the module goes off: up
    void EndPress(PointerEvent& pointer);

    using Pointers = std::map<int, PointerEvent>;
    Pointers m_pointers;
    std::vector<Pointers::node_type> m_removedPointers;
    double m_lastMoveTime = 0;
    Vec2 m_lastMove;
    int m_moveCount = 0;
    double m_lastBlocked = 0;  // in real time
};

}  // namespace engine
