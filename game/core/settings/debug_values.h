#pragma once

// A developer's switches.
struct DebugValues {
    static DebugValues& Get() { return engine::ProcessState<DebugValues>(); }

    bool EnableDamageNumbers = true;
};
