#pragma once

#include <string>

#include "game/core/messages/listening.h"
#include "game/match/flow/quit_type.h"
#include "game/online/requests/auto_refetch_provider.h"

namespace Messages {
inline constexpr QM::Message<> OnMatchStateBecomeReliable{"OnMatchStateBecomeReliable"};
inline constexpr QM::Message<> OnMatchStateBecomeUnreliable{"OnMatchStateBecomeUnreliable"};
}  // namespace Messages

// Has the backend settle the player's last match whenever this client can't know how it ended: at first, and after a
// match was left by anything but its normal end. Who counts finished matches waits for the answer.
class MatchMonitorProvider : public AutoRefetchProvider<MatchMonitorProvider> {
public:
    static void Describe(engine::TypeBuilder<MatchMonitorProvider>& type);

    bool IsMatchStateReliable() const { return m_lastResponse != nullptr; }
    bool HasEverHadReliableState() const { return m_hasEverHadReliableState; }

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void EndPerformOperation() override;

protected:
    bool FetchOnFirstBegin() const override { return true; }
    bool FetchOnEveryBegin() const override { return true; }
    bool FetchIsDue() const override { return !m_lastResponse; }
    void OnAboutToFetch(AutoRefetchProviderFetchReason /*reason*/) override { m_lastResponse = nullptr; }
    void OnGotFetchError() override {}
    void OnGotFetchData(const std::string& responseJSON) override;
    void SendFetchRequest(GSRequestTracker::Callback handler) override;

private:
    void OnQuitMatch(QuitType quitType);

    QM::QMDataObjectPtr m_lastResponse;  // none while the state is not reliable
    std::string m_leftMatchId;           // of a match against the computer, until the backend knows
    bool m_hasEverHadReliableState = false;
    QM::Listening m_listening;
};
