/*
 * Breaks loaded game content on purpose and expects the content checks to name each break. Both
 * tests first confirm that the content as loaded brings no such complaint, then change it in
 * memory and compare the messages with the text they expect. The fixture registers the types and
 * opens the content before a test and resets the process after it, so that a broken unit or
 * tracker doesn't reach the next test.
 */
#include <gmock/gmock.h>

#include "engine/engine.h"
#include "game/client/game_types.h"
#include "game/meta/quests/model/battle/quest_tracker_config.h"
#include "game/meta/quests/model/quests_check.h"
#include "game/units/health/status_effects_check.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Slips that nobody would notice before a player does.
class ContentSlips : public testing::Test {
protected:
    ContentSlips() {
        RegisterGameTypes();
        engine::Content::Open();
    }
    ~ContentSlips() override { engine::ResetProcess(); }

    // Inactive parts are changed too. Parts without such a member are skipped, so a unit that has
    // none at all passes through here unchanged and without a failure.
    static void Cause(const char* effect, std::string_view unit) {
        auto& object = dynamic_cast<engine::SceneObject&>(*engine::Content::Load(unit));
        for (engine::Component* part : object.GetComponentsBelow<engine::Component>(engine::Inactive::Include)) {
            const engine::MemberInfo* const member = part->Type().FindMember("m_statusEffectType");
            if (!member) continue;
            EXPECT_TRUE(member->write(*part, std::string(effect)));
        }
    }
};

TEST_F(ContentSlips, AStatusEffectNeedsTheStatsOfWhoeverCausesIt) {
    EXPECT_THAT(CheckStatusEffects(), IsEmpty());
    Cause("Slow", "units/uDrake");
    Cause("Burn", "units/pBolt");
    // ElementsAre wants exactly these four messages in this order: those about uBallista come
    // first although uDrake was changed first.
    EXPECT_THAT(CheckStatusEffects(),
                ElementsAre(HasSubstr(R"("uBallista" has no "heroAbility.tickDamage" for the "Burn" of units/pBolt)"),
                            HasSubstr(R"("uBallista" has no "heroAbility.tickRate")"),
                            HasSubstr(R"("uDrake" has no "heroAbility.slowFactor" for the "Slow" of units/uDrake)"),
                            HasSubstr(R"("uDrake" has no "heroAbility.duration")")));
    Cause("Rage", "units/uDrake");
    EXPECT_THAT(CheckStatusEffects(), testing::Contains(HasSubstr(R"(status_effects.json: no row for the "Rage")")));
}

TEST_F(ContentSlips, AQuestCountsAMessageOfItsKind) {
    using Trackers = std::vector<QuestTrackerConfig::QuestTrackerData>;
    EXPECT_THAT(CheckQuestContent(), testing::Not(testing::Contains(HasSubstr("can't count"))));
    // The check reads the shared instance, so the slip has to be written there, past its const
    // access.
    auto& trackers = const_cast<Trackers&>(QuestTrackerConfig::Instance()->Trackers());
    trackers[0].m_messageName = "OnUnitBeginsSpawning";
    trackers[1].m_messageName = "OnMatchEnded";  // tells a player, not a unit
    EXPECT_THAT(
        CheckQuestContent(),
        testing::IsSupersetOf({HasSubstr(R"(QuestTrackerConfig.json: "cardPlayed" can't count "OnUnitBeginsSpawning")"),
                               HasSubstr(R"("fighterDefeated" can't count "OnMatchEnded")")}));
}

}  // namespace
