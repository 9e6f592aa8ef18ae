/*
 * Wanders through the client for some minutes and presses buttons with the finger. Each turn looks
 * for the button in reach with the fewest presses, and either presses it or steps back towards
 * home. Presses are counted by a path made of names, and the counts outlast a restart of the
 * client. The test asks for more than 100 different paths.
 */
#include <gtest/gtest.h>

#include <map>
#include <string>

#include "engine/canvas/pointer_event.h"
#include "engine/time/clock.h"
#include "game/widgets/navigation/locked_carousel_screens.h"
#include "tests/game/client/application/real_client.h"

namespace {

// Presses whatever it has pressed least, and leaves a screen once it knows all that is on it.
class Explorer : public RealClient {
public:
    Explorer() {
        Seed(1);
        beforeFirstFrame = [this] {
            LockedCarouselScreens::Instance()->m_entries.clear();  // no page waits for a level
            Levers().ChangeData("new_player", [](services::Json& start) {
                start["currencies"] = services::Json::Object({{"softCurrency", 90'000}, {"hardCurrency", 15'000}});
            });
        };
    }

    void ExploreFor(std::chrono::minutes length) {
        const auto end = engine::Clock::UtcNow() + length;
        for (int turn = 1; engine::Clock::UtcNow() < end; ++turn) {
            const auto [button, path] = LeastPressed();
            // Away from home only a button that is new gets pressed. At home a known one will do
            // as well, since the ways to all other screens begin there and would soon be used up.
            if (button && (IsAtHome() || !m_pressed.contains(path))) {
                ++m_pressed[path];
                const engine::Vec2 place = MiddleOf(*button);
                Finger(engine::TouchPhase::Began, place);
                Finger(engine::TouchPhase::Ended, place);
            } else if (turn % 5 == 0) {
                GoHome();
            } else {
                Press(engine::Key::Escape);
            }
            Wait(0.7);
            // Escape or a button may have asked the client to quit; the exploring goes on in a new
            // start.
            if (engine::Loop::QuitRequested()) Restart();
        }
    }
    std::size_t ButtonsPressed() const { return m_pressed.size(); }

private:
    std::pair<const engine::SceneObject*, std::string> LeastPressed() const {
        std::pair<const engine::SceneObject*, std::string> best;
        int least = std::numeric_limits<int>::max();
        if (!UICamera::GetMainUICamera()) return best;
        for (const engine::Component* component : engine::Scenes::FindAll<engine::Component>()) {
            const engine::SceneObject& object = component->sceneObject();
            if (!dynamic_cast<const engine::PointerClickHandler*>(component) || !engine::RectTransform::Of(object))
                continue;
            const std::string path = PathOf(object);
            const auto known = m_pressed.find(path);
            const int times = known == m_pressed.end() ? 0 : known->second;
            // Of equals the first one found stays. The reach is only tested for a button that
            // would beat the best so far.
            if (times >= least || !IsInReach(object)) continue;
            least = times;
            best = {&object, path};
        }
        return best;
    }
    // Screen, dialog and up to two parents tell buttons of the same name apart: "StoreScreen
    // DLG_Offer Row/Tile/Buy". Those that still share a path count as one button.
    static std::string PathOf(const engine::SceneObject& button) {
        std::string path = button.Name();
        const engine::SceneObject* above = button.Parent();
        for (int i = 0; i < 2 && above; ++i, above = above->Parent()) path = above->Name() + "/" + path;
        return ScreenName() + " " + DialogName() + " " + path;
    }

    std::map<std::string, int> m_pressed;
};

TEST(Journey, EveryButtonInSightIsPressed) {
    Explorer explorer;
    explorer.EnterFrontEnd();
    explorer.ExploreFor(std::chrono::minutes(8));
    EXPECT_GT(explorer.ButtonsPressed(), 100u);
    explorer.GoHome();
}

}  // namespace
