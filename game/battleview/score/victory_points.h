/*
 * Pairs a pooled flying point with the display of one side that sends it off. The display starts a
 * flight with Play, polls IsPlaying until it is over and only then raises its count. The point
 * knows nothing of the display: it gets its places and its score through Play and keeps its own
 * time.
 */
#pragma once

#include <vector>

#include "engine/base/math.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/sprite.h"
#include "engine/canvas/text_label.h"
#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "engine/objects/transform.h"
#include "engine/shown/motion/animation_clip.h"
#include "engine/time/routine.h"
#include "game/audio/playback/audio_id.h"
#include "game/core/messages/listening.h"
#include "game/core/pools/pool.h"
#include "game/match/players/player.h"
#include "game/sim/entities/entity_faction.h"
#include "game/sim/entities/entity_reference.h"

// A point on its way from a health bar to its slot. Its clip drives the way, and is as long as its life.
class HUDAnimatedVictoryPoint : public QM::Poolable {
public:
    static void Describe(engine::TypeBuilder<HUDAnimatedVictoryPoint>& type);

    // Without a start it comes from the screen's bottom left, without an end it goes to the top right.
    void Play(const engine::Transform* startTransform, engine::Transform* endTransform, int newScore,
              bool extraHighlighting);
    // Follows from the remaining time alone, so it is false before the first Play and again as
    // soon as the time is used up.
    bool IsPlaying() const { return m_timeLeft > 0; }
    void SetExtraHighlightingActive(bool active);
    static engine::Vec3 CalcMiddlePos(engine::Vec3 botLeft, engine::Vec3 topRight, engine::Vec3 startPos);

    void OnUpdate() override;
    // Placed late in the frame, so that changes which the updates made to m_positionLerp or to the
    // slot's place already count.
    void OnLateUpdate() override { UpdatePosition(); }

    // Progress from 0 at the start to 1 at the end, with the middle position at 0.5.
    float m_positionLerp = 0;

private:
    void UpdatePosition();

    std::vector<engine::Ref<engine::SceneObject>> m_extraHighlighting;
    engine::Ref<engine::AnimationClip> m_animClip;
    AudioID m_audioOnStart;
    AudioID m_audioForBar;
    // Seconds before the end of the flight. If this is longer than the clip, the sound plays in
    // the first update.
    float m_timeBetweenBarAudioAndEnd = 0.5f;

    engine::Vec3 m_startPos;
    engine::Vec3 m_midPos;
    engine::Vec3 m_endPos;
    // Can be empty, and m_endPos is then the goal.
    engine::Ref<engine::Transform> m_endPosTransform;
    float m_timeLeft = 0;
    int m_score = 0;
    bool m_barAudioPlayed = false;
};

// One side's name and victory points.
class HUDVictoryPoints : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDVictoryPoints>& type);

    void Init(Player& player);
    void ExchangeColors(HUDVictoryPoints& other);
    void UpdateVictoryPointCount(int points);  // never fewer than were shown
    int ShownPoints() const { return m_shownPoints; }
    void OnVictoryPointExtraHighlighting(bool active);

    std::vector<engine::RectTransform*> GetVictoryPointTransforms() const;
    void ToggleVictoryPointSlots(bool slotsActive);
    void ToggleNamesVisisble(bool isActive);

    void OnDestroyed() override;

private:
    void OnScoreChanged(EntityFaction faction, int newScore, LockstepEntityReference* entityDamaged);
    void ShowScore(int newScore, const engine::Transform* marker);
    // The point is passed by value so that the routine holds its own reference while it waits. It
    // uses this component after the wait, so the component has to outlive the routine.
    engine::Routine ShowWhenLanded(engine::Ref<HUDAnimatedVictoryPoint> point, int score);

    engine::Ref<engine::TextLabel> m_nameLabel;
    engine::Ref<engine::TextLabel> m_guildLabel;
    // In the order of the score: the slot at index 0 fills with the first point.
    std::vector<engine::Ref<engine::Image>> m_victoryPointSlots;
    engine::Ref<engine::Sprite> m_filledSprite;
    engine::Ref<engine::Sprite> m_emptySprite;
    engine::Ref<HUDAnimatedVictoryPoint> m_animatedVictoryPointTemplate;

    // Init replaces this with the player's faction, by which score messages are filtered.
    EntityFaction m_faction = EntityFaction::Neutral;
    // Only grows. It changes when a point lands, so it can be behind the real score during a
    // flight.
    int m_shownPoints = 0;
    bool m_useExtraHighlighting = false;
    // The flight that was started last. Earlier ones that are still in the air can no longer be
    // reached through it.
    engine::Ref<HUDAnimatedVictoryPoint> m_cachedAnimatedVictoryPoint;
    QM::Listening m_listening;
};
