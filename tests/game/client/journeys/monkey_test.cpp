#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <iostream>
#include <map>
#include <optional>
#include <random>

#include "engine/canvas/pointer_event.h"
#include "engine/device/render_settings.h"
#include "engine/time/clock.h"
#include "game/battleview/hand/action_button.h"
#include "game/core/utilities/presentation_random.h"
#include "tests/game/client/application/real_client.h"

// By hand, with each deed printed:
//
//     CORVANE_MONKEY_SEED=17 CORVANE_MONKEY_MINUTES=60 test_client --gtest_filter='*Monkey*'

namespace {

std::optional<int> MonkeySetting(const char* name) {
    const char* const text = std::getenv(name);
    return text ? std::optional(std::stoi(text)) : std::nullopt;
}

std::vector<int> MonkeySeeds() {
    if (const std::optional<int> seed = MonkeySetting("CORVANE_MONKEY_SEED")) return {*seed};
    return {1, 2};
}

class Monkey : public testing::TestWithParam<int>, public RealClient {
protected:
    Monkey() {
        using namespace std::chrono;
        m_date = sys_days(2027y / January / 1) + minutes(Below(365 * 24 * 60));
        changeServerSettings = [this](server::HostSettings& settings) {
            engine::Clock::SetUtcNow(m_date);
            settings.server.clock = [] {
                return duration_cast<milliseconds>(engine::Clock::UtcNow().time_since_epoch()).count();
            };
        };
        beforeFirstFrame = [this] {
            QM::PresentationRandom().Seed(static_cast<std::uint32_t>(m_random()));
            Levers().Seed(m_random());
        };
    }

    void PlayFor(std::chrono::minutes length) {
        const auto end = engine::Clock::UtcNow() + length;
        while (engine::Clock::UtcNow() < end && errors.empty()) {
            DoSomething();
            Pass(Below(4) == 0 ? 0 : Below(600) / 1000.0);
            RestartIfQuit();
            // They take real time, which must not use up the monkey's.
            Await("the downloads", [] { return AssetBundles::AssetBundleManager::DownloadingBundles().empty(); });
        }
    }

    // As a person would: by the ways on, the ways back, and by sitting out a battle.
    void GoHome() {
        int frame = 0;
        Await(
            "home",
            [&] {
                if (IsAtHome()) return true;
                if (++frame % 30 != 0) return false;
                if (State() == GameStates::FrontEnd) Press(engine::Key::Escape);
                Pass(0.5);
                if (IsAtHome()) return true;
                GoOn();
                TapIfInReach("HomeNavButton");
                if (State() == GameStates::ArenaLoader) TapAt(Anywhere());
                if (State() != GameStates::InGame && !IsAtHome() && frame % 300 == 0) TapSomething();
                RestartIfQuit();
                return false;
            },
            600);
    }

private:
    static bool IsAtHome() {
        return State() == GameStates::FrontEnd && IsUncovered() &&
               !UIDialogManager::Instance()->IsDialogActiveOrQueued() && FindInReach("HomeScreen/Battle");
    }

    void DoSomething() {
        const int dice = Below(100);
        if (dice < 8 && IsAtHome()) {
            Tell("waits for a battle");  // any other deed would call the search off
            TapIfInReach("HomeScreen/Battle");
            Pass(Below(15));
        } else if (dice < 55) {
            TapSomething();
        } else if (dice < 67) {
            const engine::Vec2 place = Anywhere();
            Tell("taps anywhere");
            TapAt(place);
        } else if (dice < 88) {
            DragSomething();
        } else if (dice < 91) {
            TypeSomething();
        } else if (dice < 97) {
            Tell("presses Escape");
            Press(engine::Key::Escape);
        } else {
            const int width = 320 + Below(2300);
            const int height = 240 + Below(1300);
            Tell("resizes to " + std::to_string(width) + " x " + std::to_string(height));
            engine::RenderSettings::Current().WindowResized(width, height);
            Pass(c_frame);
        }
    }

    void TapSomething() {
        const engine::Vec2 place = SomethingInReach("taps");
        TapAt(place);
    }

    // Half of the time it is held first, which lifts a card.
    void DragSomething() {
        const engine::Vec2 from = Below(3) == 0 ? Anywhere() : SomethingInReach("drags");
        const engine::Vec2 to = Anywhere();
        Finger(engine::TouchPhase::Began, from);
        if (Below(2) == 0) Pass(0.4);
        for (int step = 1; step <= 6; ++step) {
            Finger(engine::TouchPhase::Moved, from + (to - from) * (static_cast<float>(step) / 6));
            if (Below(60) == 0) Press(engine::Key::Escape);
            if (Below(40) == 0 && !engine::Loop::QuitRequested()) TapAt(SomethingInReach("meanwhile taps"), 1);
        }
        Finger(engine::TouchPhase::Ended, to);
    }

