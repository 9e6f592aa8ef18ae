#pragma once

#include <memory>
#include <set>

#include "engine/time/routine.h"
#include "game/tutorial/model/data/tutorial_data_store.h"
#include "game/tutorial/model/progress/requests.h"

// Remembers completed sets on the backend, which gives a reward for each. Both ways it asks until it is answered, after
// 1, 2, 4 ... seconds. Whoever asks hears of each attempt; once the store is gone, nobody hears anything.
class TutorialDataStore_Corvane : public TutorialDataStore {
public:
    ~TutorialDataStore_Corvane() override;

    void LoadProgress(LoadDataResponse responseHandler, const std::vector<int>& uidsToLoad) override;
    // In order, and once for each set, whoever asks how often.
    void OnSetComplete(int setID, SuccessResponse responseHandler) override;
    void Debug_ResetAllProgress(const std::vector<int>& allSetIDs, SuccessResponse responseHandler) override;

    bool SetProgressRequestPending() const { return !m_toSave.empty(); }  // also between two attempts

private:
    struct SetToSave {
        int id;
        std::vector<SuccessResponse> responseHandlers;
    };
    using Answer = std::shared_ptr<std::optional<services::BackendAnswer>>;

    static Answer Ask(const BaseRequest& request);
    engine::Routine Load();
    bool Apply(const services::BackendAnswer& progress);
    engine::Routine Save();

    LoadDataResponse m_loadResponseHandler;
    std::vector<SetToSave> m_toSave;
    std::set<int> m_recorded;     // by the server
    bool m_awaitsReload = false;  // the server knows better, and the next store asks it
    engine::RoutineHandle m_load, m_save;
};
