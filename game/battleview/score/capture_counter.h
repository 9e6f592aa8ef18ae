/*
 * Holds the state for counting one side's gate crossings in the battle HUD and for the sparkles
 * that fly to the counter. The sparkles move along a curve position that starts at 0 and ends the
 * flight at 1. The counter keeps the real count, the goal and the displayed count as separate
 * numbers, so the display can trail the match while the counting routine runs. One timeline player
 * serves both the timeline for a step and the one for the reached goal.
 */
#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/math.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text_label.h"
#include "engine/objects/component.h"
#include "engine/objects/transform.h"
#include "engine/shown/models/particle_system.h"
#include "engine/shown/motion/curve.h"
#include "engine/shown/motion/timeline.h"
#include "engine/time/routine.h"
#include "game/audio/playback/audio_id.h"
#include "game/battleview/hand/card.h"
#include "game/battleview/score/capture_bar.h"
#include "game/core/messages/listening.h"
#include "game/core/pools/pool.h"
#include "game/match/arena/capture_point.h"
#include "game/match/players/player.h"
#include "game/ui/tweens/paths/paths.h"
#include "game/widgets/display/rarity/recursive_saturation.h"
#include "game/widgets/parts.h"

// Flies from the unit that crossed the gate to the counter.
class HUDCaptureSparkles : public QM::Poolable {
public:
    static void Describe(engine::TypeBuilder<HUDCaptureSparkles>& type);

    // Both ends must be given in the same space, that of the HUD, so a position in the arena has
    // to be converted first.
    void Init(engine::Vec3 sourcePosInHUDWorldSpace, engine::Vec3 targetPosInHUDWorldSpace, int playerIdx);
    bool IsComplete() const { return m_curvePosition >= 1; }

    void OnUpdate() override;

private:
    engine::Ref<engine::Image> m_crownImage;
    std::vector<engine::Ref<engine::ParticleSystem>> m_particles;
    // The default rises from 0 to 1 and is slow at both ends.
    engine::Curve m_speedLerpCurve = engine::Curve::EaseInOut(0, 0, 1, 1);
    engine::Curve m_scaleLerpCurve = engine::Curve::Constant(1);
    engine::Ref<BezierLerpOverTime> m_bezierComp;

    // The initialiser runs only at construction. An object that the pool hands out again still
    // holds the last flight's value until it is set anew, and IsComplete goes by it.
    float m_curvePosition = 0;
    float m_lerpDuration = 0;
};

// The card that the gate will award next. It gains colour as one side's crossings are counted.
class HUDCaptureCounter : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDCaptureCounter>& type);

    using Player = HUDCaptureBar::Player;

    // The function is moved into the member, and a later call replaces an earlier one.
    void SetOnPlaySequence(std::function<void()> play) { m_onPlayCardSequence = std::move(play); }
    int DisplayedCount() const { return m_displayedCount; }

    void OnUpdate() override;
    void OnDestroyed() override;

private:
    void Init();
    const char* CardMessage() const;
    void OnBeginCardAnim() { CallOnce(m_onPlayCardSequence); }
    void RiftdoorUpdated(int playerIdx, CapturePoint* point);
    // Static, with the counter passed as a Ref by value: the routine's frame keeps its own
    // reference across its waits and does not lean on a bare this pointer.
    static engine::Routine Increment(engine::Ref<HUDCaptureCounter> self);
    bool CountOne();  // true: the goal is reached, and its timeline has begun
    void EndActivation();
    void RefreshCounter();
    void RefreshCardArt();
    void PlayTimeline(const engine::Ref<engine::Timeline>& timeline);
    void PlayAudioWithPitchChange(const std::string& audioId) const;

    Player m_player = Player::Local;
    engine::Ref<HUDCard> m_card;
    engine::Ref<engine::TextLabel> m_captureCountText;
    engine::Color m_textColor;
    engine::Ref<HUDCaptureSparkles> m_sparklesTemplate;
    float m_cardBrightness = 0;
    engine::Ref<engine::Transform> m_sparklesTarget;
    engine::Ref<engine::TimelinePlayer> m_playableDirector;
    engine::Ref<engine::Timeline> m_timelineIncrement;
    engine::Ref<engine::Timeline> m_timelineActivate;
    // The sounds for a step and for the sparkles come in a pair, one for each side, while the
    // reached goal has a single sound for both.
    AudioID m_audioOnIncrementAlly;
    AudioID m_audioOnIncrementEnemy;
    AudioID m_audioOnSparkleAlly;
    AudioID m_audioOnSparkleEnemy;
    AudioID m_audioOnReachCounter;

    engine::Ref<RecursiveSaturation> m_saturation;
    engine::Ref<CapturePoint> m_capturePoint;
    int m_playerIdx = -1;  // until it is initialised
    int m_captureCount = -1;
    int m_captureGoal = -1;
    // Starts at 0 and not at -1 like the real count, so DisplayedCount gives a usable number
    // before anything has been counted.
    int m_displayedCount = 0;
    bool m_activateTimelinePlaying = false;
    std::function<void()> m_onPlayCardSequence;

    // Declared last and therefore destroyed first, while the callback and the references above
    // still exist.
    QM::Listening m_listening;
};
