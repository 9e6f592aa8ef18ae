#pragma once

#include <array>
#include <deque>
#include <vector>

#include "game/core/messages/messaging.h"
#include "game/match/flow/riftdoor_bonus_card.h"
#include "game/sim/entities/entity.h"
#include "game/units/spawning/arena_spawn_zone.h"

class Player;
class SpawnZone;

// A gate that units capture by walking through its line. Each crossing counts for its player; whose count reaches the
// threshold claims the gate for a while, and gets a free card.
class CapturePoint : public LockstepEntity, public ArenaCapturePoint {
public:
    static void Describe(engine::TypeBuilder<CapturePoint>& type);

    enum class CaptureMode { TugOfWar, Race };

    void Init(LockstepEntity* parent, FixedVec3 target) override;
    void LockstepSimulate(Fixed timeStep) override;

    bool CanCapture(const UnitBase& unit) const override;
    void AdvanceCaptureProgress(int playerIdx, UnitBase& unit, int amount) override;

    SpawnZone* InternalSpawnZone() const { return m_internalSpawnZone; }
    int StartingCaptureCount() const { return m_startingCaptureCount; }
    int CaptureThreshold() const { return m_captureThreshold; }
    int GetCurrentCaptureProgress(int playerIdx) const { return m_progress.at(static_cast<std::size_t>(playerIdx)); }
    float GetCurrentCaptureProgressAbsPercent(int playerIdx) const;
    int GetCounterIdx(int playerIdx) const { return playerIdx; }
    const RiftdoorBonusCard* GetNextRiftdoorBonusCard() const;  // none without bonus cards
    // The oldest place from which a crossing is still to be shown; none left: false.
    bool GetCaptureUnitWorldPos(engine::Vec3& pos, int playerIdx);

private:
    void InitBonusCards();
    void Claim(int playerIdx);
    void Release();
    void CheckForCapture();

    SpawnZone* m_internalSpawnZone = nullptr;
    UnitSubTypes m_subtypesThatCanCapture = UnitSubTypes::None;
    CaptureMode m_captureMode = CaptureMode::TugOfWar;
    int m_startingCaptureCount = 0;
    int m_captureThreshold = 1;
    Fixed m_ownershipTimeout;  // seconds that a claim lasts
    Fixed m_ownershipTimeoutCounter;
    int m_ownershipPlayerIdx = -1;
    std::array<int, 2> m_progress{};
    std::array<std::deque<engine::Vec3>, 2> m_captureWorldPosQueue;  // for the HUD only
    std::vector<RiftdoorBonusCard> m_bonusCards;
    std::size_t m_nextBonusCardIdx = 0;
};
const engine::EnumTable& EnumTableOf(CapturePoint::CaptureMode);

namespace Messages {

inline constexpr QM::Message<int, CapturePoint*> OnPointCaptureProgressChange{"OnPointCaptureProgressChange"};
inline constexpr QM::Message<Player*> OnRiftdoorPointCapturedEvent{"OnRiftdoorPointCapturedEvent"};
inline constexpr QM::Message<Player*> OnPointOwnershipChange{"OnPointOwnershipChange"};  // none: released

}  // namespace Messages
