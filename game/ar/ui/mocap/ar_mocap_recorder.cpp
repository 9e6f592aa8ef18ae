/*
 * Captures the movements of the copying unit through its bone controller. A click starts a capture
 * or ends the running one, and the end of copying finishes it as well. The held bone controller is
 * the whole recording state, from which the two buttons are shown.
 */
#include "game/ar/ui/mocap/ar_mocap_recorder.h"

#include <utility>

#include "game/ar/model/ar_mode_manager.h"

void ARMocapRecorder::Describe(engine::TypeBuilder<ARMocapRecorder>& type) {
    type.Class<ARMocapReaction>("ARMocapRecorder");
    ENGINE_FIELDS(m_startButton, m_stopButton);
    type.Operation("OnClicked", &ARMocapRecorder::OnClicked);
}

namespace {

bool IsFollowing() {
    return ARModeManager::IsInstanceCreated() && ARModeManager::Instance()->IsMocapActive();
}

}  // namespace

void ARMocapRecorder::OnClicked() {
    if (m_recorded) return Finish();
    m_recorded = IsFollowing() ? ARModeManager::Instance()->GetCurrentCharacterARMocapBoneController() : nullptr;
    if (m_recorded) m_recorded->CapturedClip().StartCapture();
    Show();
}

void ARMocapRecorder::OnMocapSwitched(bool active) {
    active ? Show() : Finish();
}

void ARMocapRecorder::Finish() {
    // Cleared first, so that a repeated Finish does no more than refresh the buttons, and Show
    // sees that the recording is over.
    if (const engine::Ref<BoneController> recorded = std::exchange(m_recorded, nullptr)) {
        MocapClipData& clip = recorded->CapturedClip();
        clip.StopCapture();
        clip.PrintData();
        // One frame alone is not shared; from two on there is a completed one.
        const bool holdsMovements = clip.Frames().size() > 1;  // the last one waits for the next pose
        if (holdsMovements) clip.ShareFile();
    }
    Show();
}

void ARMocapRecorder::Show() const {
    const bool records = m_recorded != nullptr;
    if (m_startButton) m_startButton->SetActive(!records && IsFollowing());
    if (m_stopButton) m_stopButton->SetActive(records);
}
