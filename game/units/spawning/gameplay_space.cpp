/*
 * Converts points between simulated space and the world by the gameplay view's matrix, which is
 * fetched on each call, so a moved view counts at once.
 */
#include "game/units/spawning/gameplay_space.h"

#include "game/units/spawning/battle_host.h"

engine::Matrix4 GameplayToWorldMatrix() {
    const engine::SceneObject* view = BattleHost::Get().GameplayView();
    return view ? view->transform().LocalToWorld() : engine::Matrix4();
}

engine::Vec3 GameplaySpaceToWorldSpace(engine::Vec3 place) {
    return GameplayToWorldMatrix().Point(place);
}

engine::Vec3 WorldSpaceToGameplaySpace(engine::Vec3 place) {
    return GameplayToWorldMatrix().Inverse().Point(place);
}
