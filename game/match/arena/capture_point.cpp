/*
 * Counts crossings per player and turns a full count into ownership of the spawn zone on the same
 * object. AdvanceCaptureProgress raises a count, Claim hands over the zone and a card, and Release
 * takes the zone back: at once if no timeout is set, otherwise when LockstepSimulate has run the
 * timer down. Player indices must be 0 or 1, since the counts sit in an array of two.
 */
#include "game/match/arena/capture_point.h"

#include "game/match/arena/spawn_zone.h"
#include "game/match/flow/game_manager.h"
#include "game/match/players/player_deck.h"
#include "game/sim/entities/entity_manager.h"
#include "game/units/kinds/unit_base.h"

const engine::EnumTable& EnumTableOf(CapturePoint::CaptureMode) {
    static constexpr engine::EnumMember members[] = {{"TugOfWar", 0}, {"Race", 1}};
    static constexpr engine::EnumTable table{"CapturePoint.CaptureMode", members};
    return table;
}

void CapturePoint::Describe(engine::TypeBuilder<CapturePoint>& type) {
    type.Class<LockstepEntity>("CapturePoint");
    type.Field("UnitSubtypesThatCanCapture", &CapturePoint::m_subtypesThatCanCapture);
    ENGINE_FIELDS(m_captureMode, m_startingCaptureCount, m_captureThreshold, m_ownershipTimeout);
}

void CapturePoint::Init(LockstepEntity* parent, FixedVec3 target) {
    LockstepEntity::Init(parent, target);
    InitBonusCards();
    m_internalSpawnZone = GetComponent<SpawnZone>();
    // Both start from the same count, in TugOfWar as well; there the counts become opposites with
    // the first crossing.
    m_progress.fill(m_startingCaptureCount);
    m_captureWorldPosQueue = {};
    m_ownershipTimeoutCounter = Fixed::Zero;
    m_ownershipPlayerIdx = -1;
}

void CapturePoint::InitBonusCards() {
    constexpr int c_swaps = 10;
    m_bonusCards = GameManager::Instance()->RiftdoorBonusCards();
    m_nextBonusCardIdx = 0;
    const int count = static_cast<int>(m_bonusCards.size());
    if (count < 2) return;
    // Each swap takes two draws from the match's lockstep generator, 20 in all, and fewer than two
    // cards take none. Changing c_swaps therefore shifts what later users of the generator get.
    QM::Random& random = LockstepManager::Instance()->GameRNG();
    for (int i = 0; i < c_swaps; ++i) {
        const auto first = static_cast<std::size_t>(random.Range(0, count));
        const auto second = static_cast<std::size_t>(random.Range(0, count));
        std::swap(m_bonusCards[first], m_bonusCards[second]);
    }
}

// --- Crossings

bool CapturePoint::CanCapture(const UnitBase& unit) const {
    return LockstepEntityManager::SubtypeContainsMask(unit.UnitSubtypes, m_subtypesThatCanCapture);
}

void CapturePoint::AdvanceCaptureProgress(int playerIdx, UnitBase& unit, int amount) {
    // An inactive gate ignores crossings altogether: no count, no position and no message.
    if (!sceneObject().IsActiveInHierarchy()) return;
    int& own = m_progress.at(static_cast<std::size_t>(playerIdx));
    own += amount;
    TellView([&](MatchView& view) {
        m_captureWorldPosQueue[static_cast<std::size_t>(playerIdx)].push_back(view.CrownPositionOf(unit));
    });

    const bool claims = own >= m_captureThreshold;
    if (claims) {
        // Anything above the threshold is dropped: at 9 of 10, an amount of 3 leaves 10, not 12.
        // This has to come before the opponent's count is derived from it.
        own = m_captureThreshold;
        Claim(playerIdx);
    }
    // One side's gain is the other's loss. From 0 each, two crossings by player 0 give 2 and -2;
    // one by player 1 then gives 1 and -1. In Race the other count stays as it is.
    if (m_captureMode == CaptureMode::TugOfWar) m_progress[static_cast<std::size_t>(1 - playerIdx)] = -own;
    QM::Messaging::Dispatch(Messages::OnPointCaptureProgressChange, playerIdx, this);
    QM::Messaging::Dispatch(Messages::OnRiftdoorPointCapturedEvent, GameManager::Instance()->GetPlayer(playerIdx));
    // Comes last, so that the listeners above still read the full count; Release then resets it to
    // 0.
    if (claims && m_ownershipTimeout <= Fixed::Zero) Release();
}

