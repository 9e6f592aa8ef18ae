#pragma once

#include <string>

#include "game/tutorial/model/data/tutorial_data_store.h"

// Remembers completed sets on the device: for games, and tests, without a server.
class TutorialsDataStore_StoredSettings : public TutorialDataStore {
public:
    static std::string GetPrefsID(int setUID) { return "tut." + std::to_string(setUID); }

    bool IsLoaded() const override { return true; }
    void LoadProgress(LoadDataResponse responseHandler, const std::vector<int>& uidsToLoad) override;
    void OnSetComplete(int setID, SuccessResponse responseHandler) override;
    void Debug_ResetAllProgress(const std::vector<int>& allSetIDs, SuccessResponse responseHandler) override;
};
