#pragma once

#include <string>

#include "engine/canvas/rect_transform.h"
#include "engine/content/content.h"
#include "game/audio/playback/audio_id.h"

class UIDropAudioType : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<UIDropAudioType>& type);

    AudioID AudioID_DropHighlight;
    AudioID AudioID_DropSuccess;
};

// A rectangle that a UIDraggable can be dropped on. One that was left in the very frame of the drop still gets it.
class UIDragReceiver : public engine::Component {
public:
    enum class PointerCondition { Inactive, Active, Deactivating };

    static void Describe(engine::TypeBuilder<UIDragReceiver>& type);

    // Of the enabled ones that it overlaps, the one whose pivot is nearest; or none.
    static UIDragReceiver* GetClosestOverlap(const engine::RectTransform& dragRect);
    static bool Overlaps(const engine::RectTransform& rt1, const engine::RectTransform& rt2);  // touching is not enough

    PointerCondition Condition() const { return m_pointerCondition; }
    void Enter();
    void Exit();
    void PlayAudioHighlight() const;
    void PlayAudioDropped() const;

    void OnLateUpdate() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    engine::Ref<UIDropAudioType> m_dropAudioType;

    PointerCondition m_pointerCondition = PointerCondition::Inactive;
};
