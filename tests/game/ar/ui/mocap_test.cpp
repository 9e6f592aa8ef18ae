/*
 * Checks how content reacts while a person is followed by motion capture: renderers are hidden,
 * helper assets appear and status colours change. The scenes come from JSON, and the tests set the
 * status and the mode themselves, so no tracking takes place. A status leads to a handler chosen
 * by the status and by whether mocap is active, and the handler runs the actions or picks the
 * colour that the content lists for that pair.
 */
#include <gtest/gtest.h>

#include "game/ar/model/ar_mode_manager.h"
#include "game/ar/ui/ar_ui_types.h"
#include "game/ar/ui/mocap/ar_mocap_reactions.h"
#include "game/ar/ui/mocap/ar_mocap_status.h"
#include "game/ui/ui_types.h"
#include "tests/game/camera/camera_content.h"

namespace {

// What content says about following, without a device that follows anybody.
constexpr const char* c_sign = R"({
        "components": [
            { "class": "ARMocapComponentToggle", "m_componentsToToggle": ["./Banner"] },
            { "class": "ARMocapStatusVisualBlending", "m_statusSetupList": [
                { "status": "LostTracking", "mocapActive": true, "color": [1, 0, 0], "animated": true },
                { "status": "LostTracking", "mocapActive": true, "color": [0, 1, 0] }] },
            { "class": "ARMocapStatusHelperAssets", "m_backgroundAssets": "./Ground", "m_assetList": ["./Banner"] },
            { "class": "ARMocapStatusController",
              "onLostTracking_MocapNotActive": [{ "target": "./", "operation": "TurnOffHelperAssets" }],
              "onLostTracking_MocapActive": [{ "target": "./", "operation": "ActivateHelperAsset", "argument": { "ref": "./Banner" } }],
              "onLostTrackingExtended_MocapActive": [{ "target": "./", "operation": "TurnOffHelperAssets" }] }
        ],
        "children": [{ "name": "Ground" }, { "name": "Banner", "components": [{ "class": "MeshRenderer" }] }]
    })";

// The manager is a member with an initializer, so it exists before the constructor's body builds
// the sign that reacts to it.
class WhileSomebodyIsFollowed : public CameraContentTest {
protected:
    WhileSomebodyIsFollowed() {
        RegisterARUITypes();
        sign = &Make<ARMocapStatusController>(c_sign).sceneObject();
    }

    ARModeManager& mode = engine::SceneObject::New("AR").AddComponent<ARModeManager>();
    engine::SceneObject* sign = nullptr;
};

TEST_F(WhileSomebodyIsFollowed, WhatWouldNotFollowIsHidden) {
    // The toggle works on the renderer and leaves the object active, so the check reads Enabled
    // and not IsActive.
    const auto& banner = *sign->FindChild("Banner")->GetComponent<engine::Renderer>();
    mode.StartArMocap(true);
    EXPECT_FALSE(banner.Enabled());
    // Mocap was on, so the toggle ends it and the banner may be seen again.
    mode.ToggleArMocap();
    EXPECT_TRUE(banner.Enabled());
}

TEST_F(WhileSomebodyIsFollowed, TheStatusIsToldAnewWhenTheUnitBeginsToFollow) {
    auto& status = *sign->GetComponent<ARMocapStatusController>();
    // Both objects must be active to count as shown: the background and the one asset that the
    // action names.
    const auto shown = [&] { return sign->FindChild("Banner")->IsActive() && sign->FindChild("Ground")->IsActive(); };
    // Mocap is not active yet, so this runs onLostTracking_MocapNotActive, which turns the assets
    // off.
    status.SetStatus(ARMocapStatus::LostTracking);
    EXPECT_FALSE(shown());
    mode.StartArMocap(true);
    // The status stays LostTracking, yet its other event must now run, because the activation has
    // changed which of the two applies.
    status.OnARMocapActivationChange(true);
    EXPECT_TRUE(shown());
    // The sign lists no action for None, so what was shown before stays.
    status.SetStatus(ARMocapStatus::None);
    EXPECT_TRUE(shown());
    status.SetStatus(ARMocapStatus::LostTrackingExtended);
    EXPECT_FALSE(shown());
}

