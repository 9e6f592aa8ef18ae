#pragma once

#include <functional>
#include <vector>

// Where it is remembered which sets a player has completed. Answers may come within the call.
class TutorialDataStore {
public:
    // Whether it succeeded, the ids of the completed sets, and whether all count as completed.
    using LoadDataResponse = std::function<void(bool success, const std::vector<int>& completedSets, bool isComplete)>;
    using SuccessResponse = std::function<void(bool success)>;

    virtual ~TutorialDataStore() = default;

    virtual bool IsLoaded() const { return m_isLoaded; }
    virtual void LoadProgress(LoadDataResponse responseHandler, const std::vector<int>& uidsToLoad) = 0;
    virtual void OnSetComplete(int setID, SuccessResponse responseHandler) = 0;  // the handler may be empty
    virtual void Debug_ResetAllProgress(const std::vector<int>& allSetIDs, SuccessResponse responseHandler) = 0;
    virtual void OnUnload() {}

protected:
    bool m_isLoaded = false;
};
