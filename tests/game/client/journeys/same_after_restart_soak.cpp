// same_after_restart_soak [SEEDS [FIRST]]: whatever a player did, each page looks as it does after a restart of the
// client. Fails when an object on it has another place, size, colour, picture or text, and tells which.
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <regex>
#include <set>

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/canvas/scroll_view.h"
#include "engine/canvas/text_label.h"
#include "engine/device/render_settings.h"
#include "engine/time/clock.h"
#include "game/platform/model/notifications/notification.h"
#include "game/ui/screens/screen_manager.h"
#include "tests/game/client/journeys/random_player.h"

namespace {

struct Page {
    const char* tab;
    const char* screen;
};
constexpr Page c_pages[] = {{"StoreNavButton", "StoreScreen"},   {"DeckNavButton", "DeckScreen"},
                            {"HomeNavButton", "HomeScreen"},     {"SocialNavButton", "SocialScreen"},
                            {"QuestsNavButton", "QuestsScreen"}, {"EventsNavButton", "EventsScreen"}};
constexpr const char* c_linked[] = {
    "OptionsMenuScreen",     "DailyLoginRewardsScreen",        "UnitDetailsScreen",
    "TierProgressionScreen", "VictoryRewardProgressionScreen", "GlobalLeaderboardScreen"};

using Traits = std::map<std::string, std::string>;  // "size" -> "200 x 80"
using Look = std::map<std::string, Traits>;         // of each object, by its path
constexpr const char* c_moves = "moves";

std::string Rounded(float value) {
    return std::to_string(std::lround(value));
}

// What shows something else later by its nature.
constexpr const char* c_exceptions[] = {
    "/sky/",                  // drifts
    "/Carousel/Cards/",       // take turns: a comet's cards,
    "/Billboard/Boards/",     // adverts,
    "/ActivityFeed/",         // hints,
    "/Toast",                 // come and go
    "/founding/Banner/",      // any emblem
    "/SafeArea/Guild",        // lets him in when it likes,
    "/Comet/page/",           // and fills a comet together,
    "/CometButton/",          // told here in turns,
    "/Feed/Viewport/Items/",  // and others write, too
    "/Running/OwnPlace",      // and fight for their places,
    "/Aside/Filter/",         // chosen by somebody: what to read,
    "/Profile/Members/",      // how they are sorted,
    "/Fair/Buttons/",         // where the store's list stood last,
    "/Events/Buttons/",       // and that of the events
    "HintArrow",              // whoever has scrolled needs none
    "/Area/",                 // somebody has begun to write in the field
    "/Ladder/Steps/",         // the newest one glows
    "/About/WhatsNew",        // what is new is offered until it was read since the start
};

constexpr const char* c_time = "[time]";

// A clock has gone on since.
std::string WithoutTimes(const std::string& text) {
    static const std::regex times(
        R"((In )?\d+ ?(s|sec|m|min|h|d|seconds?|minutes?|hours?|days?)\b( ago)?|\d+(:\d\d)+|Just now|Soon|to go: \d+)");
    static const std::regex several(R"(\[time\]( ?\[time\])+)");
    return std::regex_replace(std::regex_replace(text, times, c_time), several, c_time);
}

Traits TraitsOf(const engine::SceneObject& object) {
    Traits traits;
    if (const auto* const rect = engine::RectTransform::Of(object)) {
        const engine::Vec2 place = rect->AnchoredPosition();
        const engine::Rect size = rect->GetRect();
        const engine::Vec3 scale = rect->LocalScale();
        traits["place"] = Rounded(place.x) + ", " + Rounded(place.y);
        traits["size"] = Rounded(size.width) + " x " + Rounded(size.height);
        traits["scale"] = Rounded(scale.x * 100) + " x " + Rounded(scale.y * 100) + " %";
    }
    if (const auto* const group = object.GetComponent<engine::CanvasGroup>())
        traits["opacity"] = Rounded(group->Alpha() * 100) + " %";
    if (const auto* const graphic = object.GetComponent<engine::Graphic>()) {
        const engine::Color color = graphic->Enabled() ? graphic->GetColor() : engine::Color{};
        for (const float part : {color.r, color.g, color.b, color.a}) traits["colour"] += Rounded(part * 100) + " ";
    }
    if (const auto* const image = object.GetComponent<engine::Image>())
        traits["picture"] = image->ActiveSprite() ? image->ActiveSprite()->Name() : "none";
    if (const auto* const label = object.GetComponent<engine::TextLabel>())
        traits["text"] = WithoutTimes(label->Text());
    return traits;
}

// Whatever is active below it. Tells whether there is a clock among its children, which is as wide as its digits.
bool AddAllBelow(const engine::SceneObject& object, const std::string& path, Look& look) {
    std::map<std::string, int> namesakes;
    std::vector<std::string> children;
    bool hasClock = false, hasClockBelow = false;
    for (int i = 0; i < object.ChildCount(); ++i) {
        const engine::SceneObject& child = object.Child(i);
        const int before = namesakes[child.Name()]++;
        if (!child.IsActive()) continue;
        children.push_back(path + "/" + child.Name() + (before ? "#" + std::to_string(before) : ""));
        Traits& traits = look[children.back()] = TraitsOf(child);
        hasClock |= traits["text"].find(c_time) != std::string::npos;
        hasClockBelow |= AddAllBelow(child, children.back(), look);
    }
    for (const std::string& child : children) {
        if (!hasClock && !hasClockBelow) break;
        look[child].erase("place");
        look[child].erase("size");
    }
    return hasClock;
}

class Restarter : RandomPlayer {
public:
    explicit Restarter(int seed) : RandomPlayer(seed, c_stages[1 + seed % (std::ssize(c_stages) - 1)]), m_seed(seed) {
        onDeed = [this](const std::string& deed) { m_story += "\n    " + deed; };
        beforeFirstFrame = [this, usual = std::move(beforeFirstFrame)] {
            usual();
            Levers().ChangeData("feeds", [](services::Json& data) {  // nobody gives him cards between the two looks
                data["fromResidents"] = services::Json::Array({0, 0, 0});
            });
        };
    }

