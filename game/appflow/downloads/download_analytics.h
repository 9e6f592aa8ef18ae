#pragma once

#include <string>

// Tells the analytics service how one job of downloading goes.
class DownloadAnalytics {
public:
    enum class AnalyticsType { phase, bundle };
    enum class AnalyticsState { started, completed, inProgress, error };

    DownloadAnalytics(AnalyticsType type, std::string name) : m_type(type), m_name(std::move(name)) {}

    void Send(AnalyticsState state, float fraction, const std::string& context = {}) const;
    void SendSteps(float fraction);   // each 5 % below the end, once
    void SendErrors(float fraction);  // all that the manager of bundles holds, and then no more
    void AllowErrorsAgain() { m_maySendErrors = true; }

private:
    AnalyticsType m_type;
    std::string m_name;
    int m_stepsSent = 0;
    bool m_maySendErrors = true;
};
