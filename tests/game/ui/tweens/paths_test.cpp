/*
 * Tests movement along paths whose points are transforms or markers found by name. Marker places a
 * named StitchedMarker, a hint component refers to it in JSON, and the path moves its object or
 * its particles as frames run. Watch gathers both callbacks in m_told, so one string shows which
 * came, how often and in what order.
 */
#include "game/ui/tweens/paths/hints.h"
#include "tests/game/ui/test_widgets.h"

namespace {

class PathsTest : public WidgetsTest {
protected:
    static StitchedMarker& Marker(const std::string& name, engine::Vec3 place) {
        StitchedMarker& marker = StitchedMarker::CreateNewMarker(nullptr, name, false);
        marker.transform().SetPosition(place);
        return marker;
    }
    // The callbacks from Watch write to m_told, which is destroyed before the base class
    // destructor runs. The object therefore has to go first.
    ~PathsTest() override { engine::DestroyNow(m_made.Get()); }  // while there is someone to tell

    void Watch(BaseAnimatableOverTime& path) {
        path.SetActionAfter([this] { m_told += "first "; }, [this] { m_told += "all "; });
    }

    std::string m_told;
};

TEST_F(PathsTest, AnObjectFliesAlongACurveBetweenMarkersAndArrivesOnce) {
    Marker("Chest", {0, 0, 0});
    Marker("Sky", {4, 8, 0});
    StitchedMarker& counter = StitchedMarker::CreateNewMarker(nullptr, "Counter_{0}", true);
    counter.transform().SetPosition({8, 0, 0});
    auto& path = MakeWith<BaseAnimatableOverTime>(R"({"class": "BezierLerpOverTimeHint", "m_objectToTranslate": "./",
        "m_startTransformHint": "Chest", "m_midTransformHint": "Sky", "m_endTransformHint": "Counter_Gold"})");
    // The marker gets its final name only here, after the path that looks for Counter_Gold was
    // made, so the path must be able to find it late.
    counter.FormatID("Gold");
    Watch(path);
    path.SetSingleObjectProgress(0.5f);
    Frames();
    // At one half a quadratic curve weighs its points 1/4, 1/2, 1/4: x is 0 + 2 + 2 = 4 and y is 0
    // + 4 + 0 = 4.
    EXPECT_EQ(path.transform().Position(), (engine::Vec3{4, 4, 0}));
    // Progress beyond 1 is held at the end, and the arrival is told once although three frames
    // pass there.
    path.SetSingleObjectProgress(3);
    Frames(3);
    EXPECT_EQ(path.transform().Position(), (engine::Vec3{8, 0, 0}));
    EXPECT_EQ(m_told, "first ");
}

TEST_F(PathsTest, AFlightHaltsWhenAnotherTakesItsMarkersNameAndCanStartAgain) {
    StitchedMarker& old = Marker("Counter", {8, 0, 0});
    Marker("Chest", {});
    auto& path = MakeWith<BaseAnimatableOverTime>(R"({"class": "LerpPositionOverTimeHint", "m_objectToTranslate": "./",
        "m_startingTransformHint": "Chest", "m_targetTransformHint": "Counter", "m_progress": 0.5})");
    path.SetEnabledState(true);
    Watch(path);
    // Adding the same marker under its own name changes nothing; a different one ends the flight.
    StitchedHintRegistry::AddToRegistry("Counter", old);
    EXPECT_EQ(m_told, "");
    Marker("Counter", {2, 0, 0});
    EXPECT_EQ(m_told, "first all ");
    EXPECT_FALSE(m_made->IsActive());

    // The restart looks the name up anew: half way to the second marker's 2 is 1, where the old
    // marker would give 4.
    path.SetEnabledState(true);
    Frames();
    EXPECT_EQ(path.transform().Position().x, 1);
    old.SetEnabled(false);
    EXPECT_EQ(StitchedHintRegistry::GetKeyValue("Counter"), nullptr);
}

TEST_F(PathsTest, ACurveThatLacksAPointEnds) {
    Make(
        R"({"components": [{"class": "BezierLerpOverTime", "m_objectToTranslate": "./A", "m_points": ["./A", "./B", "./C", null]}],
             "children": [{"name": "A"}, {"name": "B"}, {"name": "C"}]})");
    auto& path = The<BezierLerpOverTime>();
    path.SetEnabledState(true);
    const std::optional<engine::Vec3> places[] = {std::nullopt, engine::Vec3{1, 2, 3}, std::nullopt};
    // Two positions are too few and end the curve. Three keep it going, although the fourth entry
    // of m_points is null.
    path.SetPositions(std::span(places).first(2));
    Frames();
    EXPECT_FALSE(m_made->IsActive());

    path.SetPositions(places);
    path.SetEnabledState(true);
    Frames();
    EXPECT_TRUE(m_made->IsActive());
    EXPECT_EQ(The<engine::Transform>("B").Position().z, 3);
}

TEST_F(PathsTest, ParticlesFlyByTheirAgeAndTheLastOneEndsIt) {
    Make(R"({"active": false, "components": [
        {"class": "ParticleSystem", "loops": false, "duration": 0.5, "rateOverTime": 8, "startLifetime": {"from": 1, "to": 1}},
        {"class": "LerpPositionOverTime", "m_mode": "ParticleSystem", "m_particleSystem": "./",
         "m_startingTransform": "./", "m_targetTransform": "./To"}],
        "children": [{"name": "To", "position": [10, 0, 0]}]})");
    auto& path = The<BaseAnimatableOverTime>();
    Watch(path);
    path.SetEnabledState(true);
    // A rate of 8 makes about one particle per frame for half a second, and each lives 1 s. The
    // oldest is therefore gone after 9 frames in all, and the last one after 15.
    Frames(6);
    const engine::Particle oldest = The<engine::ParticleSystem>().Particles().at(0);
    EXPECT_NEAR(oldest.position.x, oldest.age * 10, 1e-4);
    Frames(3);
    EXPECT_EQ(m_told, "first ");
    Frames(6);
    EXPECT_EQ(m_told, "first all ");
    EXPECT_FALSE(m_made->IsActive());

    m_made->SetActive(true);  // as a timeline begins the next flight
    The<engine::ParticleSystem>().Play();
    Frames(6);
    EXPECT_GT(The<engine::ParticleSystem>().Particles().at(0).position.x, 3);
}

TEST_F(PathsTest, HintsPlaceAndTurnTheirObject) {
    Marker("From", {1, 0, 0});
    Marker("To", {1, 0, -5});
    Make(R"({"components": [{"class": "SetPositionHint", "m_targetHint": "From"},
        {"class": "RotateTowardsTargetHint", "m_startingTransformHint": "From", "m_targetTransformHint": "To"}]})");
    Frames();
    EXPECT_EQ(m_made->transform().Position().x, 1);
    EXPECT_NEAR(m_made->transform().Forward().z, -1, 1e-5);
}

}  // namespace
