/*
 * Keeps a list of timed multipliers and their product. A step takes the elapsed time from each of
 * them, ends those that have run out and multiplies the rest; an addition runs the last two stages
 * too, so its effect shows before the next step.
 */
#include "game/units/stats/unit_stat_modifier.h"

#include <algorithm>

void UnitStatModifier::LockstepSimulate(Fixed timeStep) {
    for (const Handle& modifier : m_activeModifiers) modifier->TimeRemaining = modifier->TimeRemaining - timeStep;
    EndWhatIsOver();
    Combine();
    // Read last, so that HasModifierChanged compares against the list as this step left it.
    m_modifierActiveLastFrame = IsModifierActive();
}

UnitStatModifier::Handle UnitStatModifier::AddModifier(Fixed modifierValue, Fixed time,
                                                       std::function<void()> onFinished) {
    Handle added = std::make_shared<ModifierData>(ModifierData{modifierValue, time, std::move(onFinished)});
    m_activeModifiers.push_back(added);
    EndWhatIsOver();
    Combine();
    return added;
}

// Taken by value, because EndWhatIsOver passes an element of the very list that is erased from
// here.
void UnitStatModifier::RemoveModifier(Handle data) {
    // Out of the list before its callback, which may add, remove and clear.
    if (std::erase(m_activeModifiers, data) != 0 && data->OnFinished) data->OnFinished();
}

Fixed UnitStatModifier::GetLongestTimeRemaining() const {
    Fixed longest;
    for (const Handle& modifier : m_activeModifiers) longest = Fixed::Max(longest, modifier->TimeRemaining);
    return longest;
}

void UnitStatModifier::EndWhatIsOver() {
    const auto isOver = [](const Handle& modifier) { return modifier->TimeRemaining <= Fixed::Zero; };
    // The search starts over after each removal, since a callback may have changed the list and
    // made iterators invalid.
    while (true) {
        const auto last = std::find_if(m_activeModifiers.rbegin(), m_activeModifiers.rend(), isOver);
        if (last == m_activeModifiers.rend()) return;
        RemoveModifier(*last);
    }
}

void UnitStatModifier::Combine() {
    // Newest first: each product is cut to its precision, so the order is part of the result.
    Fixed product = Fixed::One;
    for (auto modifier = m_activeModifiers.rbegin(); modifier != m_activeModifiers.rend(); ++modifier)
        product = product * (*modifier)->Modifier;
    m_currentCombinedModifierValue = product;
}
