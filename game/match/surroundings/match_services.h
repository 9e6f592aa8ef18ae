#pragma once

#include <string>
#include <vector>

#include "engine/base/guard.h"
#include "engine/base/math.h"
#include "game/core/services/installed.h"
#include "game/core/services/tutorial_progress.h"
#include "game/player/catalogue/local_profile.h"
#include "game/sim/entities/entity_handle.h"

namespace engine {
class Collider;
class SceneObject;
}  // namespace engine
class Player;
class PlayerDeck;
class UnitBase;

enum class EmoteType { Icon, Phrase };

enum class HUDIntroPhase { None, ArenaInfo, LocalPlayerInfo, RemotePlayerInfo, BattleStart };

enum class HUDState { Hidden, IntroCamera, GeneralAbilityCinematic, EmotePick, InGame, OutroCamera, Results };

// The HUD and the placement display, as the match tells them. They never answer; without them nothing is shown.
class MatchView : public QM::Installed<MatchView> {
public:
    virtual ~MatchView() = default;

    virtual void Show(HUDState /*state*/) {}
    virtual void Hide() {}
    virtual void TriggerIntroPhase(HUDIntroPhase /*phase*/) {}  // its panel, in place of the one before
    // Where a free camera may be; outside, the picture darkens up to `maxFade`.
    virtual void SetFreeCameraFadeSettings(const std::vector<engine::Collider*>& /*allowed*/, float /*maxFade*/) {}
    virtual void HideWorldSpaceBars() {}

    virtual void InitDeck(PlayerDeck& /*deck*/) {}
    virtual void ShowEmote(const std::string& /*emoteId*/, EmoteType /*type*/, Player& /*player*/) {}
    virtual void PlayBonusCardSequence(PlayerDeck& /*deck*/, const std::string& /*unitId*/) {}
    virtual void OnRiftdoorClaimed(Player& /*owner*/) {}
    virtual engine::Vec3 CrownPositionOf(UnitBase& /*unit*/) const {
        return {};
    }  // of its health bar; for the view only
    virtual void OnTimeRemainingThresholdReached(int /*seconds*/) {}
    virtual void OnExtraTimeReached() {}
    virtual void OnGameFinished() {}
    virtual void OnOpponentLeft(Player& /*opponent*/) {}
    virtual void CombineStaticMeshes(engine::SceneObject& /*root*/) {}  // of scenery that never moves
};

// Tells the view from inside a simulated frame. An error there ends here: both clients must finish the frame alike.
template <class Tell>
void TellView(Tell&& tell) {
    engine::Guarded(nullptr, "match view", [&] { tell(MatchView::Get()); });
}
