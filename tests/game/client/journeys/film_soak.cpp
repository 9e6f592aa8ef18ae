// A film of the client in real time, a picture each 0.2 s: the first start, the way into a battle, a later start, and
// that of a learner into his first battle.
// It fails when a player would look at plain black for three pictures. With CORVANE_PICTURES=FOLDER each of them
// becomes a sheet there, to be read like a page.
#include <cstdio>
#include <ranges>

#include "engine/shown/pictures/picture.h"
#include "game/match/flow/game_manager.h"
#include "tests/game/client/application/real_client.h"

namespace {

using SteadyClock = std::chrono::steady_clock;

constexpr double c_betweenPictures = 0.2;
constexpr int c_mostBlack = 2;

bool IsBlack(const engine::Picture& picture) {
    constexpr int c_visible = 8;
    return std::ranges::none_of(picture.pixels, [](const auto& pixel) {
        return pixel.r > c_visible || pixel.g > c_visible || pixel.b > c_visible;
    });
}

class Sheet {
public:
    void Add(const engine::Picture& picture) {
        const int row = m_count / c_columns, column = m_count % c_columns;
        ++m_count;
        m_rows.resize(static_cast<std::size_t>(row + 1) * c_height * c_columns * c_width);
        for (int y = 0; y < c_height; ++y) {
            for (int x = 0; x < c_width; ++x) {
                const int down = row * c_height + y, across = column * c_width + x;
                m_rows[static_cast<std::size_t>(down * c_columns * c_width + across)] =
                    picture.At(x * picture.width / c_width, picture.height - 1 - y * picture.height / c_height);
            }
        }
    }
    void Save(const std::filesystem::path& file) const {
        engine::Picture sheet;
        sheet.width = c_columns * c_width;
        sheet.height = (m_count + c_columns - 1) / c_columns * c_height;
        for (int y = sheet.height - 1; y >= 0; --y) {
            const auto row = m_rows.begin() + static_cast<std::ptrdiff_t>(y) * sheet.width;
            sheet.pixels.insert(sheet.pixels.end(), row, row + sheet.width);
        }
        sheet.SavePng(file);
    }

private:
    static constexpr int c_columns = 8, c_width = 240, c_height = 135;
    std::vector<engine::Color32> m_rows;  // from the top down
    int m_count = 0;
};

class Film : RealClient {
public:
    Film() {
        window = {.width = 1280, .height = 720, .offscreen = true};
        runFrame = [this](double) { RunFrame(); };
        beforeFirstFrame = [this] { m_lastFrame = SteadyClock::now(); };  // till now there was no window
    }

    void Shoot() {
        Begin("first_start");
        Start();
        EnterFrontEnd();
        Wait(1);
        Begin("battle");
        EnterBattle();
        Wait(2);
        Begin("later_start");
        Restart();
        EnterFrontEnd();
        Wait(1);
        Begin("");
    }
    // Who is taught comes from the sign-in into a battle.
    void ShootTheFirstLesson() {
        changeServerSettings = [](server::HostSettings& settings) { settings.server.teachesNewPlayers = true; };
        Begin("first_lesson");
        Start();
        Await("the first lesson", [] {
            GoOn();
            return GameManager::Instance()->IsInGameplayState();
        });
        Wait(2);
        Begin("");
    }
    bool HasFailed() const { return m_hasFailed; }

private:
    void Begin(const std::string& part) {
        if (!m_part.empty()) {
            std::printf("%s: %d pictures, the longest frame took %.2f s\n", m_part.c_str(), m_pictures, m_longestFrame);
            if (!pictureFolder.empty()) m_sheet.Save(pictureFolder / (m_part + ".png"));
        }
        m_sheet = {};
        m_longestFrame = 0;
        m_part = part;
        m_pictures = m_black = 0;
        m_lastFrame = SteadyClock::now();
        m_untilPicture = c_betweenPictures;
    }

    void RunFrame() {
        frameSeconds = std::chrono::duration<double>(SteadyClock::now() - m_lastFrame).count();
        // What the last frame has drawn is on the screen until this one has drawn.
        for (m_untilPicture -= frameSeconds; m_untilPicture <= 0; m_untilPicture += c_betweenPictures) Look();
        m_lastFrame = SteadyClock::now();  // looking takes no time
        m_longestFrame = std::max(m_longestFrame, frameSeconds);
        engine::Loop::RunFrame(frameSeconds);
    }

    void Look() {
        const engine::Picture picture = engine::Window::TakePicture();
        ++m_pictures;
        if (!pictureFolder.empty()) m_sheet.Add(picture);
        m_black = IsBlack(picture) ? m_black + 1 : 0;
        if (m_black <= c_mostBlack) return;
        m_hasFailed = true;
        std::printf("%s: black at %.1f s, %s\n", m_part.c_str(), m_pictures * c_betweenPictures, Whereabouts().c_str());
    }

    std::string m_part;
    Sheet m_sheet;
    double m_longestFrame = 0;
    SteadyClock::time_point m_lastFrame;
    double m_untilPicture = 0;
    int m_pictures = 0;
    int m_black = 0;
    bool m_hasFailed = false;
};

}  // namespace

int main() {
    try {
        bool hasFailed = false;
        for (void (Film::*const part)() : {&Film::Shoot, &Film::ShootTheFirstLesson}) {
            Film film;
            (film.*part)();
            hasFailed |= film.HasFailed();
        }
        return hasFailed ? 1 : 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "film_soak: %s\n", error.what());
        return 1;
    }
}
