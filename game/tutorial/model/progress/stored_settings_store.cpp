/*
 * Keeps one device setting for each completed set, so loading just looks up the ids it is given,
 * and every handler is called before the method returns.
 */
#include "game/tutorial/model/progress/stored_settings_store.h"

#include <algorithm>
#include <iterator>

#include "engine/device/stored_settings.h"

using engine::StoredSettings;

void TutorialsDataStore_StoredSettings::LoadProgress(LoadDataResponse responseHandler,
                                                     const std::vector<int>& uidsToLoad) {
    std::vector<int> completed;
    // That the key exists is what counts, not its value, so a set is undone by deleting its key,
    // not by storing 0.
    std::ranges::copy_if(uidsToLoad, std::back_inserter(completed),
                         [](int id) { return StoredSettings::Has(GetPrefsID(id)); });
    if (responseHandler) responseHandler(true, completed, false);
}
void TutorialsDataStore_StoredSettings::OnSetComplete(int setID, SuccessResponse responseHandler) {
    StoredSettings::SetInt(GetPrefsID(setID), 1);
    if (responseHandler) responseHandler(true);
}
void TutorialsDataStore_StoredSettings::Debug_ResetAllProgress(const std::vector<int>& allSetIDs,
                                                               SuccessResponse responseHandler) {
    for (const int id : allSetIDs) StoredSettings::Delete(GetPrefsID(id));
    if (responseHandler) responseHandler(true);
}