// --- Ownership

void CapturePoint::Claim(int playerIdx) {
    class Player* owner = GameManager::Instance()->GetPlayer(playerIdx);
    if (!m_bonusCards.empty()) {
        const GameManager::RiftdoorBonusCard& card = m_bonusCards[m_nextBonusCardIdx];
        // Both players draw from one sequence, which starts over at its end: with 3 cards, index 2
        // is followed by 0.
        m_nextBonusCardIdx = (m_nextBonusCardIdx + 1) % m_bonusCards.size();
        owner->Deck()->BeginAwardBonusCard(card.m_unitId, card.m_level);
    }
    m_internalSpawnZone->SetOwningPlayer(playerIdx);
    // Set anew by each claim, so one made while the gate is already owned restarts the time.
    m_ownershipTimeoutCounter = m_ownershipTimeout;
    m_ownershipPlayerIdx = playerIdx;
    TellView([=](MatchView& view) { view.OnRiftdoorClaimed(*owner); });
    QM::Messaging::Dispatch(Messages::OnPointOwnershipChange, owner);
}

void CapturePoint::Release() {
    m_internalSpawnZone->ClearOwningPlayer();
    // Without a recorded owner no count changes, but the zone is still cleared and the release
    // announced. With one, the count is reset before the message, so listeners read 0.
    if (m_ownershipPlayerIdx >= 0) {
        const int owner = std::exchange(m_ownershipPlayerIdx, -1);
        m_progress[static_cast<std::size_t>(owner)] = 0;
        QM::Messaging::Dispatch(Messages::OnPointCaptureProgressChange, owner, this);
    }
    QM::Messaging::Dispatch(Messages::OnPointOwnershipChange, nullptr);
}

void CapturePoint::LockstepSimulate(Fixed timeStep) {
    LockstepEntity::LockstepSimulate(timeStep);
    // Once a step takes the counter to zero or below, this condition no longer holds, so a claim
    // runs out only once.
    if (m_ownershipTimeout > Fixed::Zero && m_ownershipTimeoutCounter > Fixed::Zero) {
        m_ownershipTimeoutCounter -= timeStep;
        if (m_ownershipTimeoutCounter <= Fixed::Zero) Release();
    }
    // After the timer, so that a count already at the threshold can claim in the very step in
    // which the last claim ended.
    CheckForCapture();
}

// A count that starts at the threshold claims without any crossing.
void CapturePoint::CheckForCapture() {
    for (const class Player* player : GameManager::Instance()->GetPlayers()) {
        // Checked for each player rather than once before the loop: a claim by the first starts
        // the timer, which keeps the second from claiming in the same step. Without a timeout,
        // both can claim in turn.
        if (m_ownershipTimeoutCounter > Fixed::Zero) return;
        if (GetCurrentCaptureProgress(player->PlayerIdx()) < m_captureThreshold) continue;
        Claim(player->PlayerIdx());
        // Resets the count; otherwise it would stay at the threshold and claim again in every
        // step.
        if (m_ownershipTimeout <= Fixed::Zero) Release();
    }
}

// --- For the HUD

float CapturePoint::GetCurrentCaptureProgressAbsPercent(int playerIdx) const {
    // A signed fraction of the threshold: 3 of 4 gives 0.75, and -2 of 4 gives -0.5.
    return static_cast<float>(GetCurrentCaptureProgress(playerIdx)) / static_cast<float>(m_captureThreshold);
}

const GameManager::RiftdoorBonusCard* CapturePoint::GetNextRiftdoorBonusCard() const {
    return m_bonusCards.empty() ? nullptr : &m_bonusCards[m_nextBonusCardIdx];
}

bool CapturePoint::GetCaptureUnitWorldPos(engine::Vec3& pos, int playerIdx) {
    std::deque<engine::Vec3>& queue = m_captureWorldPosQueue.at(static_cast<std::size_t>(playerIdx));
    // Zeroed first, so the caller's position is overwritten even when the result is false. A
    // successful call removes the entry, so each place is handed out once.
    pos = {};
    if (queue.empty()) return false;
    pos = queue.front();
    queue.pop_front();
    return true;
}
