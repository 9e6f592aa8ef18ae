// Packed content comes from a corvane-server to a client that is started four times on one data folder, each time as a
// process of its own. The first is killed in the middle of its downloads; the second looks at every page and opens a
// comet. Ends with 1 when one doesn't get to a battle, fetches other bundles than it should, lacks a picture or waits
// for something that never comes.

#include <set>
#include <thread>

#include "engine/canvas/image.h"
#include "engine/canvas/sprite.h"
#include "engine/device/data_folder.h"
#include "game/appflow/bundles/rules/packing.h"
#include "game/appflow/downloads/bundled_content_manager.h"
#include "game/client/game_types.h"
#include "game/frontend/shell/ui_scene.h"
#include "game/meta/events/model/data/timed_events_data_store.h"
#include "game/meta/events/ui/details/event_details_screen.h"
#include "game/ui/screens/screen_manager.h"
#include "tests/game/client/application/real_client.h"
#include "tests/game/client/online/child_process.h"
#include "tests/server/network/server_process.h"

namespace {

namespace fs = std::filesystem;
using AssetBundles::AssetBundleManager;

// The test steers the clients through two folders: m_packed holds all that the packer wrote,
// m_served what the server can hand out. Run fills, empties and damages the second one between and
// during the clients' lives. Since each life is a child process, this process learns from it just
// the exit status and what it left in m_cache, which all four share on disk.
class PackedContentSoak : RealClient {
public:
    PackedContentSoak() { Seed(1); }  // the same day in every run

    void Run() {
        const auto copying = fs::copy_options::recursive;
        fs::create_directories(m_served);
        // Run changes a model further down, so it works on a copy and the default content stays as
        // it is.
        fs::copy(engine::Content::DefaultFolder(), m_source, copying);
        ServerProcess server(
            {"--skip-training", "--database", folder / "files.db", "--bundles", m_served.parent_path()});
        // The address is known once the server waits for clients, and Pack hands it to the packer,
        // so the server has to be up before the first Pack.
        m_address = "http://" + WithoutScheme(server.WaitForAddress()) + "/";

        Pack();
        fs::copy(m_packed, m_served, copying);
        KillInTheMiddle();
        RunClient("after the kill", [this] { GoOnPastBadAnswers(); });

        // From here on the server has nothing but what the client may ask for.
        fs::remove_all(m_served);
        // With the manifest alone on the server, a client that asks for any bundle gets a failure,
        // which PlayAndExpectDownloads finds in m_failures.
        Serve("_manifest_");
        RunClient("the next start", [this] { PlayAndExpectDownloads({}); });

        const fs::path model = m_source / "models/footman.json";
        // A newline at the end changes the file's bytes but not what the JSON says, so the bundle
        // should get a new hash while the game plays as before.
        engine::WriteFileSafely(model, engine::ReadFile(model).value() + "\n");
        Pack();
        Serve("_manifest_");
        // Just the bundle that holds the model is served. If packing gave another one a new hash
        // too, the client would ask for it in vain and fail.
        Serve("units/shared/s_ufootman");
        RunClient("a changed card", [this] { PlayAndExpectDownloads({"s_ufootman"}); });
    }

private:
    // The one bundle that may fail: it is missing in the first life, then damaged and at last
    // whole in the second.
    static constexpr const char* c_withheld = "arena/meadow";

    static void Require(bool holds, const std::string& what) {
        if (!holds) throw engine::Error(what);
    }
    static std::string WithoutScheme(const std::string& address) { return address.substr(address.rfind('/') + 1); }

    // --- The server's side
    void Pack() {
        RegisterGameTypes();
        engine::Content::Open(m_source);
        contentFolder = PackBundles(folder / "pack", m_address).content;
        // The clients are started from this process, so the packer's open content is put away
        // before the next one begins.
        engine::ResetProcess();
    }
    void Serve(const std::string& bundle, bool flipsAByte = false) const {
        std::string bytes = engine::ReadFile(m_packed / bundle).value();
        // One bit in the middle changes and the length doesn't, so only a look at the contents can
        // tell that the bundle is damaged. The bundle must not be empty.
        if (flipsAByte) bytes[bytes.size() / 2] ^= 1;
        engine::WriteFileSafely(m_served / bundle, bytes);
    }

