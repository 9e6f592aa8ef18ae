#pragma once

#include <string>

#include "engine/shown/motion/animator.h"
#include "game/frontend/rewards/content_info.h"
#include "game/ui/tweens/tweener.h"

// One of the rewards among which a quest lets the player choose: so many cards, or a secret.
class ChoosableQuestReward : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ChoosableQuestReward>& type);

    void TogglePulseTweener(bool enabled);
    void RunClaimAnim() { Run("Claim"); }
    void RunDimAnim() { Run("Dim"); }
    void ResetAnims() { Run("Reset"); }
    void ShowUnit(const std::string& unitID, int count);
    void ShowMystery();

private:
    void Run(std::string_view trigger);

    engine::Ref<ContentInfoUnit> m_unitContent;
    engine::Ref<engine::SceneObject> m_cardCountRoot, m_mysteryOverlay;
    engine::Ref<Tweener> m_pulseTweener;
    engine::Ref<engine::Animator> m_animator;
};
