#pragma once

#include <algorithm>
#include <string>

#include "engine/base/math.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text_label.h"
#include "engine/objects/scene_object.h"
#include "engine/shown/motion/timeline.h"
#include "engine/shown/views/camera.h"
#include "game/core/pools/pool_manager.h"
#include "game/match/flow/match_configuration.h"
#include "game/sim/entities/entity_handle.h"
#include "game/ui/tweens/tweener.h"

class Player;

// What many pieces of the HUD need.

constexpr float Clamp01(float value) {
    return std::clamp(value, 0.0f, 1.0f);
}

// From 0 to 1. A whole of 0 is complete.
constexpr float Fraction(float part, float whole) {
    return whole > 0 ? Clamp01(part / whole) : 1;
}

constexpr engine::Vec3 Uniform(float scale) {
    return {scale, scale, scale};
}

void SetAlphaOf(engine::Graphic& graphic, float alpha);
void SetWidth(engine::RectTransform& rect, float width);
void SetPlainText(engine::TextLabel& label, std::string text);  // for what players wrote: never markup
engine::Vec2 PointIn(const engine::RectTransform& area,
                     engine::Vec2 parts);  // (0, 0) is its bottom left, (1, 1) its top right

void Scrub(engine::TimelinePlayer& timeline, float progress);
void PlayFromStart(engine::TimelinePlayer& timeline);

// Empty entries are passed over.
template <class Tweens>
void PlayAll(const Tweens& tweens, bool forwards, bool instant = false) {
    for (const auto& tween : tweens) {
        if (!tween) continue;
        const auto direction = forwards ? Tweener::Direction::Forward : Tweener::Direction::Reverse;
        instant ? tween->Skip(direction) : tween->Play(direction);
    }
}

template <class T>
T& TakeFromPool(const T& original, engine::SceneObject& parent) {
    T& copy = *QM::PoolManager::AllocFromPool(original);
    copy.sceneObject().SetParent(&parent, engine::Keep::LocalValues);
    copy.transform().SetLocalScale(Uniform(1));
    copy.sceneObject().SetActive(true);
    return copy;
}

template <class T>
T* EntityAs(const EntityHandle& entity) {
    return static_cast<T*>(entity.Get());
}

const MatchConfiguration& MatchConfig();
Player* SidePlayer(bool local);
bool IsMirroredDevice();  // the second of two around one table
// On that one the player's side is the red one. Two parts of the HUD that differ by their colours alone exchange them.
void ExchangeSideColors(const engine::SceneObject& local, const engine::SceneObject& remote);
engine::Camera* BattleCamera();
void PlayPitched(const std::string& audioId, int steps);  // a little higher for each step
