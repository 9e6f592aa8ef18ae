#pragma once

#include <string_view>
#include <vector>

#include "engine/objects/component.h"
#include "engine/shown/motion/animation_clip.h"

namespace engine {

// Plays single clips by name on its object and what is below it, without states or parameters.
class ClipPlayer : public Component {
public:
    static void Describe(TypeBuilder<ClipPlayer>& type);

    // How far one of its clips is. While enabled it moves with the clock; one that doesn't loop ends at its end.
    struct ClipState {
        Ref<AnimationClip> clip;
        double normalizedTime = 0;
        float speed = 1;
        float weight = 1;
        bool enabled = false;
    };
    std::vector<ClipState>& States() { return m_states; }
    ClipState* FindState(std::string_view name);  // by the clip's name; valid until a clip is added
    void AddClip(Ref<AnimationClip> clip);

    void SetCurrentClip(Ref<AnimationClip> clip);

    // From its start, in place of whatever plays. False when there is no such clip.
    bool Play();  // the current one
    bool Play(std::string_view name);
    void Stop();
    bool IsPlaying() const;

    void Sample();                // shows the enabled clips where they stand now
    void Advance(float seconds);  // by hand, beyond what the clock does
    void OnAnimate() override;
    void OnEnabled() override;

private:
    void MakeStates();

    std::vector<Ref<AnimationClip>> m_clips;
    Ref<AnimationClip> m_clip;
    bool m_playsWhenEnabled = true;
    std::vector<ClipState> m_states;
    ClipPose m_pose;
};

}  // namespace engine
