#pragma once

#include <optional>

#include "engine/content/content.h"
#include "game/ui/layout/safezone_adjustment.h"

// The rounded corners, notch and home bar of one family of devices, held sideways.
class SafezoneDevicePreset : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<SafezoneDevicePreset>& type);

    using AdjustMode = SafezoneAdjustment::AdjustMode;
    using DodgeMode = SafezoneAdjustment::DodgeMode;
    using SlideDirection = SafezoneAdjustment::SlideDirection;
    using InsetDirection = SafezoneAdjustment::InsetDirection;

    float InsetFractionCorners() const { return CornerRadius * 0.6f; }

    // The part of the screen to keep clear; none for another mode, or where the device has nothing to dodge.
    std::optional<float> GetSlideAdjustment(AdjustMode mode, DodgeMode dodge, SlideDirection direction,
                                            float screenAspect) const;
    std::optional<float> GetAnchorAdjustment(AdjustMode mode, DodgeMode dodge, InsetDirection direction,
                                             float screenAspect) const;
    bool ShouldDoAdjustment(AdjustMode mode, DodgeMode dodge, SlideDirection slideDir, InsetDirection insetDir) const;

    bool HasRoundedCorners = true;
    bool HasNotch = true;
    bool HasHomeBar = true;
    bool ShowHomeBar = false;   // in the visualiser
    float CornerRadius = 0.1f;  // parts of the screen's height
    float NotchDepth = 0.05f;   // of its width
    float NotchLength = 0.4f;   // of its height
    float HomeBarPos = 0.1f;    // of its height
    float HomeBarWidth = 0.3f;  // of its width

private:
    std::optional<float> Clearance(DodgeMode dodge, bool sideways, float screenAspect) const;
};
