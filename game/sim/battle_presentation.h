#pragma once

#include <exception>
#include <string>
#include <string_view>

#include "engine/base/guard.h"
#include "engine/base/math.h"
#include "game/sim/fixed/fixed.h"

class LockstepEntity;
namespace engine {
class SceneObject;
}

enum class HUDBarType {
    None = -1,
    HealthBar_Basic_Shortest,
    HealthBar_Basic_Short,
    HealthBar_Basic_Medium,
    HealthBar_Basic_Long,
    HealthBar_Tower,
    HealthBar_General,
    LevelQualityBar,
    Count,
};

// What the simulation shows and lets hear while it runs: bars, numbers, shakes, sounds. It is told, never asked, and
// changes nothing that is simulated: several simulated frames may run in one rendered frame. Every call does nothing
// until the battle view implements it.
class BattlePresentation {
public:
    virtual ~BattlePresentation() = default;
    static void Set(BattlePresentation* presentation);  // null: nothing is shown

    virtual void ShowBar(LockstepEntity& /*entity*/, HUDBarType /*type*/) {}
    virtual void ReleaseBar(LockstepEntity& /*entity*/) {}
    virtual void SetOwnerMaterials(LockstepEntity& /*entity*/, bool /*isLocalPlayer*/) {}
    virtual void PlayBurnCard(LockstepEntity& /*deck*/, int /*slot*/) {}
    virtual void SetAudioOn(bool /*on*/) {}  // the switch over all sound, off while fast-forwarding
    virtual void PlaySound(std::string_view /*soundId*/, engine::Vec3 /*position*/) {}
    virtual void PlaySoundOn(std::string_view /*soundId*/, LockstepEntity& /*entity*/) {}
    virtual void FadeOutSoundsOn(LockstepEntity& /*entity*/, float /*seconds*/) {}  // it leaves, they end by themselves
    virtual void ShowEffect(const engine::SceneObject& /*effect*/, engine::Vec3 /*gameplayPosition*/) {}
    virtual void ShowEffectOn(const engine::SceneObject& /*effect*/, LockstepEntity& /*entity*/) {}  // goes with it

private:
    friend BattlePresentation& CurrentPresentation();
};

BattlePresentation& CurrentPresentation();

// Tells the presentation. An error there is logged and ends here: were it to cut short a simulated frame on one client
// only, the two would differ from then on.
template <class Tell>
void Present(Tell&& tell) {
    engine::Guarded(nullptr, "battle presentation", [&] { tell(CurrentPresentation()); });
}
