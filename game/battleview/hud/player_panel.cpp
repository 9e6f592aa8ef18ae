/*
 * Draws two developer displays, each refreshed every frame. The player panel reads the health of
 * the player's general and the state of the connection, and keeps a few values between frames so
 * that losses and stalls linger long enough to be seen. The targeting label follows one entity
 * across the screen and puts its score into a short text and a colour. Both need Init first and
 * skip their update while what they show is missing.
 */
#include "game/battleview/hud/player_panel.h"

#include <algorithm>
#include <utility>

#include "engine/time/clock.h"
#include "game/battleview/hud_parts.h"
#include "game/core/text/text_format.h"
#include "game/sim/host/match_player.h"
#include "game/sim/sync/net_message.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/general_unit.h"
#include "game/widgets/parts.h"

namespace {

constexpr engine::Color c_debugGrey{0.5f, 0.5f, 0.5f};
constexpr engine::Color c_debugRed{1, 0, 0};
constexpr engine::Color c_debugYellow{1, 0.92f, 0.016f};

}  // namespace

void HUDPlayer::Describe(engine::TypeBuilder<HUDPlayer>& type) {
    type.Class<engine::Component>("HUDPlayer");
    ENGINE_FIELDS(m_playerNameLabel, m_clanNameLabel, m_pingLabel, m_jitterLabel, m_neutralUnitsLabel,
                  m_lockstepBufferBar, m_healthBar, m_healthBarBG, m_healthBarLossSegment, m_healthBarParticles);
}

void HUDPlayer::Init(Player* p) {
    m_player = p;
    sceneObject().SetActive(p != nullptr);
    if (!p) return;
    const engine::Color color = p->GetTeamColors()->m_healthBarColor;
    m_healthBar->SetColor(color);
    // The same team colour at an alpha of 0.2, so the empty part of the bar remains visible behind
    // the fill.
    m_healthBarBG->SetColor({color.r, color.g, color.b, 0.2f});
    if (m_healthBarParticles) m_healthBarParticles->startColor = color;
    SetPlainText(*m_playerNameLabel, p->DisplayName());
    SetPlainText(*m_clanNameLabel, p->GuildName());
    m_pingLabel->SetText("");
    m_jitterLabel->SetText("");
    m_neutralUnitsLabel->SetText("0");
    // Starting from full health, a first reading of 1 plays no particles, while a lower one counts
    // as a loss.
    m_lastHealth = m_delayedHealth = 1;
}

void HUDPlayer::OnUpdate() {
    if (!m_player) return;
    // Without a general the bars keep their last values, but the connection is still updated.
    if (const GeneralUnit* general = m_player->GetGeneralUnit())
        ShowHealth(LockstepAttackable::Of(*general)->GetHealthBarPercentage());
    ShowConnection();
}

void HUDPlayer::ShowHealth(float health) {
    if (std::exchange(m_lastHealth, health) != health) {
        // A small change holds the loss segment for 1.5 seconds. From 1 to 0.9 passes the test, as
        // 0.9 is above 0.8. A drop to 0.5 does not, so the segment starts to shrink as soon as any
        // earlier hold has run out.
        if (health > m_delayedHealth - 0.2f) m_delayedHealthTimer = 1.5f;
        if (m_healthBarParticles) {
            // The offset of the bar's end from its full position. At a width of 200 and a health
            // of 0.75 it is -50, and the sign is reversed for the other player, whose bar runs the
            // opposite way.
            const float end = engine::RectTransform::Of(m_healthBar->sceneObject())->GetRect().width * (health - 1);
            m_healthBarParticles->transform().SetLocalPosition({m_player->IsLocalPlayer() ? end : -end, 0, 0});
            m_healthBarParticles->Play();
        }
    }
    m_delayedHealthTimer -= engine::Clock::DeltaTime();
    // Once the hold is over the segment shrinks by 0.3 of the bar per second, but never below the
    // current health.
    if (m_delayedHealthTimer <= 0)
        m_delayedHealth = std::max(health, m_delayedHealth - 0.3f * engine::Clock::DeltaTime());
    m_healthBar->SetFillAmount(health);
    m_healthBarLossSegment->SetFillAmount(m_delayedHealth);
}

