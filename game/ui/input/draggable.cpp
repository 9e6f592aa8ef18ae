/*
 * Moves an object with the pointer and offers it to receivers. ActivateAndBeginDrag records it in
 * the shared CurrentDrag; OnUpdate then follows the pointer, keeps one receiver hovered and, on
 * release, marks the object as dropped. The receivers' OnLateUpdate answers that mark through
 * RespondToDrop. If no CancelDrag has cleared it by the object's next OnUpdate, EndUnaccepted
 * closes the drag.
 */
#include "game/ui/input/draggable.h"

#include "engine/base/process_state.h"
#include "engine/canvas/canvas.h"
#include "game/audio/playback/audio_controller.h"
#include "game/core/components/input_qm.h"
#include "game/ui/input/drag_receiver.h"

namespace {

struct CurrentDrag {
    engine::Ref<UIDraggable> current;
    engine::Ref<UIDraggable> dropped;
};

CurrentDrag& TheDrag() {
    return engine::ProcessState<CurrentDrag>();
}

}  // namespace

void UIDragAudioType::Describe(engine::TypeBuilder<UIDragAudioType>& type) {
    type.Class<engine::Asset>("UIDragAudioType");
    ENGINE_FIELDS(AudioID_DragBegin, AudioID_DragLoop, AudioID_DragCancel, DragLoopFadeOutTime);
}

void UIDraggable::Describe(engine::TypeBuilder<UIDraggable>& type) {
    type.Class<engine::Component>("UIDraggable");
    ENGINE_FIELDS(m_canvasGroup, m_dragAudioType, m_fadeOutLength);
    type.Operation("ActivateAndBeginDrag", &UIDraggable::ActivateAndBeginDrag);
    type.Operation("CancelDrag", &UIDraggable::CancelDrag);
}

UIDraggable* UIDraggable::GetCurrentDraggable() {
    return TheDrag().current.Get();
}

UIDraggable* UIDraggable::GetDroppedDraggable() {
    return TheDrag().dropped.Get();
}

void UIDraggable::OnCreated() {
    if (!m_canvasGroup) m_canvasGroup = GetComponent<engine::CanvasGroup>();
    m_audioReference = ::AudioReference(m_fadeOutLength);
}

void UIDraggable::OnDisabled() {
    m_audioReference.StopAudioOnDisable();
    HoverOver(nullptr);  // or that receiver would take the next drop, wherever it happens
}

void UIDraggable::ActivateAndBeginDrag() {
    sceneObject().SetActive(true);
    SetDragged(true);
    TheDrag() = {.current = this, .dropped = nullptr};
    Begin();

    // Keeps the grabbed point under the finger: with the object at x 100 and the pointer at 90 the
    // offset is 10, so a pointer at 150 puts the object at 160. It is taken after Begin, which may
    // move the object.
    m_offsetFromTouchPosition = transform().LocalPosition() - PointerInParent();
    m_offsetFromTouchPosition.z = 0;
    UpdatePosition();

    if (!m_dragAudioType) return;
    AudioController::Play(m_dragAudioType->AudioID_DragBegin);
    m_audioReference.StopAudio();  // of a drag that never ended
    m_audioReference.Play(m_dragAudioType->AudioID_DragLoop);
}

void UIDraggable::CancelDrag() {
    // Clearing the shared state also removes the dropped mark, so OnUpdate won't go on to
    // EndUnaccepted.
    TheDrag() = {};
    SetDragged(false);
    m_audioReference.StopAudio();
}

void UIDraggable::SetDragged(bool dragged) {
    m_beingDragged = dragged;
    // While dragged, the group lets raycasts through to what lies beneath the object.
    if (m_canvasGroup) m_canvasGroup->SetBlocksRaycasts(!dragged);
}

void UIDraggable::UpdatePosition() {
    transform().SetLocalPosition(PointerInParent() + m_offsetFromTouchPosition);
}

engine::Vec3 UIDraggable::PointerInParent() const {
    const engine::Vec3 pointer = QM::Input_QM::PrimaryTouchPosition();
    const auto* const parent = sceneObject().Parent() ? engine::RectTransform::Of(*sceneObject().Parent()) : nullptr;
    if (!parent) return pointer;
    const engine::Canvas* const canvas = engine::Canvas::Above(parent->sceneObject());
    const engine::Camera* const camera = canvas ? canvas->EventCamera() : nullptr;
    // A failed conversion counts as the parent's local origin, and z stays 0 so that the drag
    // keeps to the parent's plane.
    const auto local = parent->ScreenToLocal({pointer.x, pointer.y}, camera).value_or(engine::Vec2{});
    return {local.x, local.y, 0};
}

void UIDraggable::OnUpdate() {
    if (!m_beingDragged) {
        HoverOver(nullptr);
        // This is reached in an update after the release, which leaves the receivers one
        // OnLateUpdate to accept.
        if (TheDrag().dropped == this) EndUnaccepted();
        return;
    }
    const bool isReleased = QM::Input_QM::IsPrimaryTouchReleased();
    if (isReleased) UpdatePosition();  // it falls where it is let go, however far a slow frame has taken it
    if (const auto* const rect = engine::RectTransform::Of(sceneObject())) {
        UIDragReceiver* const closest = UIDragReceiver::GetClosestOverlap(*rect);
        const bool isElsewhere = isReleased && closest && m_lastOverlap && closest != m_lastOverlap;
        // Say A is hovered and the release is over B. This Exit makes A Deactivating, the one in
        // HoverOver makes it Inactive, and B alone gets the drop. Released over nothing, A is left
        // just once and can still take it.
        if (isElsewhere) m_lastOverlap->Exit();  // at once: what it only crossed doesn't get it, too
        HoverOver(closest);
    }
    UpdatePosition();
    if (!isReleased) return;
    // Set after HoverOver, so the right receiver is already active when the drop becomes visible.
    TheDrag().dropped = this;
    SetDragged(false);
}

void UIDraggable::HoverOver(UIDragReceiver* receiver) {
    // Staying over the same receiver must not call Enter again, which would replay its highlight
    // sound in every frame.
    if (m_lastOverlap == receiver) return;
    if (m_lastOverlap) m_lastOverlap->Exit();
    if (receiver) receiver->Enter();
    m_lastOverlap = receiver;
}

void UIDraggable::EndUnaccepted() {
    // The hook runs before the shared state is cleared, so GetDroppedDraggable still returns this
    // object inside End.
    End();
    TheDrag() = {};
    m_audioReference.StopAudio();
    if (m_dragAudioType) AudioController::Play(m_dragAudioType->AudioID_DragCancel);
}