TEST_F(WhileSomebodyIsFollowed, TheFirstLookOfAStatusCountsAndOneWithoutIsClear) {
    const auto& looks = *sign->GetComponent<ARMocapStatusVisualBlending>();
    // Two entries fit LostTracking with mocap active, red and green. The red one stands first and
    // wins, and it brings its animated flag along.
    const MocapStatusVisualSetup lost = looks.GetVisualDataFromStatus(ARMocapStatus::LostTracking, true);
    EXPECT_EQ(lost.color, (engine::Color{1, 0, 0}));
    EXPECT_TRUE(lost.animated);
    // No entry fits the status without mocap. The result is a colour of zeros, alpha included, and
    // no animation, not the look of the nearest entry.
    const MocapStatusVisualSetup other = looks.GetVisualDataFromStatus(ARMocapStatus::LostTracking, false);
    EXPECT_EQ(other.color, (engine::Color{0, 0, 0, 0}));
    EXPECT_FALSE(other.animated);
}

// The UI types are registered as well, because this content uses a TweenColor beside the AR
// components.
class ColorsOfFollowing : public CameraContentTest {
protected:
    ColorsOfFollowing() {
        RegisterUITypes();
        RegisterARUITypes();
    }
};

TEST_F(ColorsOfFollowing, EachStatusTurnsToItsOwn) {
    using Looks = ARMocapStatusVisualBlending;
    // An entry without mocapActive counts as not active. The eight colours all differ: red and
    // green tell the status, and blue is 1 exactly where mocap is active, so a handler that mixes
    // up either part gives a wrong colour.
    Looks& looks = Make<Looks>(R"({ "components": [
        { "class": "TweenColor" },
        { "class": "ARMocapStatusVisualBlending", "m_colorTween": "./:TweenColor", "m_statusSetupList": [
            { "status": "HumanNeverDetected", "color": [0, 0, 0] },
            { "status": "HumanNeverDetected", "mocapActive": true, "color": [0, 0, 1] },
            { "status": "HumanTracked", "color": [0, 1, 0] },
            { "status": "HumanTracked", "mocapActive": true, "color": [0, 1, 1] },
            { "status": "LostTracking", "color": [1, 0, 0] },
            { "status": "LostTracking", "mocapActive": true, "color": [1, 0, 1] },
            { "status": "LostTrackingExtended", "color": [1, 1, 0] },
            { "status": "LostTrackingExtended", "mocapActive": true, "color": [1, 1, 1] }] }] })");
    const std::pair<void (Looks::*)(), engine::Color> cases[] = {
        {&Looks::OnHumanNeverDetected_MocapNotActive, {0, 0, 0}},
        {&Looks::OnHumanNeverDetected_MocapActive, {0, 0, 1}},
        {&Looks::OnHumanTracked_MocapNotActive, {0, 1, 0}},
        {&Looks::OnHumanTracked_MocapActive, {0, 1, 1}},
        {&Looks::OnLostTracking_MocapNotActive, {1, 0, 0}},
        {&Looks::OnLostTracking_MocapActive, {1, 0, 1}},
        {&Looks::OnLostTrackingExtended_MocapNotActive, {1, 1, 0}},
        {&Looks::OnLostTrackingExtended_MocapActive, {1, 1, 1}}};
    for (const auto& [becomesSo, color] : cases) {
        (looks.*becomesSo)();
        // The tween's end colour is compared, so no frames have to run until the colour is
        // reached.
        EXPECT_EQ(looks.GetComponent<TweenColor>()->m_colorEnd, color);
    }
}

}  // namespace