    bool LooksTheSame() {
        try {
            Play();
        } catch (const std::exception& error) {
            TellOfRound();
            std::printf("  %s\n", error.what());
        }
        std::fflush(stdout);
        return !m_hasFailed;
    }

private:
    void Play() {
        constexpr int c_rounds = 2;
        m_story = " begins";
        BeginAt(stage, *this);
        Restart();  // the way there is no player's
        for (int round = 0; round < c_rounds; ++round) {
            m_story.clear();
            const bool endsTall = round % 2 == 1;
            for (const Page& page : c_pages) Visit(page, endsTall);
            Resize(endsTall);
            const auto today = [] { return std::chrono::floor<std::chrono::days>(engine::Clock::UtcNow()); };
            const auto day = today();
            const std::map<std::string, Look> before = LookAround();
            Restart();
            engine::RenderSettings::Current().WindowResized(m_width, m_height);
            const std::map<std::string, Look> after = LookAround();
            if (today() != day) continue;  // there are other deals, quests and events
            for (const auto& [page, look] : before) {
                const auto again = after.find(page);  // none when a guild has let him in meanwhile
                if (again != after.end()) Compare(page, look, again->second);
            }
        }
    }

    // Scrolls, gives the window another shape, touches this and that, and leaves by the back key or by a tab.
    void Visit(const Page& page, bool endsTall) {
        GoHome();
        Resize(!endsTall);
        onDeed(std::string("goes to ") + page.screen);
        if (ScreenName() != page.screen) Tap(page.tab);
        Wait(1);
        const engine::Device& device = engine::Device::Current();
        const engine::Vec2 size(static_cast<float>(device.screenWidth), static_cast<float>(device.screenHeight));
        Drag({size.x * 0.5f, size.y * 0.3f}, {size.x * 0.5f, size.y * 0.6f});
        Resize(endsTall);
        for (int deeds = Below(4); deeds > 0; --deeds) {
            Wait(Below(600) / 1000.0);
            DoSomething();
            RestartIfQuit();
        }
        if (Below(2) == 0 && !IsAtHome()) {
            onDeed("presses Escape");
            Press(engine::Key::Escape);
        }
        RestartIfQuit();
    }

    void Resize(bool isTall) {
        constexpr std::pair<int, int> c_tall[] = {{1280, 960}, {1920, 1200}};
        constexpr std::pair<int, int> c_flat[] = {{1366, 768}, {1920, 1080}, {2400, 1080}};
        std::tie(m_width, m_height) = isTall ? c_tall[Below(std::size(c_tall))] : c_flat[Below(std::size(c_flat))];
        onDeed("resizes to " + std::to_string(m_width) + " x " + std::to_string(m_height));
        engine::RenderSettings::Current().WindowResized(m_width, m_height);
    }

    // --- What there is to see

