#pragma once

#include <vector>

#include "engine/canvas/image.h"
#include "game/ui/tweens/tweener.h"

class Player;

// How far the opponent has loaded, a segment for each milestone. It appears once the player has had to wait.
class LoadingBar : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<LoadingBar>& type);

    static constexpr float c_revealTime = 3;  // seconds

    void Init();

    void OnCreated() override { m_rootObject->SetActive(false); }
    void OnUpdate() override;

private:
    void LightSegments();

    std::vector<engine::Ref<engine::Image>> m_segments;
    engine::Ref<engine::Sprite> m_emptySegment, m_litSegment;
    engine::Ref<Tweener> m_showTweener;
    engine::Ref<engine::SceneObject> m_rootObject;

    engine::Ref<Player> m_player, m_opponent;  // none before Init, and once the match is unloaded
    float m_revealTimer = 0;
};
