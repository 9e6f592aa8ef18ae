#pragma once

#include <gmock/gmock.h>

#include <chrono>
#include <string>
#include <vector>

#include "engine/canvas/text_label.h"
#include "engine/time/clock.h"
#include "game/core/services/tutorial_progress.h"
#include "game/online/requests/server_time.h"
#include "game/player/model/player_manager.h"
#include "game/ui/screens/screen_manager.h"
#include "tests/game/client/application/real_client.h"

// The whole client, for tests of its menus. None may leave an error in the log.
class FrontEndClient : public testing::Test, public RealClient {
protected:
    FrontEndClient() { SeedNumbers(1); }  // no luck decides whether a test passes

    // Hands a service in for as long as it lives.
    template <class Service>
    struct HandedIn : Service {
        HandedIn() { Service::Set(this); }
        ~HandedIn() override { Service::Set(nullptr); }
    };
    struct UnfinishedTutorial : HandedIn<TutorialProgress> {
        bool IsSetComplete(const std::string& setName) const override { return setName == "battle_FTUE_0"; }
        bool IsLastSetComplete() const override { return false; }
    };

    void TearDown() override { EXPECT_THAT(errors, testing::IsEmpty()); }

    template <class T>
    static T& The() {
        T* const found = engine::Scenes::FindFirst<T>();
        if (!found) throw engine::Error("there is no " + engine::TypeInfo::Of<T>().FullName());
        return *found;
    }
    static engine::SceneObject& At(const std::string& path) {
        if (engine::SceneObject* const found = Find(path)) return *found;
        throw engine::Error("nothing is at " + path);
    }
    static engine::SceneObject& CopyOf(const std::string& path, engine::SceneObject* parent = nullptr) {
        return engine::Instantiate(dynamic_cast<engine::SceneObject&>(*engine::Content::Load(path)), parent);
    }
    static std::string TextAt(const std::string& path) { return At(path).GetComponent<engine::TextLabel>()->Text(); }
    static PlayerData& Me() { return PlayerManager::Player(); }
    static std::string Shown() { return ScreenManager::Instance()->CurrentScreen()->Name(); }
    static std::string Dialog() {
        const UIDialogManager& dialogs = *UIDialogManager::Instance();
        return dialogs.IsDialogActive() ? dialogs.CurrentDialog()->DialogObjectName() : "";
    }

    static void Show(const std::string& screen) {
        ScreenManager::Instance()->Show(screen);
        Wait(1.5);
    }
    static void PressEscape() {
        engine::InputSource::Press(engine::Key::Escape);
        engine::InputSource::Release(engine::Key::Escape);
        Wait(1.5);
    }
    // Noon of the next such day, by the player's clock, too.
    static void SetDay(std::chrono::weekday day) {
        const auto today = std::chrono::floor<std::chrono::days>(ServerTime::UTCTimeNow());
        const QM::DateTime noon = today + (day - std::chrono::weekday(today)) + std::chrono::hours(12);
        ServerTime::SetClientOffset(0);
        ServerTime::SetServerTime(
            std::chrono::duration_cast<std::chrono::milliseconds>(noon.time_since_epoch()).count());
    }
    // The second weekend of the store's two weeks, when every kind of offer runs. After Start, before the login.
    void GoToTheBusiestDay() {
        using std::chrono::days;
        const auto firstMonday = std::chrono::sys_days(std::chrono::year(2026) / 11 / 2);
        const auto now = std::chrono::floor<std::chrono::milliseconds>(engine::Clock::UtcNow());
        const auto sinceBegin = (now - firstMonday) % days(14);
        const auto ahead = days(12) + std::chrono::hours(12) - sinceBegin;
        Levers().MoveClock(std::chrono::milliseconds(ahead + (ahead.count() < 0 ? days(14) : days(0))).count());
    }
    void AwardRankPoints(int change) {
        const int before = Me().RankPoints();
        PlayerManager::Instance()->DEV_AwardRankPoints(change);
        Await("the rank points", [&] { return Me().RankPoints() != before; });
    }
    void ComeBackFromBattle() {
        WinBattle();
        Await("the end", [] { return State() != GameStates::InGame; });
        EnterFrontEnd();
    }
};