    std::map<std::string, Look> LookAround() {
        std::map<std::string, Look> looks;
        GoHome();
        Wait(3);
        GoHome();
        for (const Page& page : c_pages) {
            const std::string screen = page.screen;
            if (ScreenName() != screen) {
                Tap(page.tab);
                Wait(0.1);
                if (!Find(screen + "/Tabs")) looks[screen + ", as it comes"] = Glance(screen);
                Wait(1.5);
            }
            const engine::SceneObject* const tabs = Find(screen + "/Tabs");
            if (!tabs) {
                looks[screen] = LookAt(screen);
                continue;
            }
            const std::string first = screen + "/Tabs/" + tabs->Child(0).Name();
            for (int i = 0; i < tabs->ChildCount(); ++i) {
                const std::string tab = tabs->Child(i).Name();
                if (!tabs->Child(i).IsActive()) continue;
                Tap(screen + "/Tabs/" + tab);
                Wait(1);
                looks[screen + ", " + tab] = LookAt(screen);
            }
            TapIfInReach(first);
        }
        for (const std::string screen : c_linked) {
            GoHome();
            QM::Notification::Instance()->Open("corvane://goto/" + screen + "?unitId=uFootman");
            Await(screen, [&] { return ScreenName() == screen; });
            Wait(2);
            looks[screen] = LookAt(screen);
        }
        return looks;
    }

    // Every list is seen from its beginning.
    static Look Glance(const std::string& root) {
        const engine::SceneObject* const object = Find(root);
        if (!object) throw engine::Error(root + " isn't there: " + Whereabouts());
        for (engine::ScrollView* const view : object->GetComponentsBelow<engine::ScrollView>())
            view->SetNormalizedPosition({0, 1});
        Frame();
        Look look{{root, {}}};
        AddAllBelow(*object, root, look);
        return look;
    }
    // With the bars around it. What moves by itself is seen by looking again.
    static Look LookAt(const std::string& screen) {
        const auto glance = [&] {
            Look look = Glance(screen);
            look.merge(Glance("Overlays"));
            return look;
        };
        Look look = glance();
        for (int times = 0; times < 2; ++times) {
            Wait(0.5);
            for (const auto& [path, traits] : glance()) {
                for (const auto& [name, value] : traits) {
                    std::string& seen = look[path][name];
                    if (seen != value) seen = c_moves;
                }
            }
        }
        return look;
    }

    // --- What differs

    void Compare(const std::string& page, const Look& before, const Look& after) {
        std::set<std::string> changed = TellMissing(page, before, after, "there", "gone");
        changed.merge(TellMissing(page, after, before, "missing", "there"));
        for (const auto& [path, traits] : before) {
            const auto found = after.find(path);
            if (found == after.end() || IsExcepted(path)) continue;
            const bool hasMoved = changed.contains(path) || changed.contains(ParentOf(path));
            for (const auto& [name, value] : traits) {
                const auto other = found->second.find(name);
                if (other == found->second.end() || other->second == value) continue;
                if (value == c_moves || other->second == c_moves) continue;
                if (!hasMoved || (name != "place" && name != "size")) Tell(page, path, name, value, other->second);
            }
        }
    }
    // The parents of what is seen in only one of them: there the others have moved.
    std::set<std::string> TellMissing(const std::string& page, const Look& one, const Look& other, const char* before,
                                      const char* after) {
        std::set<std::string> parents;
        for (const auto& [path, traits] : one) {
            if (other.contains(path) || !other.contains(ParentOf(path))) continue;
            parents.insert(ParentOf(path));
            if (!IsExcepted(path)) Tell(page, path, "is", before, after);
        }
        return parents;
    }
    static std::string ParentOf(const std::string& path) { return path.substr(0, path.rfind('/')); }
    static bool IsExcepted(const std::string& path) {
        return std::ranges::any_of(c_exceptions,
                                   [&](const char* part) { return path.find(part) != std::string::npos; });
    }

    void Tell(const std::string& page, const std::string& path, const std::string& trait, const std::string& before,
              const std::string& after) {
        TellOfRound();
        std::printf("  %s: %s\n    %s %s, after a restart %s\n", page.c_str(), path.c_str(), trait.c_str(),
                    before.c_str(), after.c_str());
    }
    void TellOfRound() {
        if (!m_story.empty()) std::printf("seed %d: somebody%s\n", m_seed, m_story.c_str());
        m_story.clear();
        m_hasFailed = true;
    }

    const int m_seed;
    int m_width = 0, m_height = 0;  // of the window
    std::string m_story;            // of the round
    bool m_hasFailed = false;
};

}  // namespace

int main(int argc, char** argv) {
    const int seeds = argc > 1 ? std::atoi(argv[1]) : 4;
    const int first = argc > 2 ? std::atoi(argv[2]) : 1;
    int failed = 0;
    for (int seed = first; seed < first + seeds; ++seed) failed += !Restarter(seed).LooksTheSame();
    std::printf("%d of %d seeds look otherwise after a restart\n", failed, seeds);
    return failed == 0 ? 0 : 1;
}
