/*
 * Keeps a list of the enabled receivers and delivers drops to them. UIDraggable asks
 * GetClosestOverlap for a receiver and calls Enter and Exit on it as the drag moves; OnLateUpdate
 * then hands a dropped object to a receiver whose condition isn't Inactive. Joining and leaving
 * the list follow OnEnabled and OnDisabled.
 */
#include "game/ui/input/drag_receiver.h"

#include <algorithm>
#include <limits>
#include <vector>

#include "engine/base/process_state.h"
#include "game/audio/playback/audio_controller.h"
#include "game/ui/input/draggable.h"

namespace {

struct EnabledDragReceivers {
    std::vector<engine::Ref<UIDragReceiver>> list;
};

auto& AllDragReceivers() {
    return engine::ProcessState<EnabledDragReceivers>().list;
}

}  // namespace

void UIDropAudioType::Describe(engine::TypeBuilder<UIDropAudioType>& type) {
    type.Class<engine::Asset>("UIDropAudioType");
    ENGINE_FIELDS(AudioID_DropHighlight, AudioID_DropSuccess);
}

void UIDragReceiver::Describe(engine::TypeBuilder<UIDragReceiver>& type) {
    type.Class<engine::Component>("UIDragReceiver");
    ENGINE_FIELDS(m_dropAudioType);
}

UIDragReceiver* UIDragReceiver::GetClosestOverlap(const engine::RectTransform& dragRect) {
    UIDragReceiver* closest = nullptr;
    float least = std::numeric_limits<float>::infinity();
    for (const auto& receiver : AllDragReceivers()) {
        const auto* const rect = receiver ? engine::RectTransform::Of(receiver->sceneObject()) : nullptr;
        if (!rect || !Overlaps(*rect, dragRect)) continue;
        const engine::Vec3 way = rect->Position() - dragRect.Position();
        // Squared distances are enough for comparing: 4 beats 9 just as 2 beats 3. At a tie the
        // receiver that was enabled earlier stays.
        if (engine::Dot(way, way) >= least) continue;
        least = engine::Dot(way, way);
        closest = receiver.Get();
    }
    return closest;
}

bool UIDragReceiver::Overlaps(const engine::RectTransform& rt1, const engine::RectTransform& rt2) {
    const engine::Rect a = rt1.WorldRect(), b = rt2.WorldRect();
    // The overlap must have some width and height: spans 0 to 10 and 10 to 20 give 10 < 10, which
    // is no overlap.
    return std::max(a.x, b.x) < std::min(a.XMax(), b.XMax()) && std::max(a.y, b.y) < std::min(a.YMax(), b.YMax());
}

void UIDragReceiver::Enter() {
    m_pointerCondition = PointerCondition::Active;
    PlayAudioHighlight();
}

void UIDragReceiver::Exit() {
    const bool wasActive = m_pointerCondition == PointerCondition::Active;
    // The first Exit after Enter leads to Deactivating, which can still take a drop until
    // OnLateUpdate ends it. A second Exit before that goes straight to Inactive and gives the drop
    // up; UIDraggable relies on this.
    m_pointerCondition = wasActive ? PointerCondition::Deactivating : PointerCondition::Inactive;
}

void UIDragReceiver::PlayAudioHighlight() const {
    if (m_dropAudioType) AudioController::Play(m_dropAudioType->AudioID_DropHighlight);
}

void UIDragReceiver::PlayAudioDropped() const {
    if (m_dropAudioType) AudioController::Play(m_dropAudioType->AudioID_DropSuccess);
}

void UIDragReceiver::OnLateUpdate() {
    // Each receiver passes its own state, so one that isn't hovered passes false in a frame in
    // which another passes true.
    if (UIDraggable* const current = UIDraggable::GetCurrentDraggable()) {
        current->Highlight(m_pointerCondition == PointerCondition::Active);
    }
    UIDraggable* const dropped = UIDraggable::GetDroppedDraggable();
    if (dropped && m_pointerCondition != PointerCondition::Inactive) {
        m_pointerCondition =
            PointerCondition::Inactive;  // first: a drop that hides this receiver must not arrive twice
        dropped->RespondToDrop(*this);
        PlayAudioDropped();
    }
    if (m_pointerCondition == PointerCondition::Deactivating) m_pointerCondition = PointerCondition::Inactive;
}

void UIDragReceiver::OnEnabled() {
    AllDragReceivers().emplace_back(this);
}

void UIDragReceiver::OnDisabled() {
    // Exit comes first, so that an active receiver is only Deactivating when OnLateUpdate looks
    // for the drop, and is Inactive afterwards.
    Exit();
    OnLateUpdate();  // a pending drop still arrives
    std::erase(AllDragReceivers(), this);
}