    // --- The client's processes
    void RunClient(const std::string& name, const std::function<void()>& life) {
        const std::size_t before = Cached().size();
        // Starts as a failure, so that a waitpid that fails and leaves it untouched isn't taken
        // for a good end.
        int status = 1;
        waitpid(StartProcess(life), &status, 0);
        Require(status == 0, name + " has failed");
        std::printf("%s: %zu bundles in the cache, %zu before\n", name.c_str(), Cached().size(), before);
    }
    // Whole archives, as "folder/hash".
    std::set<fs::path> Cached() const {
        std::set<fs::path> files;
        // The folder may not exist yet, and a client may be writing to it during the walk. An
        // error ends the walk instead of throwing, and what was found so far is returned.
        std::error_code gone;
        for (fs::recursive_directory_iterator entry(m_cache, gone), end; !gone && entry != end; entry.increment(gone)) {
            // Depth 1 is a file straight inside a bundle's folder. Names with an extension don't
            // count as whole archives.
            if (entry.depth() == 1 && !entry->path().has_extension())
                files.insert(entry->path().lexically_relative(m_cache));
        }
        return files;
    }

    // It can't come to its end first: one bundle stays away.
    void KillInTheMiddle() {
        fs::remove(m_served / c_withheld);
        const pid_t client = StartProcess([this] { EnterFrontEnd(); });
        while (Cached().size() < 60) {
            // With WNOHANG the result is 0 while the child still runs and its process id once it
            // has ended. Without this check the loop would wait forever for a client that broke
            // down early.
            Require(waitpid(client, nullptr, WNOHANG) == 0, "the first client has ended by itself");
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        kill(client, SIGKILL);
        // After this wait the child is gone for certain, so the cache can't change any more while
        // it is compared with the server's folder.
        waitpid(client, nullptr, 0);

        const std::set<fs::path> cached = Cached();
        // The paths are gathered first, because files are removed in the loop and a running
        // directory iterator needn't cope with that. A cached "s_ufootman/<hash>" matches the
        // served "units/shared/s_ufootman" by its last part. What the killed client had finished
        // is thus gone from the server, and a second download of it would fail.
        for (const fs::path& file : std::vector<fs::path>(fs::recursive_directory_iterator(m_served), {})) {
            if (std::ranges::count(cached, file.filename(), &fs::path::parent_path)) fs::remove(file);
        }
    }

    void GoOnPastBadAnswers() {
        Start();
        WatchFailures();
        const auto awaitFailure = [this](const std::string& words) {
            // GoOn is called at each look, and only the newest failure counts, so the words of an
            // earlier bad answer can't satisfy a later wait.
            Await(words, [&] { return GoOn(), !m_failures.empty() && m_failures.back().find(words) != words.npos; });
            Require(!AssetBundleManager::IsBundleCached(c_withheld), "a bad answer was cached");
        };
        awaitFailure("404");
        Serve(c_withheld, true);
        awaitFailure("not the one that the manifest names");
        Serve(c_withheld);
        EnterFrontEnd();
        Await("the last downloads", [] { return BundledContentManager::Instance()->IsQueueFinished(); });
        SeeEveryPage();
        SeeAComet();
        Play();
        // A failure of another bundle would mean that the client asked again for one that it had
        // whole before the kill. WatchFailures cuts its texts so that they start with the bundle.
        for (const std::string& failure : m_failures) Require(failure.starts_with(c_withheld), failure);
    }

    void PlayAndExpectDownloads(const std::set<fs::path>& expected) {
        const std::set<fs::path> before = Cached();
        Start();
        WatchFailures();
        Play();
        // The message is evaluated even when the condition holds, and front() of an empty vector
        // is undefined, hence the second look at empty().
        Require(m_failures.empty(), m_failures.empty() ? "" : m_failures.front());
        std::set<fs::path> fetched;
        for (const fs::path& file : Cached()) {
            if (!before.contains(file)) fetched.insert(file.parent_path());
        }
        // An unchanged count means that each new archive took the place of an old one. If the old
        // s_ufootman stayed beside the new one, there would be one more than before.
        Require(fetched == expected && Cached().size() == before.size(),
                "other bundles were fetched, or old ones kept");
    }

    void WatchFailures() {
        engine::SetLogSink([this](engine::LogLevel level, std::string_view line) {
            constexpr std::string_view c_words = " can't be downloaded";
            if (level == engine::LogLevel::Error) errors.emplace_back(line);
            const std::size_t at = line.find(c_words);
            // In "Bundle x/y can't be downloaded" the words are found at 10 and the space before
            // the name at 6, so the text is kept from 7 on: "x/y can't be downloaded".
            if (at != line.npos) m_failures.emplace_back(line.substr(line.rfind(' ', at - 1) + 1));
        });
    }

    // --- What is seen
    void SeeEveryPage() {
        for (const std::string_view page : FrontEndUIScene::s_scrollingScreenNames) See(std::string(page));
        for (const char* const screen : {"TierProgressionScreen", "VictoryRewardProgressionScreen",
                                         "GlobalLeaderboardScreen", "DailyLoginRewardsScreen", "OptionsMenuScreen"})
            See(screen);
        const TimedEventsDataStore& events = *TimedEventsDataStore::Instance();
        // Without this wait the list of running events could still be empty, and the loop would
        // pass without having opened a single one.
        Await("the events", [&] { return events.HasGoodData(); });
        for (const TimedEventInstancePtr& event : events.RunningEvents())
            See("EventDetailsScreen", [&] { ScreenManager::Instance()->Show<EventDetailsScreen>(event); });
        See("UnitDetailsScreen", [] {
            Tap("DeckNavButton");
            Tap("Squad/Card-uFootman");
        });
    }
    void See(const std::string& screen) {
        See(screen, [&] { ScreenManager::Instance()->Show(screen); });
    }
    void See(const std::string& screen, const std::function<void()>& open) {
        GoHome();
        open();
        Await(screen, [&] { return ScreenName() == screen && !ScreenManager::Instance()->IsActiveTransition(); });
        Wait(1);
        // A picture that is still loading would count as lacking, so the check waits until no
        // spinner is shown. The short wait before it gives spinners time to appear.
        Await(
            "all of " + screen, [] { return Shown(IsSpinner).empty(); }, 20);
        Step(screen);
        RequireAllPictures(screen);
    }
    void SeeAComet() {
        GoHome();
        Tap("FreeComet/Comet");
        Await("the summary", [this] {
            // The condition does the work here: each look checks the pictures of the moment and
            // then taps on, so the steps of the reveal are checked as well as the summary.
            RequireAllPictures("the comet");
            TapIfInReach("Reveal/TapArea");
            return FindInReach("Summary/Done") != nullptr;
        });
        Step("comet");
        GoHome();
    }
    static bool IsSpinner(const engine::Image& image) {
        return image.GetSprite() && image.GetSprite()->Name() == "spinner";
    }
    // By their names and those of what they lie in.
    static std::vector<std::string> Shown(bool (*isWanted)(const engine::Image&)) {
        std::vector<std::string> found;
        for (const engine::Image* const image : engine::Scenes::FindAll<engine::Image>()) {
            // Images that are switched off or fully transparent can't be seen, so they are neither
            // spinners to wait for nor pictures to miss.
            if (!image->IsActiveAndEnabled() || image->GetColor().a == 0 || !isWanted(*image)) continue;
            const engine::SceneObject& object = image->sceneObject();
            found.push_back((object.Parent() ? object.Parent()->Name() + "/" : "") + object.Name());
        }
        return found;
    }
    static void RequireAllPictures(const std::string& place) {
        // These may be without a sprite. The names have the form that Shown builds, the parent's
        // and the image's own, and must follow when the objects are renamed.
        constexpr std::string_view c_plain[] = {"Poster/Ground", "Dialogs/Background", "[QM.ScreenFade]/Quad"};
        for (const std::string& image : Shown([](const engine::Image& shown) { return !shown.ActiveSprite(); }))
            Require(std::ranges::count(c_plain, image) > 0, place + " lacks the picture of " + image);
    }

    void Play() {
        EnterFrontEnd();
        Await("the last downloads", [] { return BundledContentManager::Instance()->IsQueueFinished(); });
        EnterBattle();
        Wait(3);
        WinBattle();
        EnterFrontEnd();
        Require(errors.empty(), errors.empty() ? "" : errors.front());
        Stop();
    }

    const fs::path m_source = folder / "source", m_cache = folder / "BundleCache";
    const fs::path m_packed = folder / "pack/bundles/Linux", m_served = folder / "served/Linux";
    std::string m_address;
    std::vector<std::string> m_failures;  // of downloads: the bundle, and why
};

}  // namespace

int main() {
    try {
        PackedContentSoak().Run();
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "broken: %s\n", error.what());
        return 1;
    }
}
