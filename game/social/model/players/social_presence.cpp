/*
 * Keeps the backend and the store informed of who is doing what. While a session runs, the
 * provider posts the player's own code when it changes and again before it would time out, and it
 * passes pushes about other players on to SocialDataStore. Separately, the model gathers wishes to
 * watch the others through MarkInterested and hands out, through PopNewValueIfAvailable, what has
 * to be sent.
 */
#include "game/social/model/players/social_presence.h"

#include <algorithm>
#include <utility>

#include "engine/time/clock.h"
#include "game/core/messages/application_messages.h"
#include "game/online/providers/client_compatibility_provider.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/online/providers/property_provider.h"
#include "game/online/requests/server_time.h"
#include "game/online/session/game_server_backend.h"
#include "game/online/session/server_message_provider.h"
#include "game/social/model/guilds/guilds_provider.h"
#include "game/social/model/players/social_data_store.h"
#include "game/social/presence/presence.h"

using namespace std::chrono_literals;

// --- What the player does

void SocialPlayerProvider::Describe(engine::TypeBuilder<SocialPlayerProvider>& type) {
    type.Class<Provider<SocialPlayerProvider>>("SocialPlayerProvider");
}

bool SocialPlayerProvider::ShouldRun() const {
    return GameServerBackend::IsInstanceValid() && ClientCompatibilityProvider::IsAuthenticatedAndCompatible() &&
           ServerTime::IsServerTimeValid() && !GameConfigurationProvider::GameIsReloading();
}

void SocialPlayerProvider::BeginPerformOperation() {
    ServerMessageProvider::AddServerMessageListener({this, &SocialPlayerProvider::OnServerMessage});
    m_listening.To(Messages::OnApplicationFocusChanged, this, &SocialPlayerProvider::OnApplicationFocusChanged);
    // Both are set so that the first pass with a code and a guild posts at once, whatever an
    // earlier run left behind.
    m_repostPresenceTimer = 0;
    m_repostPresenceRequired = true;
}

void SocialPlayerProvider::PerformOperation() {
    constexpr float kEarlier = 10, kLeastInterval = 5;  // seconds
    m_repostPresenceTimer -= engine::Clock::DeltaTime();
    const std::string& code = OwnPresence::Code();
    // The exchange stores the new code and yields the old one, so a change is noticed in one pass
    // only.
    if (std::exchange(m_knownCode, code) != code) {
        SocialDataStore::Instance()->SetPresenceStringForLocalPlayer(code);
        m_repostPresenceRequired = true;
    }
    const bool isDue = m_repostPresenceRequired || m_repostPresenceTimer <= 0;
    // The request stays due while there is no code or no guild, and goes out in the first pass
    // that has both.
    if (!isDue || code.empty() || !GuildsProvider::PlayerIsInGuild()) return;
    GSRequestTracker::Send(Player_UpdatePresenceRequest(code));
    SocialDataStore::Instance()->SetPresenceStringForLocalPlayer(code);
    m_repostPresenceRequired = false;
    const PresenceTimeout* const timeout = PropertyProvider::PresenceTimeout();
    const float seconds = timeout ? static_cast<float>(timeout->timeoutSeconds) : 0;
    // The next post comes ahead of the timeout: 60 seconds give 50, while 12 would give 2 and are
    // raised to 5. Without a configured timeout it is also 5.
    m_repostPresenceTimer = std::max(seconds - kEarlier, kLeastInterval);
}

void SocialPlayerProvider::EndPerformOperation() {
    ServerMessageProvider::RemoveServerMessageListener({this, &SocialPlayerProvider::OnServerMessage});
    m_listening.Stop();
}

void SocialPlayerProvider::OnApplicationFocusChanged(bool hasFocus) {
    // Sent at once, since no regular post may follow in the background. The own code does not
    // change by this, so on return the flag has to force a post.
    if (!hasFocus) return GSRequestTracker::Send(Player_UpdatePresenceRequest(SocialPlayer::c_offline));
    m_repostPresenceTimer = 0;
    m_repostPresenceRequired = true;
}

void SocialPlayerProvider::OnServerMessage(const services::ScriptMessage& message) {
    if (message.ExtCode() == "socialPlayerUpdate") {
        const auto update = TryReadRecord<SocialPlayerUpdateMessage>(message.body);
        // Each level of the message is optional; a push that lacks one is dropped without touching
        // the store.
        if (update && update->data && update->data->player) {
            SocialDataStore::Instance()->UpdateSocialPlayer(*update->data->player);
        }
    } else if (message.ExtCode() == "socialPlayerPresence") {
        const auto update = TryReadRecord<SocialPlayerPresenceMessage>(message.body);
        if (update && update->data) {
            SocialDataStore::Instance()->UpdateSocialPlayerPresence(update->data->id, update->data->presence);
        }
    }
}

// --- Whether he looks at the others

void SocialPresenceModel::Describe(engine::TypeBuilder<SocialPresenceModel>& type) {
    type.Class<Singleton<SocialPresenceModel>>("SocialPresenceModel");
}

void SocialPresenceModel::MarkInterested(bool isInterested) {
    if (m_pendingInterestedUpdate) {
        // The opposite wish cancels the waiting one, because it leads back to what the backend
        // already knows. Repeating the same wish keeps its first time, so it cannot stretch the
        // grace period.
        if (m_pendingInterestedUpdate->newIsInterested != isInterested) m_pendingInterestedUpdate.reset();
    } else if (isInterested != m_isInterested) {
        m_pendingInterestedUpdate = {isInterested, engine::Clock::UtcNow()};
    }
}

// Taking a value also records it as told, so the caller must send what it gets.
std::optional<bool> SocialPresenceModel::PopNewValueIfAvailable() {
    constexpr auto kGracePeriod = 5s;  // of a change of mind
    const auto now = engine::Clock::UtcNow();
    if (m_pendingInterestedUpdate) {
        // The binding holds a copy, so both values outlive the reset below.
        const auto [isInterested, timeCreated] = *m_pendingInterestedUpdate;
        // Interest is told at once, but its loss waits until more than 5 seconds have passed;
        // looking away and back within them sends nothing.
        if (!isInterested && now <= timeCreated + kGracePeriod) return std::nullopt;
        m_pendingInterestedUpdate.reset();
        m_isInterested = isInterested;
        if (isInterested) m_lastTimePushedInterested = now;
        return isInterested;
    }
    const GuildConfigInfo* const info = PropertyProvider::GuildConfigInfo();
    std::chrono::duration<float, std::milli> window(info ? info->presenceInterestTimeout : 0);
    // Repeats come well before the backend's own timeout: 60 seconds become 30. Windows up to 35
    // seconds are kept whole, and a missing configuration ends at the floor of 5.
    if (window > 35s) window -= 30s;
    window = std::max<decltype(window)>(window, 5s);
    if (!m_isInterested || now - m_lastTimePushedInterested <= window) return std::nullopt;
    m_lastTimePushedInterested = now;
    return true;
}
