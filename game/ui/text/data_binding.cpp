/*
 * Carries a value from a source member through a formatter to a target member. Enabling a binding
 * registers it with the DataBindingManager and, unless switched off, refreshes it at once. Later a
 * view calls MarkChanged, and the manager calls Refresh on the bindings registered for that view.
 * Refresh reads the source, passes the value through Format and writes the target, whose own
 * conversion then fits the result to the member.
 */
#include "game/ui/text/data_binding.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "game/core/text/text.h"
#include "game/ui/text/data_binding_manager.h"
#include "game/ui/text/label_format.h"

namespace {

// A float keeps its own digits: as a double, 0.35 would lie just below the half.
engine::Value NumberAsText(const char* format, const engine::Value& input) {
    if (const auto* number = std::get_if<float>(&input)) return QM::Format(format, *number);
    // Whole numbers of 64 bits are formatted as they are, because a double holds them all exactly
    // only up to 2^53.
    if (const auto* number = std::get_if<std::int64_t>(&input)) return QM::Format(format, *number);
    if (const auto number = engine::NumberIn(input)) return QM::Format(format, *number);
    return input;
}

engine::Value AsPercentage(const engine::Value& input) {
    const auto part = engine::ValueAs<float>(input);
    if (!part) return input;
    // Limits the part to 0 to 1 before scaling: 0.256 gives 25.6 and is shown as 26, 1.7 gives
    // 100, and a negative part gives 0. NaN also gives 0, as it fails the comparison.
    const float percent = *part > 0 ? std::min(*part, 1.0f) * 100 : 0;
    return FormatLabel(QM::Text::Get("STR_PERCENTAGE"), static_cast<int>(std::nearbyint(percent)));
}

// Applies the change only if the input can be had as a T. Otherwise the input comes back as it
// was.
template <class T, class Change>
engine::Value ChangedAs(const engine::Value& input, const Change& change) {
    const auto value = engine::ValueAs<T>(input);
    return value ? engine::Value(change(*value)) : input;
}

}  // namespace

const engine::EnumTable& EnumTableOf(DataBinding::FormatterID) {
    // The numbers repeat those of the enum, so a new formatter has to be entered in both places.
    // The arrays are static because the table is returned by reference.
    static constexpr engine::EnumMember members[] = {
        {"None", 0},         {"FixedPoint0", 1}, {"FixedPoint1", 2},    {"FixedPoint2", 3}, {"NumericInt", 10},
        {"Numeric0", 11},    {"Numeric1", 12},   {"Numeric2", 13},      {"Percent", 20},    {"NegateBool", 30},
        {"NegateFloat", 31}, {"NegateInt", 32},  {"GradientStart", 41}, {"GradientEnd", 42}};
    static constexpr engine::EnumTable table{"DataBinding.FormatterID", members};
    return table;
}

void DataBinding::Describe(engine::TypeBuilder<DataBinding>& type) {
    type.Class<engine::Component>("DataBinding");
    ENGINE_FIELDS(m_source, m_target, m_formatterID, m_autoRefreshOnEnable);
    type.Operation("Refresh", &DataBinding::Refresh);
}

void DataBinding::MarkChanged(const engine::Component& component) {
    // Without a manager the mark is dropped. A binding enabled later can still fetch the data by
    // its own first refresh.
    if (DataBindingManager::IsInstanceValid()) DataBindingManager::Instance()->MarkChanged(component);
}

engine::Value DataBinding::Format(FormatterID formatter, const engine::Value& input) {
    switch (formatter) {
        case FormatterID::FixedPoint0:
            return NumberAsText("{0:F0}", input);
        case FormatterID::FixedPoint1:
            return NumberAsText("{0:F1}", input);
        case FormatterID::FixedPoint2:
            return NumberAsText("{0:F2}", input);
        case FormatterID::NumericInt:
        case FormatterID::Numeric0:
            return NumberAsText("{0:N0}", input);
        case FormatterID::Numeric1:
            return NumberAsText("{0:N1}", input);
        case FormatterID::Numeric2:
            return NumberAsText("{0:N2}", input);
        case FormatterID::Percent:
            return AsPercentage(input);
        case FormatterID::NegateBool:
            return ChangedAs<bool>(input, [](bool value) { return !value; });
        case FormatterID::NegateFloat:
            return ChangedAs<float>(input, [](float value) { return -value; });
        case FormatterID::NegateInt:
            // The lowest 64-bit number has no positive counterpart, and negating it would
            // overflow. It is raised by one first, so the result is INT64_MAX.
            return ChangedAs<std::int64_t>(input, [](std::int64_t value) { return -std::max(value, -INT64_MAX); });
        case FormatterID::GradientStart:
            return ChangedAs<engine::Gradient>(input, [](const auto& gradient) { return gradient.Evaluate(0); });
        case FormatterID::GradientEnd:
            return ChangedAs<engine::Gradient>(input, [](const auto& gradient) { return gradient.Evaluate(1); });
        // None ends up here, and so does a number that no formatter has.
        default:
            return input;
    }
}

void DataBinding::Refresh() {
    // Set before the ends are checked, so a binding that lacks one counts as refreshed too and
    // doesn't stay pending forever. Disabling doesn't reset it.
    m_hasAppliedValue = true;
    if (!SourceObject() || !TargetObject()) return;
    m_target.SetValue(Format(m_formatterID, m_source.GetValue()));
}

void DataBinding::OnEnabled() {
    // Registered first: a view that raises an error now may have its data later, and the refresh may disable this.
    if (const auto manager = DataBindingManager::Instance()) manager->Add(*this);
    if (m_autoRefreshOnEnable) Refresh();
}

void DataBinding::OnDisabled() {
    // A disabled binding leaves the list, so later marks of its source pass it by. When the
    // manager is already gone there is no list to leave.
    if (DataBindingManager::IsInstanceValid()) DataBindingManager::Instance()->Remove(*this);
}

void DataBindingView::Describe(engine::TypeBuilder<DataBindingView>& type) {
    type.Class<engine::Component>("DataBindingView");
}
