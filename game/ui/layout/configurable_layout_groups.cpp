/*
 * Lets the passes of a layout group through only while it isn't frozen. The state comes from
 * ConfigurableLayout: marking the group sets it laying out again, and if freezing is on, LaysOut
 * turns false after a number of updates, 5 unless changed. The gated passes then return without
 * touching what the last layout left.
 */
#include "game/ui/layout/configurable_layout_groups.h"

void ConfigurableGridLayoutGroup::Describe(engine::TypeBuilder<ConfigurableGridLayoutGroup>& type) {
    DescribeAs(type, "ConfigurableGridLayoutGroup");
}

void ConfigurableGridLayoutGroup::CalculateHorizontalInputs() {
    if (LaysOut()) GridLayoutGroup::CalculateHorizontalInputs();
}

void ConfigurableGridLayoutGroup::CalculateVerticalInputs() {
    if (LaysOut()) GridLayoutGroup::CalculateVerticalInputs();
}

void ConfigurableGridLayoutGroup::PlaceHorizontally() {
    // A rebuild asked for without ResetFrameCount places nothing here while the group is frozen.
    if (LaysOut()) GridLayoutGroup::PlaceHorizontally();
}

void ConfigurableGridLayoutGroup::PlaceVertically() {
    if (LaysOut()) GridLayoutGroup::PlaceVertically();
}

void ConfigurableHorizontalLayoutGroup::Describe(engine::TypeBuilder<ConfigurableHorizontalLayoutGroup>& type) {
    DescribeAs(type, "ConfigurableHorizontalLayoutGroup");
}

void ConfigurableHorizontalLayoutGroup::CalculateHorizontalInputs() {
    if (LaysOut()) HorizontalLayoutGroup::CalculateHorizontalInputs();
}

void ConfigurableHorizontalLayoutGroup::PlaceHorizontally() {
    if (LaysOut()) HorizontalLayoutGroup::PlaceHorizontally();
}

void ConfigurableVerticalLayoutGroup::Describe(engine::TypeBuilder<ConfigurableVerticalLayoutGroup>& type) {
    DescribeAs(type, "ConfigurableVerticalLayoutGroup");
}

void ConfigurableVerticalLayoutGroup::CalculateVerticalInputs() {
    if (LaysOut()) VerticalLayoutGroup::CalculateVerticalInputs();
}

void ConfigurableVerticalLayoutGroup::PlaceVertically() {
    if (LaysOut()) VerticalLayoutGroup::PlaceVertically();
}
