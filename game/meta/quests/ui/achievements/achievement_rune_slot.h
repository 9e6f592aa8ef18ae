#pragma once

#include <string>

#include "engine/canvas/image.h"
#include "engine/shown/models/particle_system.h"
#include "game/ui/tweens/tweener_group.h"

// A rune around a chapter's comet. It is lit, for good, once its achievement has been claimed.
class AchievementRuneSlot : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<AchievementRuneSlot>& type);
    static constexpr const char* c_achievementAudioPrefix = "Achievement_Emblem";

    void Assign(engine::Ref<engine::Sprite> sprite, int suffix);
    void Show(bool withEffects);

private:
    engine::Ref<engine::Image> m_iconImage;
    engine::Ref<TweenerGroup> m_revealTweeners;
    engine::Ref<engine::ParticleSystem> m_revealParticleSystem;

    std::string m_audioOnReveal;
};
