/*
 * Steps a match's referee by hand, one second at a time, and checks what it decides. Wounds reach
 * it as bus messages, falls through a flag that the test's players report. Its verdicts come back
 * over the bus, where a listener collects them; the power multipliers and the phase are read from
 * the referee itself.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "tests/game/match/small_match.h"

using testing::ElementsAre;

namespace {

// The winners that the bus named; none for a draw.
class Verdicts : public QM::MessageTarget {
public:
    Verdicts() {
        QM::Messaging::AddListener(Messages::OnMatchEnded, this, &Verdicts::Hear);
        QM::Messaging::AddListener(Messages::OnOvertimeReached, this, &Verdicts::HearOvertime);
    }
    std::vector<int> winners;  // -1: a draw
    bool overtime = false;

private:
    // A null winner is stored as -1, so that a draw also fills the list and ends the loop that
    // waits for a verdict.
    void Hear(Player* winner) { winners.push_back(winner ? winner->PlayerIdx() : -1); }
    void HearOvertime() { overtime = true; }
};

}  // namespace

TEST(RefereeTest, DecidesByGeneralsThenLeadThenOvertime) {
    struct Event {
        int second;
        int victim;
        bool falls = false;  // else it is wounded
    };
    struct Case {
        const char* name;
        std::vector<Event> events;
        // Counted after the deciding step: a fall at 30 is judged in the step of that second, and
        // the counter then stands at 31.
        int endsAt;  // second
        int winner;
        bool overtime;
    };
    // If both fall in one step, player 1 is expected to win. In the last row the lead is settled
    // at 60 and outweighs the leader's own fall in that step.
    const Case cases[] = {
        {"nobody scores", {}, 120, -1, true},
        {"lead at the end of the time", {{10, 1}}, 60, 0, false},
        {"a tie, then the first lead", {{10, 1}, {20, 0}, {75, 0}}, 76, 1, true},
        {"a general falls", {{5, 0}, {30, 1, true}}, 31, 0, false},
        {"both fall at once", {{30, 0, true}, {30, 1, true}}, 31, 1, false},
        {"the leader's general falls with the last second", {{10, 1}, {59, 0, true}}, 60, 0, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        SmallMatch match;
        match.StartAndReach(GameManager::State::Gameplay);
        MatchController& referee = *match.Match().GetMatchController();
        referee.SetIntroCamerasDuration(Fixed::Zero);
        referee.Init(nullptr, {});
        // Made anew for each case, so no verdict carries over, and destroyed before the match.
        Verdicts verdicts;
        int second = 0;
        // Without a verdict the loop stops at 200, and the checks below fail instead of the test
        // hanging.
        for (; verdicts.winners.empty() && second < 200; ++second) {
            // Events go out before the step of their second, so that this step already judges
            // them.
            for (const Event& event : c.events) {
                if (event.second != second) continue;
                if (event.falls) {
                    match.PlayerAt(event.victim).hasFallen = true;
                } else {
                    QM::Messaging::Dispatch(Messages::OnGeneralWounded, event.victim, 1);
                }
            }
            referee.LockstepSimulate(Fixed::One);
        }
        EXPECT_EQ(second, c.endsAt);
        EXPECT_THAT(verdicts.winners, ElementsAre(c.winner));
        EXPECT_EQ(verdicts.overtime, c.overtime);
    }
}

TEST(RefereeTest, TheLastMinuteGivesExtraPowerAndOvertimeHelpsHeroes) {
    SmallMatch match;
    match.StartAndReach(GameManager::State::Gameplay);
    MatchController& referee = *match.Match().GetMatchController();
    EXPECT_EQ(referee.GetResourceGenMultiplier(), Fixed::One);
    QM::Messaging::Dispatch(Messages::OnRequestExtraPower);
    EXPECT_EQ(referee.GetResourceGenMultiplier(), Fixed::CreateFromInt(2));
    EXPECT_EQ(referee.GetHeroResourceGenMultiplier(), Fixed::One);
    // Seventy steps go past the 60 at which a lead would decide, but stay short of the 120 that
    // ends a draw.
    for (int second = 0; second < 70; ++second) referee.LockstepSimulate(Fixed::One);
    EXPECT_EQ(referee.State(), MatchController::MatchState::OvertimePhase);
    EXPECT_EQ(referee.GetHeroResourceGenMultiplier(), Fixed::CreateFromInt(2));
}
