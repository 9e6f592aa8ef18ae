#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/base/math.h"
#include "game/core/data/data_object.h"
#include "game/core/services/installed.h"
#include "game/core/services/match_dialogs.h"
#include "game/match/flow/match_result.h"
#include "game/online/requests/properties/match_settings.h"

namespace engine {
class Camera;
}
class GeneralUnit;
class HeroUnit;
class Player;

// What a match needs of the application around it. Each class is handed in by the folder that implements it; until then
// the one that does nothing answers, and a match without an application runs from its start to its end.

// The phases of the application; from PrepareGame on a match leads it. Messages and stored settings know the numbers.
enum class GameStates {
    None = -1,  // whatever follows from the present one
    Boot = 0,
    CleanUp = 1,  // in the place of Boot, after a reload
    BundlePreload = 2,
    WaitForAuth = 3,
    Login = 4,
    BundlesCheckProgress = 6,
    BundlesCheckProgressFE = 7,  // only ever asked for: BundlesCheckProgress, and on to the front end
    PrepareGame = 8,
    ArenaLoader = 9,
    WaitForPlayers = 10,
    InGame = 11,
    ExitingGame = 12,
    Disconnected = 13,
    GameResults = 14,
    FrontEnd = 15,
};
const engine::EnumTable& EnumTableOf(GameStates);

// The application's state machine, its scenes and its loading screens.
class ApplicationFlow : public QM::Installed<ApplicationFlow> {
public:
    virtual ~ApplicationFlow() = default;

    virtual void UpdateState(GameStates /*requested*/) {}  // done when the call returns
    virtual void ReloadGame() {}
    virtual void DelayReloadsUntilExit() {}  // a reload first leaves the match
    virtual void StartProgressCheck() {}     // after a match: the next tutorial battle, or the front end
    virtual void SetReturnScreen(const std::string& /*screen*/) {}
    virtual void UnloadArena(std::function<void()> unloaded) { unloaded(); }
    virtual void OnUnloadArena() {}  // its scene is gone: what was downloaded for it may go, too

    virtual void DismissLoadingScreen(bool /*fadeOut*/) {}
    virtual void ShowLoadingScreen() {}
    virtual bool IsLoadingScreenFading() const { return false; }
};

// The cameras of a battle and their cinematic sequences.
class BattleCameras : public QM::Installed<BattleCameras> {
public:
    virtual ~BattleCameras() = default;

    virtual void Init(Player& /*localPlayer*/) {}  // the intro begins
    virtual bool IsCinematicCameraActive() const { return false; }
    virtual bool HasIntroCameraFinished() const { return true; }
    virtual void PlayGeneralDefeat(GeneralUnit& /*loser*/) {}
    virtual void PlayGeneralVictory(GeneralUnit& /*winner*/) {}
    virtual void PlayArenaOutro() {}
    virtual void Disable() {}
    virtual bool IsArActive() const { return false; }

    // --- For the player's input
    virtual engine::Camera* GetMainCamera() const {
        return nullptr;
    }  // without it, nothing on the arena can be touched
    virtual bool IsAbilityCameraActive() const { return false; }
    virtual void SetZoomParams(bool /*zoomIn*/, bool /*constrainToTerritory*/, float /*cursorRaise*/) {}
    virtual void SetZoomedCamera(bool /*enable*/, engine::Vec3 /*target*/) {}  // in parts of the screen
    virtual void InitHeroTrackingCamera(HeroUnit* /*hero*/, float /*targetAreaRadius*/) {}
    virtual void LeavePlacementCamera() {}
    virtual void PlayGeneralAbility(GeneralUnit& /*general*/) {}
    virtual void CycleGameplayCameras() {}
};

// The account and the online services, beyond requests and the real-time session.
class MatchBackend : public QM::Installed<MatchBackend> {
public:
    virtual ~MatchBackend() = default;

    virtual bool IsAuthenticated() const { return true; }
    virtual bool HasAuthenticatedOnceAndCompatible() const { return false; }
    virtual bool ArePropertiesLoaded() const { return false; }
    virtual std::optional<AchievementSettings> Achievements() const { return std::nullopt; }
    virtual std::string UserDeviceId() const { return {}; }
    virtual void LogOut() {}
    virtual void LogDisconnect(const std::string& /*reason*/) {}
    // Lowers the tier to one whose arena is on this device.
    virtual QM::QMDataObjectPtr VerifyGameSettings(QM::QMDataObjectPtr settings) const { return settings; }
};

// What the player's quests make of a match.
class BattleQuests : public QM::Installed<BattleQuests> {
public:
    virtual ~BattleQuests() = default;

    virtual void StartRunning(Player& /*local*/, Player& /*remote*/) {}
    virtual void StopRunning(bool /*reportProgress*/) {}
    virtual bool IsRunning() const { return false; }
};

// Whoever else is told how a match goes.
class MatchBystanders : public QM::Installed<MatchBystanders> {
public:
    virtual ~MatchBystanders() = default;

    virtual void CountOutcomeForStarterPack(MatchResult::Outcome /*outcome*/) {}
    virtual void BattleCountCompleted(int /*matchesPlayed*/) {}
    virtual void PlayerTierUp(int /*tier*/) {}
    virtual void SetPresence(const std::string& /*code*/) {}
    virtual void StopRecordingAndPreview() {}
    virtual void LogMemory() {}  // the battle has begun
    virtual void ShowDebugText(const std::string& /*text*/) {}
};
