#include <set>

#include "engine/device/data_folder.h"
#include "game/ai/tutorial/waypoint_container.h"
#include "game/match/arena/arena.h"
#include "game/units/kinds/general_unit.h"
#include "tests/game/ai/skirmish.h"

namespace {

using Names = std::vector<std::string>;

// A tutorial's battle against a script.
class Lesson : public Skirmish {
public:
    explicit Lesson(const std::string& stages)
        : Skirmish({{"resources/botscripts/lesson", R"({ "asset": "BotScript", "m_generalUnitId": "generalBrugnarr",
                                                         "m_stages": [)" +
                                                        stages + "] }"}}) {
        config.m_remotePlayerType = MatchConfiguration::MatchPlayer::Scripted;
        config.m_useFtueArena = true;
        config.m_generalAbilityTimersEnabled = false;  // abilities are charged once the intro is over
        Match().SetForcedBotScript("lesson");
        Start();
    }
    Names PlayedWithin(int seconds) {
        RunFrames(seconds * LockstepManager::c_fps);
        return std::exchange(played, {});
    }
};

}  // namespace

TEST(Waypoints, AreKnownByTheirTagsAndByWhatTheyAreFor) {
    engine::RegisterEngineTypes();
    engine::TypeRegistry::Add<WaypointContainer>();
    const std::filesystem::path& folder = engine::DataFolder::Path();
    engine::WriteFileSafely(folder / "ground.json", R"({ "components": [{ "class": "WaypointContainer",
        "m_waypoints": [{ "tags": ["gate"], "groundPlanePosition": [1, 2] },
                        { "tags": ["gate"], "groundPlanePosition": [3, 4], "classification": "PlayerSummonConstraint" },
                        { "groundPlanePosition": [5, 6], "classification": "PlayerSummonConstraint" }] }] })");
    engine::Content::Open(folder);
    const auto& ground = dynamic_cast<engine::SceneObject&>(*engine::Content::Load("ground"));
    const auto& waypoints = *ground.GetComponent<WaypointContainer>();
    using enum WaypointContainer::WaypointType;
    std::set<float> tagged, forSummons;
    for (int i = 0; i < 100; ++i) {
        tagged.insert(waypoints.GetRandomWaypointPosition("gate")->x);
        forSummons.insert(waypoints.GetRandomWaypointPosition(PlayerSummonConstraint)->x);
    }
    EXPECT_EQ(tagged, (std::set<float>{1, 3}));
    EXPECT_EQ(forSummons, (std::set<float>{3, 5}));
    EXPECT_FALSE(waypoints.GetRandomWaypointPosition(PlayerHeroAbilityConstraint));
    engine::ResetProcess();
}

TEST(ScriptedBot, GoesThroughItsStages) {
    Lesson match(R"(
        { "waypointTag": "front", "deployAllUnits": true, "nextStageInterval": 2,
          "spawnableUnitIds": ["uFootman", "uArcher", "uFootman"] },
        { "waypointTag": "gate", "deployAllUnits": true, "advanceToNextStageTrigger": "OnLessonLearnt",
          "spawnableUnitIds": ["uLancer"] },
        { "waypointTag": "front", "loopStage": true, "nextStageInterval": 1, "spawnableUnitIds": ["uGunner"] })");
    EXPECT_EQ(match.Bot().DisplayName(), "FTUE BOT");
    EXPECT_EQ(match.PlayedWithin(1), Names{"uFootman"});
    EXPECT_EQ(match.PlayedWithin(5), (Names{"uArcher", "uFootman"}));  // 2 s after each
    EXPECT_EQ(match.PlayedWithin(5), Names{"uLancer"});
    QM::Messaging::Dispatch("OnLessonLearnt", "");
    EXPECT_GE(match.PlayedWithin(6).size(), 3u);
    EXPECT_EQ(match.PlayedWithin(3).front(), "uGunner");
}

TEST(ScriptedBot, AMessageMayInterruptAStage) {
    Lesson match(R"(
        { "waypointTag": "front", "loopStage": true, "nextStageInterval": 1, "spawnableUnitIds": ["uFootman"],
          "interruptAdvanceEnabled": true, "advanceToNextStageTrigger": "OnLessonLearnt" },
        { "waypointTag": "front", "deployAllUnits": true, "spawnableUnitIds": ["uArcher", "uLancer"] })");
    EXPECT_GE(match.PlayedWithin(5).size(), 3u);
    QM::Messaging::Dispatch("OnLessonLearnt", "");
    EXPECT_EQ(match.PlayedWithin(5), (Names{"uArcher", "uLancer"}));
}

TEST(ScriptedBot, GoesOnOnASlowMachine) {
    Lesson match(R"({ "waypointTag": "front", "loopStage": true, "nextStageInterval": 1,
                      "spawnableUnitIds": ["uFootman"] })");
    match.RunFrames(30, Lesson::c_slowFrame);
    EXPECT_GE(match.played.size(), 3u);
}

TEST(ScriptedBot, BurnsTheAbilitiesOfItsHeroesAndUsesItsGenerals) {
    Lesson match(R"({ "waypointTag": "front", "spawnableUnitIds": ["hCrusher"], "triggerGeneralAbility": true })");
    match.RunFrames(40);
    EXPECT_EQ(match.played, Names{"hCrusher"});
    EXPECT_FALSE(match.Slot(0).IsHeroAbility());
    match.FinishIntro();
    match.RunFrames(20);
    EXPECT_TRUE(match.Bot().GetGeneralUnit()->IsHeroAbilityInProgress());
}

TEST(ScriptedBot, WhatItCantPlayIsPassedOver) {
    Lesson match(R"(
        { "waypointTag": "nowhere", "deployAllUnits": true, "spawnableUnitIds": ["uFootman"] },
        { "waypointTag": "front", "deployAllUnits": true },
        { "waypointTag": "front", "deployAllUnits": true, "spawnableUnitIds": ["uArcher"] })");
    EXPECT_EQ(match.PlayedWithin(2), Names{"uArcher"});
}
