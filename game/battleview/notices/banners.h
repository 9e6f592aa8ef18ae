/*
 * Declares the components that announce a general's ability and the grant of extra power. The
 * ability notices are started by a call to Trigger, the extra power notice by a message it listens
 * for, and both end by themselves in OnUpdate.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/canvas/text_label.h"
#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "engine/objects/transform.h"
#include "engine/shown/motion/animator.h"
#include "engine/shown/motion/clip_player.h"
#include "engine/shown/motion/timeline.h"
#include "game/audio/playback/audio_id.h"
#include "game/core/messages/listening.h"
#include "game/match/players/player.h"
#include "game/units/animation/animation_event_dispatcher.h"

// Tells that a general uses its ability, and hides when its timeline has ended.
class HUDAbilityWarning : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDAbilityWarning>& type);

    void Trigger(const Player& plr);

    void OnUpdate() override;

private:
    // Its duration decides how long the notice stays up.
    engine::Ref<engine::TimelinePlayer> m_playableDirector;
    engine::Ref<engine::TextLabel> m_unitUsesText;
    engine::Ref<engine::TextLabel> m_abilityText;
};

// Chooses which side's notice to start; the notices then run without it.
class HUDAbilityWarnings : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDAbilityWarnings>& type);

    // Call it before the first Trigger, since it hides every notice, running ones too.
    void Init();
    void Trigger(const Player& plr);

private:
    std::vector<engine::Ref<HUDAbilityWarning>> m_playerWarnings;  // the local player's, then the other's
};

// Announces extra power with a lightning that strikes the resource bar.
class HUDExtraPowerController : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDExtraPowerController>& type);

    void OnCreated() override;
    void OnStarted() override;
    void OnUpdate() override;
    void OnDestroyed() override;

private:
    void OnExtraPowerGranted();
    // Called by the event dispatcher for the key below, at the moment the animation has reached
    // the strike.
    void OnLightningEffectFinished();
    void ShowMessage(bool shown);
    void PlaceLightning();

    engine::Ref<engine::SceneObject> m_extraPowerMessage;
    engine::Ref<engine::SceneObject> m_extraPowerEffect;
    engine::Ref<engine::Animator> m_extraPowerAnimator;
    engine::Ref<AnimationEventDispatcher> m_extraPowerEventDispatcher;
    std::string m_extraPowerEventDispatcherKey;
    engine::Ref<engine::ClipPlayer> m_extraPowerEffectAnimation;
    engine::Ref<engine::Transform> m_lightning;
    // The two points are only read; the lightning is what moves.
    engine::Ref<engine::Transform> m_lightningStartPoint;
    engine::Ref<engine::Transform> m_lightningEndPoint;
    AudioID m_audioToPlay;

    // True while the message is up, possibly even before OnStarted. ShowMessage alone changes it,
    // so it agrees with the message's visibility.
    bool m_triggered = false;
    QM::Listening m_listening;
};
