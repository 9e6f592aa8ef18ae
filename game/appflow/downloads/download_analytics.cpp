/*
 * Reports the course of a download job as custom events, and remembers which steps and errors are
 * out, so that a caller may report repeatedly without sending them twice.
 */
#include "game/appflow/downloads/download_analytics.h"

#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/core/text/text_format.h"
#include "game/platform/device_info.h"
#include "services/analytics.h"

void DownloadAnalytics::Send(AnalyticsState state, float fraction, const std::string& context) const {
    // Indexed by AnalyticsState, so the order must match the enum.
    constexpr const char* c_states[] = {"started", "completed", "inProgress", "error"};
    std::string percentage;
    // The invariant culture keeps the decimal sign the same on every device.
    QM::AppendDecimal(percentage, fraction, {.maxDecimals = 2}, QM::Culture::Invariant());
    services::Json values = services::Json::Object({{"event_type", m_type == AnalyticsType::phase ? "phase" : "bundle"},
                                                    {"name", m_name},
                                                    {"state", c_states[static_cast<int>(state)]},
                                                    {"percentage", percentage},
                                                    {"connection_type", static_cast<int>(DeviceInfo_QM::Instance().GetActiveNetworkType())}});
    if (!context.empty()) values["context"] = context;
    services::Analytics::CustomEvent("downloading_bundles", std::move(values));
}

void DownloadAnalytics::SendSteps(float fraction) {
    constexpr int c_steps = 20;
    // Catches up on all steps passed since the last call: a first call with 0.12 sends 0, 0.05 and
    // 0.1, and a later 0.16 sends 0.15. The last step is 0.95.
    for (; m_stepsSent < c_steps && static_cast<float>(m_stepsSent) / c_steps <= fraction; ++m_stepsSent) {
        Send(AnalyticsState::inProgress, static_cast<float>(m_stepsSent) / c_steps);
    }
}

void DownloadAnalytics::SendErrors(float fraction) {
    constexpr const char* c_codes[] = {"None", "HTTP", "Network", "LowStorage", "Unknown"};
    // The permission is used up even when there are no errors to send; AllowErrorsAgain renews it.
    if (!std::exchange(m_maySendErrors, false)) return;
    for (const auto& [bundle, error] : AssetBundles::AssetBundleManager::DownloadingErrors()) {
        Send(AnalyticsState::error, fraction, c_codes[static_cast<int>(error.errorCode)] + (": " + error.errorMessage));
    }
}
