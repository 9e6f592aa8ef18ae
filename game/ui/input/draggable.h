#pragma once

#include <string>

#include "engine/canvas/canvas_group.h"
#include "engine/content/content.h"
#include "game/audio/playback/audio_id.h"
#include "game/audio/playback/audio_reference.h"

class UIDragReceiver;

class UIDragAudioType : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<UIDragAudioType>& type);

    AudioID AudioID_DragBegin;
    AudioID AudioID_DragLoop;
    AudioID AudioID_DragCancel;
    float DragLoopFadeOutTime = 0.1f;  // a draggable goes by its own
};

// An object that follows the finger from ActivateAndBeginDrag until it is let go, one at a time. Whoever accepts the
// drop calls CancelDrag; otherwise End follows in the next frame.
class UIDraggable : public engine::Component, public IAttachableAudio {
public:
    static void Describe(engine::TypeBuilder<UIDraggable>& type);

    static UIDraggable* GetCurrentDraggable();  // dragged or just dropped, or none
    static UIDraggable* GetDroppedDraggable();  // let go and not yet accepted or ended, or none

    void ActivateAndBeginDrag();
    void CancelDrag();  // without hook or sound
    void UpdatePosition();

    ::AudioReference* GetAudioReference() override { return &m_audioReference; }

    void OnCreated() override;
    void OnUpdate() override;
    void OnDisabled() override;

protected:
    friend class UIDragReceiver;

    virtual void Begin() {}
    virtual void End() {}
    virtual void RespondToDrop(UIDragReceiver& /*receiver*/) {}
    virtual void Highlight(bool /*highlight*/) {}  // in each frame, once for each receiver

private:
    engine::Vec3 PointerInParent() const;
    void SetDragged(bool dragged);
    void HoverOver(UIDragReceiver* receiver);
    void EndUnaccepted();

    engine::Ref<engine::CanvasGroup> m_canvasGroup;  // else the one on its object
    engine::Ref<UIDragAudioType> m_dragAudioType;
    float m_fadeOutLength = 0.1f;

    engine::Vec3 m_offsetFromTouchPosition;
    bool m_beingDragged = false;
    engine::Ref<UIDragReceiver> m_lastOverlap;
    ::AudioReference m_audioReference;
};
