#include "game/ai/opponent/ai_definition.h"
#include "game/units/kinds/general_unit.h"
#include "tests/game/ai/skirmish.h"

namespace {

// What the HUD would show.
class ShownEmotes : public MatchView {
public:
    ShownEmotes() { Set(this); }
    ~ShownEmotes() override { Set(nullptr); }
    void ShowEmote(const std::string& emoteId, EmoteType, Player& player) override {
        emotes.push_back(emoteId);
        QM::Messaging::Dispatch(Messages::OnPlayerTriggeredEmote, &player);
    }
    std::vector<std::string> emotes;
};

}  // namespace

TEST(Opponent, IsSetUpByTheServerUnlessItsDefinitionIsForced) {
    const Skirmish::File forced{"resources/ai/forced", R"({ "asset": "AIDefinition",
        "m_forcedPlayerNameStringId": "STR_UNIT_UFOOTMAN", "m_forcedGeneralUnitId": "generalLordArgentor",
        "m_forcedStandardUnitIds": ["uSquad", "uSquad", "uMedic"] })"};
    for (const bool isForced : {false, true}) {
        Skirmish match({forced});
        match.config.m_botInitData.botDisplayName = "Ada";
        if (isForced) match.Match().SetForcedAiDefinition("forced", true);
        match.Start();
        EXPECT_EQ(match.Bot().DisplayName() == "Ada", !isForced);
        EXPECT_EQ(match.Bot().Level(), 1);
        EXPECT_EQ(match.Bot().GetGeneralUnit()->UnitId(), isForced ? "generalLordArgentor" : "generalBrugnarr");
        EXPECT_EQ(match.Slot(2).IsEmpty(), isForced);  // two different cards
    }
}

TEST(Opponent, ThinksOnlyWhileItIsSwitchedOn) {
    Skirmish match({Knows("uFootman", R"("m_unitCategories": "Melee")")});
    match.Start();
    match.RunFrames(300);
    EXPECT_TRUE(match.played.empty());
    match.Match().SetAiEnabled(true);
    match.RunFrames(300);
    EXPECT_FALSE(match.played.empty());
}

TEST(Opponent, ThinksOnASlowMachineToo) {
    Skirmish match({Knows("uFootman", R"("m_unitCategories": "Melee")")});
    match.Start();
    match.Match().SetAiEnabled(true);
    match.RunFrames(60, Skirmish::c_slowFrame);
    EXPECT_FALSE(match.played.empty());
}

TEST(Opponent, DecidesWhenItIsTimeAndNobodyElseActs) {
    Skirmish match({Definition(1)});  // every second
    match.Start();
    engine::BehaviourTree& wait = match.Begin(R"("BT_Corvane_AI_WaitForReassess")");
    ASSERT_TRUE(match.Do(R"("BT_Corvane_AI_TryClaimActionLock")"));
    EXPECT_FALSE(match.Do(R"("BT_Corvane_AI_TryClaimActionLock")"));
    match.RunFrames(40);
    wait.Tick();
    EXPECT_TRUE(wait.IsRunning());
    ASSERT_TRUE(match.Do(R"("BT_Corvane_AI_ReleaseActionLock")"));
    wait.Tick();
    EXPECT_TRUE(match.Succeeded(wait));

    EXPECT_TRUE(match.Do(R"("BT_Corvane_AI_WaitUntilInGameplay")", 1));
    EXPECT_FALSE(match.Do(R"({ "task": "BT_Corvane_AI_WaitUntilInGameplay", "m_invert": true })", 1))
        << "it isn't over";
}

TEST(Opponent, LeavesTheFieldToItsGeneralsAbilityForAWhile) {
    Skirmish match({});
    match.config.m_generalAbilityTimersEnabled = false;  // it is charged at once
    match.Start();
    match.FinishIntro();
    match.RunFrames(2);
    const std::string queued =
        R"({ "task": "BT_Corvane_AI_IsAbilityGeneralQueued", "m_generalAbilityControlLockoutDuration": 1 })";
    EXPECT_FALSE(match.Do(queued));
    ASSERT_TRUE(match.Do(R"("BT_Corvane_AI_CheckGeneralAbilityTimer", "BT_Corvane_AI_WaitForGeneralAbilityResource",
                            "BT_Corvane_AI_UseGeneralAbility")"));
    EXPECT_TRUE(match.Do(queued));
    match.RunFrames(20);
    EXPECT_TRUE(match.Bot().GetGeneralUnit()->IsHeroAbilityInProgress());
    EXPECT_TRUE(match.Do(queued));
    match.RunFrames(25);
    EXPECT_FALSE(match.Do(queued));
}

TEST(Opponent, AnswersWithAnEmoteAndThenKeepsSilentForAWhile) {
    Skirmish match({{"ai/emotes_cheerful", R"({ "asset": "AIEmotePersonalityConfig", "m_emoteConfig": [
            { "trigger": "HumanUsedEmote", "emotes": [{ "emoteId": "hello", "usageChance": 1 }] }] })"},
                    {"match/player_ai", R"({ "components": [
            { "class": "Player_AIControlled" }, { "class": "BehaviourTree", "m_tree": "trees/ai_opponent" },
            { "class": "ArtificialIntelligence_BehaviourTree", "m_gameplayBehaviourTree": "./" },
            { "class": "AIEmoteStateMachine", "m_personalityConfigMappings": [{
                "Config": "ai/emotes_cheerful", "SelectionChance": 1,
                "EmoteRequestIntervalRange": { "rangeStart": 1, "rangeEnd": 1 },
                "CooldownIntervalRange": { "rangeStart": 4, "rangeEnd": 4 } }] }] })"}});
    match.config.m_type = MatchConfiguration::MatchType::Event;
    match.Start();
    ShownEmotes hud;
    const auto greetAndRun = [&](int frames) {
        QM::Messaging::Dispatch(Messages::OnPlayerTriggeredEmote, &match.Human());
        match.RunFrames(frames);
        return hud.emotes.size();
    };
    EXPECT_EQ(greetAndRun(20), 0u);
    EXPECT_EQ(greetAndRun(40), 1u);
    EXPECT_EQ(greetAndRun(65), 1u);
    EXPECT_EQ(greetAndRun(60), 2u);
    EXPECT_EQ(hud.emotes, (std::vector<std::string>{"hello", "hello"}));

    match.RunFrames(40, Skirmish::c_slowFrame);
    QM::Messaging::Dispatch(Messages::OnPlayerTriggeredEmote, &match.Human());
    match.RunFrames(10, Skirmish::c_slowFrame);
    EXPECT_EQ(hud.emotes.size(), 3u) << "on a slow machine, too";
}
