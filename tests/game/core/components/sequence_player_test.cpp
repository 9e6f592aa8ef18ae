/*
 * Checks how timeline tracks are found by name or by type and how objects are bound to them. A
 * timeline is read from a content file and given to a player, which the static helpers then
 * search. HasTrack and the binding calls compare names loosely, while GetTrack wants the exact
 * name of a track outside any group. The binding steps build on each other, so their order
 * matters.
 */
#include <gmock/gmock.h>

#include "engine/base/reset.h"
#include "engine/content/content.h"
#include "engine/device/data_folder.h"
#include "engine/shown/motion/animator.h"
#include "engine/shown/shown_types.h"
#include "game/core/components/sequence_player_extension_methods.h"

namespace {

using Sequences = QM::SequencePlayerExtensionMethods;
using engine::Animator;
using engine::SceneObject;

// Case is ignored and one " track" is dropped from the end of a name. "Camera Track Track"
// therefore still ends in "track" and differs from "camera", and "CameraTrack" keeps its ending
// for want of the space.
TEST(SequencePlayer, TrackNamesMatchWithoutTheirEnding) {
    const struct {
        const char *a, *b;
        bool match;
    } cases[] = {
        {"Camera Track", "camera", true},
        {"Camera Track Track", "camera", false},
        {"Intro", "intro track", true},
        {"CameraTrack", "camera", false},
        {" track", "", true},
    };
    for (const auto& test : cases) EXPECT_EQ(Sequences::CompareNames(test.a, test.b), test.match) << test.a;
}

TEST(SequencePlayer, TracksAreFoundAndBound) {
    engine::RegisterShownTypes();
    // Two tracks answer to "general" in a loose comparison: first the activation track inside the
    // group, then the animation track outside it.
    engine::WriteFileSafely(engine::DataFolder::Path() / "intro.json", R"({"asset": "Timeline", "tracks": [
        {"class": "TimelineGroup", "name": "People", "tracks": [{"class": "ActivationTrack", "name": "General"}]},
        {"class": "AnimationTrack", "name": "General Track"},
        {"class": "AnimationTrack", "name": "Banner"}]})");
    engine::Content::Open(engine::DataFolder::Path());
    engine::TimelinePlayer& player = SceneObject::New().AddComponent<engine::TimelinePlayer>();
    EXPECT_FALSE(Sequences::HasTrack(player, "general"));  // it has no timeline yet
    player.SetAsset(dynamic_cast<engine::Timeline&>(*engine::Content::Load("intro")));

    EXPECT_TRUE(Sequences::HasTrack(player, "general track"));
    EXPECT_EQ(Sequences::GetTrack(player, "General"), nullptr);  // lies in a group
    EXPECT_EQ(Sequences::GetTrack(player, "general track"), nullptr);
    EXPECT_TRUE(Sequences::GetTrack(player, "General Track"));
    // The type may be what a track binds or the track's own class; both ways lead to the two
    // animation tracks. The one track for scene objects lies in the group, so groups are searched
    // too.
    EXPECT_EQ(Sequences::GetTracks<Animator>(player).size(), 2u);
    EXPECT_EQ(Sequences::GetTracks<engine::AnimationTrack>(player).size(), 2u);
    EXPECT_EQ(Sequences::GetTracks<SceneObject>(player).size(), 1u);

    Animator& general = SceneObject::New().AddComponent<Animator>();
    Sequences::SetBindingObject(player, "general", general);  // the first of that name takes scene objects only
    EXPECT_EQ(player.Binding(*Sequences::GetTrack(player, "General Track")), &general);
    // Reading stops at the first track of that name, the activation track, so the animator on the
    // second is not seen.
    EXPECT_EQ(Sequences::GetBindingObject<Animator>(player, "general"), nullptr);

    Sequences::SetBindingObject(player, "general", general.sceneObject());
    EXPECT_EQ(Sequences::GetBindingObject<SceneObject>(player, "general"), &general.sceneObject());
    EXPECT_EQ(Sequences::GetBindingObject<Animator>(player, "general"), nullptr);

    // Without a name the object goes to tracks that take its type, among them Banner, which no
    // earlier call has bound.
    Sequences::SetBindingObject<Animator>(player, general);
    EXPECT_EQ(Sequences::GetBindingObject<Animator>(player, "banner"), &general);
    engine::ResetProcess();
}

}  // namespace
