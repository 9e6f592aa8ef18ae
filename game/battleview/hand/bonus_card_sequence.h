#pragma once

#include <optional>
#include <string>

#include "engine/canvas/image.h"
#include "engine/canvas/sprite.h"
#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "engine/shown/motion/animator.h"
#include "engine/shown/motion/curve.h"
#include "engine/shown/motion/timeline.h"
#include "game/audio/playback/audio_id.h"
#include "game/battleview/hand/card.h"
#include "game/core/messages/messaging.h"
#include "game/match/players/player_deck.h"
#include "game/sim/entities/entity_handle.h"
#include "game/ui/tweens/paths/paths.h"

namespace Messages {
inline constexpr QM::Message<std::string> OnRiftdoorCardShown{"OnRiftdoorCardShown"};  // the text is empty
}

// Flies the gate's card into the hand, at the pace of the deck's own timer.
class HUDBonusCardSequence : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDBonusCardSequence>& type);

    void Play(PlayerDeck& deck, const std::string& unitId);
    bool IsPlaying() const { return static_cast<bool>(m_deck); }

    void OnCreated() override { Stop(); }
    void OnUpdate() override;

private:
    void Stop();

    engine::Ref<engine::TimelinePlayer> m_playableDirector;
    engine::Ref<engine::SceneObject> m_animatedCardRoot;
    engine::Ref<HUDCard> m_card;
    engine::Ref<BezierLerpOverTime> m_bezierCurve;
    engine::Curve m_progressCurve = engine::Curve::Linear(0, 0, 1, 1);
    AudioID m_audioOnPlay;

    EntityHandle m_deck;  // while it plays
    bool m_cardShown = false;
    std::optional<float> m_startTimer;
    std::string m_unitAudioAbilityVO;
};

// A card that burns away.
class HUDBurnCard : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDBurnCard>& type);

    void Show(engine::Ref<engine::Sprite> sprite);

private:
    engine::Ref<engine::Animator> m_animator;
    engine::Ref<engine::Image> m_cardSprite;
};
