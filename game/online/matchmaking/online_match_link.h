#pragma once

#include "game/core/services/singleton.h"
#include "game/match/surroundings/match_surroundings.h"
#include "game/online/providers/online_surroundings.h"
#include "game/sim/sync/net_message.h"
#include "services/backend/messages.h"

// The match and the online services don't know each other. This answers what each asks about the other, and brings the
// server's pushes to the match.
class OnlineMatchLink : public QM::Singleton<OnlineMatchLink>, MatchBackend, ClientIdentity, RunningMatch {
public:
    static void Describe(engine::TypeBuilder<OnlineMatchLink>& type);

    void OnCreated() override;
    void OnDestroyed() override;

private:
    void OnServerMessage(const services::ScriptMessage& message);

    // --- MatchBackend
    bool IsAuthenticated() const override;
    bool HasAuthenticatedOnceAndCompatible() const override;
    bool ArePropertiesLoaded() const override;
    std::optional<AchievementSettings> Achievements() const override;
    std::string UserDeviceId() const override;
    void LogOut() override;
    void LogDisconnect(const std::string& reason) override;
    QM::QMDataObjectPtr VerifyGameSettings(QM::QMDataObjectPtr settings) const override;

    // --- ClientIdentity
    std::string MatchmakingVersion(bool withUnitDefsId) const override;
    int UnitDefinitionsRevision() const override;
    std::string BackendUserId() const override;
    std::string GuildId() const override;

    // --- RunningMatch
    bool IsIdle() const override;
    bool IsTutorialMatch() const override;
    bool IsTutorialComplete() const override;
    bool IsFrozen() const override;
    void FreezeGame(bool frozen) override;
    void BlockPlayerInteraction(bool blocked) override;
    void EndBecauseSessionWasKilled() override;
};
