#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/fixed/fixed.h"

// Timed multipliers on one quantity, such as a unit's speed: they stack by multiplication.
class UnitStatModifier {
public:
    // Whoever adds one keeps it, and may rewrite it while it is active.
    struct ModifierData {
        Fixed Modifier;
        Fixed TimeRemaining;  // seconds
        std::function<void()> OnFinished;
    };
    using Handle = std::shared_ptr<ModifierData>;

    // The product as of the last step or addition: what was removed since still counts.
    Fixed GetModifier() const { return m_currentCombinedModifierValue; }
    void LockstepSimulate(Fixed timeStep);

    // Without time it ends at once: `onFinished` runs before this returns.
    Handle AddModifier(Fixed modifierValue, Fixed time, std::function<void()> onFinished = nullptr);
    void RemoveModifier(Handle data);            // runs its OnFinished; nothing when it has ended
    void Clear() { m_activeModifiers.clear(); }  // runs none

    bool IsModifierActive() const { return !m_activeModifiers.empty(); }
    bool HasModifierChanged() const { return IsModifierActive() != m_modifierActiveLastFrame; }  // since the last step
    Fixed GetLongestTimeRemaining() const;

private:
    void EndWhatIsOver();
    void Combine();

    std::vector<Handle> m_activeModifiers;  // oldest first
    Fixed m_currentCombinedModifierValue = Fixed::One;
    bool m_modifierActiveLastFrame = false;
};
