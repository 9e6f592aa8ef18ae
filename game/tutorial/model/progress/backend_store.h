#pragma once

#include <memory>
#include <set>

#include "engine/time/routine.h"
#include "game/core/messages/listening.h"
#include "game/online/requests/request_tracker.h"
#include "game/player/model/player_data.h"
#include "game/tutorial/model/data/tutorial_data_store.h"
#include "game/tutorial/model/progress/requests.h"

// Remembers completed sets on the backend, which gives a reward for each. Both ways it asks until it is answered.
// Whoever asks hears of each attempt; once the store is gone, nobody hears anything.
class TutorialDataStore_Corvane : public TutorialDataStore, public QM::MessageTarget {
public:
    TutorialDataStore_Corvane();
    ~TutorialDataStore_Corvane() override;

    void LoadProgress(LoadDataResponse responseHandler, const std::vector<int>& uidsToLoad) override;
    // In order, and once for each set, whoever asks how often.
    void OnSetComplete(int setID, SuccessResponse responseHandler) override;
    void Debug_ResetAllProgress(const std::vector<int>& allSetIDs, SuccessResponse responseHandler) override;

    bool SetProgressRequestPending() const { return !m_toSave.empty(); }  // also between two attempts
    // For whoever has lost the answer to a save: cards, comets, balances, rank points and victory rewards.
    static void FetchWhatSetsGave();

private:
    struct SetToSave {
        int id = 0;
        std::vector<SuccessResponse> responseHandlers{};
        bool mayBeRecorded = false;  // an attempt had no answer
        bool isToldOf = false;       // that the server can't write
    };
    using Answer = std::shared_ptr<std::optional<services::BackendAnswer>>;

    static Answer Ask(const BaseRequest& request);
    engine::Routine Load();
    bool Apply(const services::BackendAnswer& progress);
    engine::Routine Save();
    bool OnSaveAnswered(const std::weak_ptr<PlayerData>& asker, const services::BackendAnswer& answer);
    void TellWhoeverWaits();
    void OnRequestTimedOut(const GSTrackedRequestSummary& request);

    LoadDataResponse m_loadResponseHandler;
    std::vector<SetToSave> m_toSave;
    std::set<int> m_recorded;     // by the server, or unknown to it
    bool m_awaitsReload = false;  // the server knows better, and the next store asks it
    engine::RoutineHandle m_load, m_save;
    QM::Listening m_listening;
};
