/*
 * Works out what part of the screen an element gives up to a device's corners, notch or home bar.
 * The two queries each answer for one mode, reduce the direction to sideways or not, and leave the
 * rest to Clearance. An empty result means there is nothing to dodge, which is not the same as a
 * clearance of 0.
 */
#include "game/ui/layout/safezone_device_preset.h"

#include <algorithm>

void SafezoneDevicePreset::Describe(engine::TypeBuilder<SafezoneDevicePreset>& type) {
    type.Class<engine::Asset>("SafezoneDevicePreset");
    ENGINE_FIELDS(HasRoundedCorners, HasNotch, HasHomeBar, ShowHomeBar, CornerRadius, NotchDepth, NotchLength,
                  HomeBarPos, HomeBarWidth);
}

std::optional<float> SafezoneDevicePreset::GetSlideAdjustment(AdjustMode mode, DodgeMode dodge,
                                                              SlideDirection direction, float screenAspect) const {
    if (mode != AdjustMode::PositionSlide) return std::nullopt;
    return Clearance(dodge, direction == SlideDirection::Right || direction == SlideDirection::Left, screenAspect);
}

std::optional<float> SafezoneDevicePreset::GetAnchorAdjustment(AdjustMode mode, DodgeMode dodge,
                                                               InsetDirection direction, float screenAspect) const {
    if (mode != AdjustMode::AnchorInset) return std::nullopt;
    return Clearance(dodge, direction != InsetDirection::FromBottom, screenAspect);
}

bool SafezoneDevicePreset::ShouldDoAdjustment(AdjustMode mode, DodgeMode dodge, SlideDirection slideDir,
                                              InsetDirection insetDir) const {
    // Only the presence of a value counts here, so the aspect of 1 has no effect on the answer.
    return GetSlideAdjustment(mode, dodge, slideDir, 1) || GetAnchorAdjustment(mode, dodge, insetDir, 1);
}

// The notch lies at a side, the home bar at the bottom.
std::optional<float> SafezoneDevicePreset::Clearance(DodgeMode dodge, bool sideways, float screenAspect) const {
    const auto dodges = [&](DodgeMode feature) { return dodge == feature || dodge == DodgeMode::DodgeEverything; };
    std::optional<float> widest;
    // The features share the space at an edge, so the largest counts and they are not added up.
    const auto keepClear = [&](float part) { widest = std::max(widest.value_or(0), part); };
    if (HasRoundedCorners && dodges(DodgeMode::DodgeCorners)) {
        // The radius is a part of the height, so a sideways clearance is divided by the aspect to
        // become a part of the width. Radius 0.1 at aspect 2 gives 0.06 / 2 = 0.03, and a notch of
        // 0.05 then wins. An aspect of 0 or less counts as 1.
        keepClear(InsetFractionCorners() / (sideways && screenAspect > 0 ? screenAspect : 1));
    }
    if (sideways && HasNotch && dodges(DodgeMode::DodgeNotch)) keepClear(NotchDepth);
    if (!sideways && HasHomeBar && dodges(DodgeMode::DodgeHomebar)) keepClear(HomeBarPos);
    return widest;
}
