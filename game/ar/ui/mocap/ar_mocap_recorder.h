#pragma once

#include "game/ar/model/bodies/bone_controller.h"
#include "game/ar/ui/mocap/ar_mocap_reactions.h"

// Records the movements that a unit copies, from one click to the next, and offers them to be shared. They end with the
// copying at the latest; without it there is no button.
class ARMocapRecorder : public ARMocapReaction {
public:
    static void Describe(engine::TypeBuilder<ARMocapRecorder>& type);
    void OnClicked();
    void OnEnabled() override { Show(); }

private:
    void OnMocapSwitched(bool active) override;
    void Finish();
    void Show() const;

    engine::Ref<engine::SceneObject> m_startButton, m_stopButton;
    engine::Ref<BoneController> m_recorded;  // while it records
};
