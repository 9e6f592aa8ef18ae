#pragma once

#include <optional>

// When to ask again for something that the game can't do without: 2, 4, 8 and 16 seconds after a failure, then
// every 30. Whoever signs in makes each waiting timer due at once, and its pauses begin anew: what failed before says
// nothing about the new session.
class RetryTimer {
public:
    static void OnSignedIn();

    void OnFailure();
    bool IsWaiting() const { return m_dueAt.has_value(); }
    bool TakeIfDue();  // true once for each failure
    void Reset() { *this = {}; }

private:
    int m_failures = 0;  // since the last sign-in
    int m_session = 0;
    std::optional<double> m_dueAt;
};
