#pragma once

#include "engine/canvas/text_label.h"
#include "game/core/text/text.h"
#include "game/tutorial/ui/looks/popups.h"
#include "game/ui/text/tag.h"
#include "tests/game/tutorial/ui/learner.h"

// Knows nothing of the game, and does only what the screen says.
class Obedient : public Learner {
protected:
    static void TapAt(engine::Vec2 place) {
        Finger(engine::TouchPhase::Began, place);
        Finger(engine::TouchPhase::Ended, place);
    }

    void NoteWhatIsSaid() {
        const bool wasRankShown = std::exchange(m_isRankShown, UIToolTip_Tutorial::TooltipShowing());
        if (m_isRankShown && !wasRankShown) Step("lesson_realms");
        const engine::SceneObject* const words = Find("Line/Bubble/Words");
        const std::string speech = DialogName() == "DLG_FTUE" ? "speech" : "";
        const std::string said = words ? words->GetComponent<engine::TextLabel>()->Text() : speech;
        if (std::exchange(m_said, said) == said || said.empty()) return;
        Wait(0.5);
        Step("lesson_" + (said == speech ? speech : NameOf(said)));
    }
    // "STR_LESSON_DRAG" is "drag".
    static std::string NameOf(const std::string& said) {
        constexpr auto c_says = static_cast<int>(PayloadType_Game::ShowLargeTooltip);
        for (TutorialSet* const set : Lessons().Data()->TutorialSets()) {
            for (const TutorialStep& step : set->Steps()) {
                if (step.PayloadType() != c_says || QM::Text::Get(step.PayloadData()[0]) != said) continue;
                std::string name = step.PayloadData()[0].substr(std::string_view("STR_LESSON_").size());
                for (char& letter : name) letter = static_cast<char>(std::tolower(letter));
                return name;
            }
        }
        return "hint";
    }
    void Fight() {
        if (winsAtOnce) {
            Await("the intro's end", [] { return GameManager::Instance()->IntroFinished(); });
            Wait(1);
            WinBattle();
            return Await("the end", [] { return !GameManager::Instance()->IsInGameplayState(); });
        }
        constexpr double c_longest = 300;
        const double begun = engine::Clock::SinceStartUnscaled();
        CardPlayer player;
        while (GameManager::Instance()->IsInGameplayState()) {
            if (engine::Clock::SinceStartUnscaled() > begun + c_longest) throw WaitedInVain("the battle doesn't end");
            GoOn();
            NoteWhatIsSaid();
            if (DialogName() == "DLG_FTUE") TapAt(c_middle);
            if (const UITag* const tag = Shown()) TapAt(MiddleOf(tag->sceneObject()));
            player.TakeATurn();
        }
    }
    void TakeATurn() {
        GoOn();
        NoteWhatIsSaid();
        if (GameManager::Instance()->IsInGameplayState()) return Fight();
        Wait(0.5);
        NoteWhatIsSaid();
        if (DialogName() == "DLG_RenamePlayer") {
            GiveAName();
        } else if (State() == GameStates::ArenaLoader || ScreenName() == "CometScreen") {
            if (!TapIfInReach("Summary/Done")) TapAt(c_middle);  // "Tap to continue."
        } else if (knowsSuchGames && !TutorialProgress::Get().IsSetComplete("battle_last") && IsAtHome()) {
            TapIfInReach("Matchmaking/Views/Battle");
        } else if (const UITag* const tag = State() == GameStates::FrontEnd ? Shown() : nullptr) {
            Step(tag->TagName());
            if (keepsGems && tag->TagName() == "CometOpenNow") {
                Press(engine::Key::Escape);
                Tap("Matchmaking/Views/Battle");
            } else {
                FollowTheHand(*tag);
            }
        }
        Wait(1);
    }

    // Until all is learnt. It takes no longer than so many minutes, loading and all.
    void LearnAll(double mostMinutes) {
        constexpr int c_mostTurns = 300;
        AwaitBattle();
        for (int turns = 0; turns < c_mostTurns && !Lessons().IsLastSetComplete(); ++turns) TakeATurn();
        Step("end");
        EXPECT_TRUE(Lessons().IsLastSetComplete()) << Whereabouts() << '\n' << Lessons().WhatIsAwaited();
        const double minutes = engine::Clock::SinceStartUnscaled() / 60;
        RecordProperty("minutes", std::to_string(minutes));
        EXPECT_LT(minutes, mostMinutes);
    }

    bool HasLearntAll() const {
        return IsRunning() && TutorialProgress::Get().IsRunning() && TutorialProgress::Get().IsLastSetComplete();
    }
    static int FootmansLevel() { return PlayerManager::Player().GetUnitOrDefault("uFootman").level; }
    // From where a lesson's hand isn't seen.
    void FindBack() {
        if (State() == GameStates::FrontEnd && !Shown() && DialogName() != "DLG_RenamePlayer") GoHome();
    }

    static constexpr engine::Vec2 c_middle{640, 360};
    bool winsAtOnce = false;
    bool knowsSuchGames = false;  // and taps Battle whenever he can, up to the third
    bool keepsGems = false;       // and fights on while a comet takes its time

private:
    std::string m_said;
    bool m_isRankShown = false;
};