void HUDPlayer::ShowConnection() {
    for (const RealTimeSession::Participant& participant : RealTimeSession::Get().Participants()) {
        if (participant.peerId != m_player->PeerId()) continue;
        if (!participant.isConnected) m_playerNameLabel->SetColor(c_debugGrey);
        // Without a measured ping the labels keep their last text. Otherwise seconds are cut to
        // whole milliseconds: 0.0625 becomes 62ms.
        if (participant.pingInSeconds <= 0) continue;
        m_pingLabel->SetText(QM::Format("{0}ms", static_cast<int>(participant.pingInSeconds * 1000)));
        m_jitterLabel->SetText(QM::Format("{0}ms", static_cast<int>(participant.pingJitterInSeconds * 1000)));
    }
    const PlayerLockStepState& state = m_player->LockstepState();
    // Twenty frames in hand fill the bar, and ten fill half of it.
    m_lockstepBufferBar->SetFillAmount(static_cast<float>(state.m_serverFrame - state.m_currentFrame) * 0.05f);
    const bool stalled = std::exchange(m_numStalls, state.m_stalls) != state.m_stalls;
    // A changed stall count sets the flash to full red. It then falls by 4 per second, so the bar
    // is green again after a quarter of a second.
    m_stallFlash = stalled ? 1 : std::max(0.0f, m_stallFlash - 4 * engine::Clock::DeltaTime());
    m_lockstepBufferBar->SetColor(engine::Lerp(engine::Color{0, 1, 0}, c_debugRed, m_stallFlash));
}

void HUDDebugTargettingInfo::Describe(engine::TypeBuilder<HUDDebugTargettingInfo>& type) {
    type.Class<QM::Poolable>("HUDDebugTargettingInfo");
    ENGINE_FIELDS(m_Label);
}

void HUDDebugTargettingInfo::Init(const TargetScore& targetScore, engine::RectTransform& parentT, engine::Vec2 offset) {
    // Objects of this kind are pooled, so the components are added on first use and found again
    // later. The target, parent and offset are overwritten each time.
    FindOrAddComponent<engine::RectTransform>(sceneObject());
    if (!m_Label) m_Label = FindOrAddComponent<engine::TextLabel>(sceneObject());
    m_Label->SetFontSize(30);
    m_targetScore = targetScore;
    m_parentRectT = parentT;
    m_offset = offset;
}

void HUDDebugTargettingInfo::OnUpdate() {
    if (!m_parentRectT || !m_targetScore.entity || !BattleCamera()) return;
    // The target's viewport position is converted into a point in the parent's rectangle, so the
    // label follows both the unit and the camera.
    const engine::Vec3 point = BattleCamera()->WorldToViewport(m_targetScore.entity->transform().Position());
    cachedRectTrans()->SetAnchoredPosition(PointIn(*m_parentRectT, {point.x, point.y}) + m_offset);
    const auto [text, color] = Verdict();
    m_Label->SetText(text);
    m_Label->SetColor(color);
}

// The first matching case wins, so a score is only written for a targetable unit that scores above
// 0. A score of 2.5, a ratio of 0.4 and a multiplier of 1.5 give "S = 2.5", then "DR = 0.4 ST:
// x1.5". A multiplier of 1 is left out. Being attacked outranks being the best choice for the
// colour.
std::pair<std::string, engine::Color> HUDDebugTargettingInfo::Verdict() const {
    const TargetScore& target = m_targetScore;
    if (target.isSelf) return {"Selected", c_debugYellow};
    if (target.isNonAggroTarget) return {"N.A.T.", {0, 1, 1}};
    if (!target.isTargetable) return {"Not targetable", {1, 0, 1}};
    if (target.score <= 0) return {"X", c_debugGrey};
    std::string text = QM::Format("S = {0:0.0}\nDR = {1:0.0}", target.score, target.distanceRatio);
    if (target.subTypeMultiplier != 1) text += QM::Format(" ST: x{0:0.0}", target.subTypeMultiplier);
    return {text, target.attacksThisUnit ? c_debugRed : target.isBest ? c_debugYellow : engine::Color{}};
}
