#pragma once

#include <string>
#include <vector>

#include "game/core/services/provider.h"
#include "services/json.h"

// Times the loading of a match, collects what was slow or failed in it, and tells the backend.
class LoadingGameplayProvider : public QM::Provider<LoadingGameplayProvider> {
public:
    static void Describe(engine::TypeBuilder<LoadingGameplayProvider>& type);

    void LogStateTakingLong(const std::string& state);
    void LogLongLoadingState(const std::string& state, float time);
    void LogLongLoadingState(const std::string& state, float time, const std::string& sceneID);
    void LogFailedToLoadScene(const std::string& sceneID);
    void SendGameplayLoadingLog(float retries, bool success, const std::string& artScene);  // with all of these so far

    bool ShouldRun() const override;
    void BeginPerformOperation() override { m_loadTime = 0; }
    void PerformOperation() override;
    void EndPerformOperation() override {}

private:
    std::vector<services::Json> m_queuedStateLogs;
    float m_loadTime = 0;  // unscaled seconds
};