    // No frame follows the one in which the client quits.
    static void Pass(double seconds) {
        for (double passed = 0; passed < seconds && !engine::Loop::QuitRequested(); passed += c_frame) Wait(c_frame);
    }

    static void TapAt(engine::Vec2 place, int finger = 0) {
        Finger(engine::TouchPhase::Began, place, finger);
        Finger(engine::TouchPhase::Ended, place, finger);
    }

    static void Finger(engine::TouchPhase phase, engine::Vec2 position, int finger = 0) {
        engine::InputSource::Finger({.fingerId = finger, .phase = phase, .position = position});
        Pass(c_frame);
    }

    void TypeSomething() {
        constexpr const char* c_words[] = {"Bob", " ", "<b>", "{0}", "%s\"\\", "Жук", "猿", "WWWWWWWWWWWWWWWWWWWW"};
        const std::string word = c_words[Below(std::size(c_words))];
        Tell("types " + word);
        engine::InputSource::Type(word);
        Press(Below(2) == 0 ? engine::Key::Enter : engine::Key::Backspace);
    }

    static void Press(engine::Key key) {
        engine::InputSource::Press(key);
        Pass(c_frame);
        engine::InputSource::Release(key);
        Pass(c_frame);
    }

    void RestartIfQuit() {
        if (!engine::Loop::QuitRequested()) return;
        Tell("starts it again");
        m_date = engine::Clock::UtcNow();
        Restart();
        Pass(c_frame);
    }

    // The middle of something that answers a finger and that nothing covers; without one, any place.
    engine::Vec2 SomethingInReach(const std::string& deed) {
        std::vector<engine::SceneObject*> things;
        for (engine::Component* component : engine::Scenes::FindAll<engine::Component>()) {
            const bool answers = dynamic_cast<engine::PointerDownHandler*>(component) ||
                                 dynamic_cast<engine::PointerClickHandler*>(component) ||
                                 dynamic_cast<engine::DragHandler*>(component) ||
                                 dynamic_cast<HUDActionButton*>(component);
            if (answers && engine::RectTransform::Of(component->sceneObject())) {
                things.push_back(&component->sceneObject());
            }
        }
        std::vector<const engine::SceneObject*> choice;
        while (choice.size() < 3 && !things.empty() && UICamera::GetMainUICamera()) {
            std::swap(things[static_cast<std::size_t>(Below(static_cast<int>(things.size())))], things.back());
            if (IsInReach(*things.back())) choice.push_back(things.back());
            things.pop_back();
        }
        if (choice.empty()) return Anywhere();

        // It is curious, which leads it deeper than the bars that are always there.
        const engine::SceneObject& thing =
            *std::ranges::min(choice, {}, [&](const engine::SceneObject* one) { return m_touches[PathOf(*one)]; });
        ++m_touches[PathOf(thing)];
        Tell(deed + " " + PathOf(thing));
        return MiddleOf(thing);
    }

    static std::string PathOf(const engine::SceneObject& thing) {
        return (thing.Parent() ? thing.Parent()->Name() + "/" : "") + thing.Name();
    }
    static bool IsInReach(const engine::SceneObject& thing) {
        if (!IsOnScreen(MiddleOf(thing))) return false;
        const std::vector<engine::RaycastHit> hits = engine::RaycastAll(MiddleOf(thing));
        if (hits.empty()) return thing.GetComponent<HUDActionButton>() != nullptr;  // the hand reads fingers itself
        return hits.front().object->IsBelow(thing);
    }
    static bool IsOnScreen(engine::Vec2 point) {
        const engine::Device& device = engine::Device::Current();
        return point.x >= 0 && point.y >= 0 && point.x < static_cast<float>(device.screenWidth) &&
               point.y < static_cast<float>(device.screenHeight);
    }
    engine::Vec2 Anywhere() {
        const engine::Device& device = engine::Device::Current();
        return {static_cast<float>(Below(device.screenWidth)), static_cast<float>(Below(device.screenHeight))};
    }
    int Below(int limit) { return static_cast<int>(m_random() % static_cast<unsigned>(limit)); }

    void Tell(const std::string& deed) const {
        if (m_tells) std::cout << "in " << engine::EnumName(State()) << " the monkey " << deed << std::endl;
    }

    const bool m_tells = MonkeySetting("CORVANE_MONKEY_SEED").has_value();
    std::map<std::string, int> m_touches;  // by path
    std::mt19937 m_random{static_cast<std::uint32_t>(GetParam())};
    std::chrono::system_clock::time_point m_date;  // of the next start
};

TEST_P(Monkey, BreaksNothingAndFindsHome) {
    Start();
    Wait(c_frame);
    PlayFor(std::chrono::minutes(MonkeySetting("CORVANE_MONKEY_MINUTES").value_or(2)));
    ASSERT_THAT(errors, testing::IsEmpty());
    GoHome();
    EXPECT_THAT(errors, testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(Seed, Monkey, testing::ValuesIn(MonkeySeeds()), testing::PrintToStringParamName());

}  // namespace
