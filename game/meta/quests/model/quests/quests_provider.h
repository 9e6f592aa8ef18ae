#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/core/messages/listening.h"
#include "game/core/services/provider.h"
#include "game/meta/quests/model/quests/quest.h"
#include "game/online/requests/retry_timer.h"
#include "game/player/model/player_manager.h"

// Keeps the player's quests, which the backend assigns and scores, and tells the front end when they change.
class QuestsProvider : public QM::Provider<QuestsProvider> {
public:
    static void Describe(engine::TypeBuilder<QuestsProvider>& type);

    static constexpr const char* c_questsUpdatedMessage = "questsUpdated";

    const std::vector<Quest>& CurrentQuests() const { return m_quests; }
    const std::vector<Quest>& GetQuests() const { return m_quests; }
    std::vector<Quest> CurrentDailyQuests() const;  // and first-time quests
    std::optional<QM::DateTime> NextQuestExpiryTimeUTC() const { return m_nextQuestExpiryTimeUtc; }
    const CycledCometDetail& CurrentCycledCometDetail() const { return m_cycledCometDetail; }
    int Rerolls() const { return m_rerolls; }                              // that an advert may still buy
    std::int64_t RerollTime() const { return m_rerollTime; }               // Unix milliseconds: new quests come then
    int NextJourneyQuestLevel() const { return m_nextJourneyQuestLevel; }  // 0: there is none left; -1: not known

    // --- The backend
    void RequestDailyQuests();
    void ForceRequestDailyQuests();  // as soon as no other answer is awaited
    // What the player did: how often, by tracker and what it was done with. It is sent as soon as no other answer is
    // awaited, and again after a time-out: the server knows a report that it has counted.
    using ProgressMappings = std::map<std::string, std::map<std::string, int>>;
    void SignalQuestProgress(const ProgressMappings& progressMappings);

    // --- What other answers bring. Each tells the front end, the first only when asked to.
    void SetUpdatedQuests(std::vector<Quest> updatedQuests, bool informOfUpdatedQuests);
    void SetCycledCometDetail(const CycledCometDetail& detail);
    void SetRerolls(int rerolls);
    void SetRerollTimer(std::int64_t rerollTime);
    void UpdateSetOfQuests(const std::vector<UpdateQuestData>& updatedQuests);
    bool MarkQuestAsClaimed(const std::string& questId, const std::string& slotId);  // false: incomplete or unknown

    // --- Questions
    Quest GetQuest(const std::string& questId, const std::string& questSlot) const;  // by slot; else the set's first
    std::optional<Quest> GetQuest(const std::string& questId) const;
    struct ClaimableCount {
        int daily = 0;
        int journey = 0;
    };
    ClaimableCount GetClaimableQuestCount() const;
    int GetClaimableDailyQuestCount() const { return GetClaimableQuestCount().daily; }
    int GetClaimableJourneyQuestCount() const { return GetClaimableQuestCount().journey; }
    bool HaveClaimableQuests() const { return GetClaimableDailyQuestCount() + GetClaimableJourneyQuestCount() > 0; }
    int GetUnclaimedQuestCount() const;
    int GetClaimedDailyQuestCount() const;
    std::optional<Quest> GetClosestToCompletionDailyQuest() const;
    bool HasCompletedOneFTUEQuest() const;

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override;
    void EndPerformOperation() override;
    void OnCreated() override;
    void OnDestroyed() override;

private:
    void ForgetPlayer();
    void OnEnterQuestsScreen();
    void OnDailyQuestsResponseReceived(const PlayerDataPtr& asker, const services::BackendAnswer& answer);
    void SendProgress();
    void OnProgressAnswered(std::int64_t reportId, const PlayerDataPtr& asker, const services::BackendAnswer& answer);
    void OnBackEndResponseOrMessageReceived(const std::string& messageOrResponseJSON);
    void BackEndServerMessageListener(const services::ScriptMessage& message);
    bool AreQuestsOver() const;
    bool IsFetchDue();

    std::vector<Quest> m_quests;
    CycledCometDetail m_cycledCometDetail;
    int m_rerolls = 0;
    std::int64_t m_rerollTime = 0;
    int m_nextJourneyQuestLevel = -1;

    bool m_waitingForServerResponse = false;
    bool m_forcingRequest = false;
    std::optional<QM::DateTime> m_nextQuestExpiryTimeUtc;  // the earliest of a claimed daily quest
    float m_lastForcedUpdateFromUITimestamp = 0;
    bool m_askedForNextQuests = false;
    RetryTimer m_retry;  // after an answer that can't be read, or that still has quests that are over

    struct ProgressReport {
        enum class Turn { First, InOrder, Last };

        std::int64_t id = 0;
        std::string eventInstanceId;  // of the match; may be empty
        ProgressMappings progress;
        Turn turn = Turn::InOrder;
    };
    const ProgressReport& NextReport() const;

    std::vector<ProgressReport> m_unconfirmedReports;  // each is sent until the server has confirmed it
    std::int64_t m_lastReportId = 0;
    RetryTimer m_progressRetry;

    QM::Listening m_listening;  // for as long as the provider is there
    QM::Listening m_listeningWhileRunning;
};
