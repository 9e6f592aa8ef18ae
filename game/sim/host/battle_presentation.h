#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/base/guard.h"
#include "engine/base/math.h"
#include "engine/fixed/fixed.h"
#include "engine/types/enum_table.h"
#include "game/core/services/installed.h"

class LockstepEntity;
enum class FreezeStyle;
enum class HitFXStyle;
enum class PlacementResult;
namespace engine {
class Asset;
class Component;
class SceneObject;
}  // namespace engine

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
const engine::EnumTable& EnumTableOf(HUDBarType);

enum class CameraShake { Small, Medium, Big };
enum class HUDCombatTextStyle { Default, RapidFire, Heal, CriticalStrike };

// What a battle shows and lets hear, in four parts. Each is told and changes nothing that is simulated: several
// simulated frames may run in one rendered frame. Every call does nothing until its part is handed in.

// What the simulation asks of the cameras.
class BattleShots : public QM::Installed<BattleShots> {
public:
    virtual ~BattleShots() = default;

    virtual void ShakeCamera(CameraShake /*size*/) {}  // the one for gameplay: unseen during a sequence or a zoom
    virtual void ShakeActiveCamera(CameraShake /*size*/) {}
    virtual void TriggerGeneralAbilitySequence() {}  // the battle's input runs it
    virtual void BeginGeneralAbilitySequence() {}    // the ability starts
    virtual void EndGeneralAbilitySequence() {}
    virtual void PlayGeneralAbilityCamera(LockstepEntity& /*general*/) {}  // its sequence, without the picture
};

// How units and the ground look.
class BattleLooks : public QM::Installed<BattleLooks> {
public:
    virtual ~BattleLooks() = default;

    virtual bool IsWatched() const { return false; }
    virtual void SetOwnerMaterials(LockstepEntity& /*entity*/, bool /*isLocalPlayer*/) {}
    virtual void SetFrozenLook(LockstepEntity& /*unit*/, FreezeStyle /*style*/) {}  // None: it thaws
    virtual void StartReveal(LockstepEntity& /*unit*/, float /*seconds*/) {}
    virtual void StartDissolve(LockstepEntity& /*unit*/, float /*seconds*/) {}
    virtual void FlashHit(LockstepEntity& /*unit*/, HitFXStyle /*style*/) {}
    virtual void AddBlobShadow(LockstepEntity& /*entity*/, int /*id*/, float /*width*/, float /*length*/) {}
    virtual void ReleaseBlobShadows(LockstepEntity& /*entity*/) {}
    virtual void SpawnDecal(std::string_view /*typeName*/, engine::Vec3 /*gameplayPosition*/) {}
    virtual void ShowEffect(const engine::SceneObject& /*effect*/, engine::Vec3 /*gameplayPosition*/) {}
    virtual void ShowEffectOn(const engine::SceneObject& /*effect*/, LockstepEntity& /*entity*/) {}  // goes with it
    virtual void ClearBlobShadows() {}
    virtual void InitDecals(engine::Component* /*decalPlane*/) {}

    // --- Towers: their models and ruins, of which either the normal or the augmented-reality ones are seen
    virtual bool IsARActive() const { return false; }  // the arena is seen in augmented reality
    virtual void ShowOnlyInView(engine::SceneObject& /*object*/, bool /*augmentedReality*/) {}
};

// While nobody does, effects and views spare themselves their work.
inline bool IsBattleWatched() {
    return BattleLooks::Get().IsWatched();
}

// Everything that is heard.
class BattleSound : public QM::Installed<BattleSound> {
public:
    virtual ~BattleSound() = default;

