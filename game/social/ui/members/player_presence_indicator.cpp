#include "game/social/ui/members/player_presence_indicator.h"

#include <chrono>

#include "engine/time/clock.h"
#include "game/audio/mix/audio_director_qm.h"
#include "game/core/text/text.h"
#include "game/online/requests/server_time.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/parts.h"

using namespace std::chrono_literals;

namespace {

// How long ago that was, in the largest unit that still tells something.
std::string LastSeenText(QM::DateTime::duration span) {
    static constexpr struct {
        std::chrono::seconds below, unit;
        const char* text;
    } kRows[] = {{120s, 1s, "STR_SOCIAL_LASTSEEN_SECONDS"},
                 {120min, 1min, "STR_SOCIAL_LASTSEEN_MINUTES"},
                 {48h, 1h, "STR_SOCIAL_LASTSEEN_HOURS"},
                 {2000 * 24h, 24h, "STR_SOCIAL_LASTSEEN_DAYS"}};
    if (span < 0s) return QM::Text::Get("STR_SOCIAL_LASTSEEN_UNKNOWN") + "\n";
    for (const auto& [below, unit, text] : kRows) {
        if (span < below) return QM::Text::GetFormatted(text, static_cast<std::int64_t>(span / unit)) + "\n";
    }
    return QM::Text::Get("STR_SOCIAL_LASTSEEN_NEVER");
}

}  // namespace

// --- PlayerPresenceIndicator

void PlayerPresenceIndicator::Describe(engine::TypeBuilder<PlayerPresenceIndicator>& type) {
    type.Class<engine::Component>("PlayerPresenceIndicator");
    ENGINE_FIELDS(m_presenceOnline, m_presenceOffline, m_presenceOnlineDot, m_onlineColor, m_onlineBusyColor,
                  m_offlineColor);
}

void PlayerPresenceIndicator::Refresh(const SocialPlayer* socialPlayer) {
    const std::string playerId = socialPlayer ? socialPlayer->PlayerId() : std::string();
    if (std::exchange(m_mostRecentlyShownPlayerId, playerId) != playerId) m_lastSeenSeconds.reset();
    if (!socialPlayer) return ShowOffline(QM::Text::Get("STR_SOCIAL_LASTSEEN_INVALID") + "\n");
    if (socialPlayer->IsOnline()) return ShowOnline(socialPlayer->Presence());
    const QM::DateTime::duration span = ServerTime::UTCTimeNowOrOfDevice() - socialPlayer->LastSeen();
    const std::int64_t seconds = std::chrono::duration_cast<std::chrono::seconds>(span).count();
    if (std::exchange(m_lastSeenSeconds, seconds) != seconds) ShowOffline(LastSeenText(span));
}

void PlayerPresenceIndicator::ShowOnline(const std::string& presence) {
    m_lastSeenSeconds.reset();
    ShowPart(m_presenceOnline, true);
    ShowPart(m_presenceOffline, false);
    const std::string text = "STR_SOCIAL_PRESENCE_" + presence;
    if (!QM::Text::ExistsAndHasValue(text)) return;
    const engine::Color color = presence == "FE" || presence == "MM" ? m_onlineColor : m_onlineBusyColor;
    m_presenceOnline->SetText(QM::Text::Get(text));
    m_presenceOnline->SetColor(color);
    if (m_presenceOnlineDot) m_presenceOnlineDot->SetColor(color);
}

void PlayerPresenceIndicator::ShowOffline(const std::string& text) {
    ShowPart(m_presenceOnline, false);
    ShowPart(m_presenceOffline, true);
    m_presenceOffline->SetColor(m_offlineColor);
    m_presenceOffline->SetText(text);
}

// --- PlayerInviteNotificator

void PlayerInviteNotificator::Describe(engine::TypeBuilder<PlayerInviteNotificator>& type) {
    type.Class<engine::Component>("PlayerInviteNotificator");
    ENGINE_FIELDS(PlayerIndex, m_text);
    type.Operation("OnInviteClicked", &PlayerInviteNotificator::OnInviteClicked);
}

void PlayerInviteNotificator::OnInviteClicked() {
    AudioDirector_QM::PlayUIAudio(UIAudioType::UI_Select);
    m_text->SetText(std::string("<#33FF00>") + (PlayerIndex == -1 ? "ALL Invited!" : "Invited!"));
    m_timerToTurnBackToInvite = 0;
}

void PlayerInviteNotificator::OnUpdate() {
    constexpr float c_timeToTurnBackToInvite = 1.5f;
    if (m_timerToTurnBackToInvite >= c_timeToTurnBackToInvite) return;
    m_timerToTurnBackToInvite += engine::Clock::DeltaTime();
    if (m_timerToTurnBackToInvite < c_timeToTurnBackToInvite) return;
    m_text->SetText(std::string("<#FFFFFF>") + (PlayerIndex == -1 ? "Invite ALL" : "Invite"));
}