    virtual void SetAudioOn(bool /*on*/) {}  // the switch over all sound, off while fast-forwarding
    virtual void PlaySound(std::string_view /*soundId*/, engine::Vec3 /*position*/) {}
    virtual void PlaySoundOn(std::string_view /*soundId*/, LockstepEntity& /*entity*/) {}
    virtual void PlayBaseImpactAudio(LockstepEntity& /*target*/) {}                 // a player's entity was hit
    virtual void FadeOutSoundsOn(LockstepEntity& /*entity*/, float /*seconds*/) {}  // it leaves, they end by themselves
    // A source has one sound at a time: the one that it plays already goes on, another takes its place.
    virtual void SwitchSound(engine::Component& /*source*/, std::string_view /*soundId*/, LockstepEntity& /*heardOn*/,
                             float /*fadeOutSeconds*/) {}
    virtual void StopSound(engine::Component& /*source*/, float /*fadeOutSeconds*/) {}
    virtual void PauseAudioOnFreezeGame(bool /*paused*/) {}

    // --- Units
    // In place of the line before. Answers its length in seconds, 0 when nothing is heard.
    virtual float PlayVoiceLine(LockstepEntity& /*unit*/, std::string_view /*soundId*/) { return 0; }
    virtual void StopSoundsOn(LockstepEntity& /*unit*/) {}  // its voice, its animations and what is attached to it
    virtual void MuteSoundsOn(LockstepEntity& /*unit*/, float /*seconds*/) {}  // they go on unheard
    virtual void UnmuteSoundsOn(LockstepEntity& /*unit*/, float /*seconds*/) {}
    virtual void SetChargeFootsteps(LockstepEntity& /*unit*/, bool /*charging*/) {}

    // --- The player's cards
    virtual void OnCardSelected(bool /*selected*/) {}
    // Asked for in each frame of a placement: the loop that plays already goes on.
    virtual void PlayCardPlacementAudioLoop() {}
    virtual void StopCardPlacementAudioLoop(float /*fadeOutSeconds*/) {}
    virtual void PlayCardPlacementResultAudio(PlacementResult /*result*/) {}
};

// The HUD's bars, numbers and buttons.
class BattlePresentation : public QM::Installed<BattlePresentation> {
public:
    virtual ~BattlePresentation() = default;

    virtual void ShowBar(LockstepEntity& /*entity*/, HUDBarType /*type*/) {}
    virtual void ReleaseBar(LockstepEntity& /*entity*/) {}
    // The health bar pulses between both colours. It keeps those that it has until they are reset.
    virtual void TintBar(LockstepEntity& /*entity*/, engine::Color /*fill*/, engine::Color /*secondary*/) {}
    virtual void ResetBarTint(LockstepEntity& /*entity*/) {}
    virtual void PlayBurnCard(LockstepEntity& /*deck*/, int /*slot*/) {}

    // --- Generals
    virtual void HideEmotesPicker() {}
    virtual void ShowGeneralFrozen(LockstepEntity& /*general*/, bool /*frozen*/) {}
    virtual void WarnOfGeneralAbility(LockstepEntity& /*general*/) {}
    virtual void ShowAbilityBar(LockstepEntity& /*general*/, engine::Asset& /*config*/) {}
    // How high the ability's button stands as it pulses; none without a button.
    virtual std::optional<float> AbilityButtonHeight(LockstepEntity& /*general*/) { return {}; }

    // --- Health
    // In the colours of the entity's player.
    virtual void SpawnCombatText(LockstepEntity& /*entity*/, engine::Vec3 /*position*/, std::string_view /*text*/,
                                 HUDCombatTextStyle /*style*/, bool /*isCritical*/) {}
};

// Runs what is only shown; `tell` takes the part that it tells, or nothing. An error there is logged and ends here:
// were it to cut short a simulated frame on one client only, the two would differ from then on.
template <class Tell>
void Present(Tell&& tell) {
    engine::Guarded(nullptr, "battle presentation", [&] {
        if constexpr (std::is_invocable_v<Tell, BattleLooks&>) {
            tell(BattleLooks::Get());
        } else if constexpr (std::is_invocable_v<Tell, BattleShots&>) {
            tell(BattleShots::Get());
        } else if constexpr (std::is_invocable_v<Tell, BattleSound&>) {
            tell(BattleSound::Get());
        } else if constexpr (std::is_invocable_v<Tell, BattlePresentation&>) {
            tell(BattlePresentation::Get());
        } else {
            tell();
        }
    });
}
