/*
 * Plays the chapters of a player's day in order while planned mishaps strike, then checks that the
 * client and the server's database hold the same belongings. An undisturbed rehearsal with the
 * same seed first records how long each chapter takes and what it requests, and mishaps are aimed
 * by that record. They wait in a plan sorted by frame and strike from the client's frame hook, so
 * they can hit a chapter or the recovery after it at any point. A chapter that was cut short is
 * played again once the client is back at home and the plan is empty.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <iostream>
#include <map>
#include <random>

#include "engine/time/clock.h"
#include "game/meta/chests/model/claims/free_chests.h"
#include "game/meta/quests/model/gifts/daily_login_rewards_provider.h"
#include "game/online/requests/server_time.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/model/player_manager.h"
#include "services/backend/backend_client.h"
#include "tests/game/client/journeys/belongings.h"
#include "tests/game/client/journeys/event_evening.h"
#include "tests/game/client/journeys/first_hour.h"
#include "tests/game/client/journeys/guild_evening.h"

// By hand, with each mishap printed:
//
//     CORVANE_BAD_DAY_SEED=17 test_client --gtest_filter='*BadDay*'

namespace {

// A seed from the environment replaces the usual two, and the same variable turns on the printing
// in Tell. Text that isn't a number makes std::stoi throw.
std::vector<int> BadDaySeeds() {
    if (const char* const seed = std::getenv("CORVANE_BAD_DAY_SEED")) return {std::stoi(seed)};
    return {1, 2};
}

struct Chapter {
    const char* name;
    std::function<void(RealClient&)> play;
};

// The order counts: Live treats the first chapter as the arrival, m_chapterOfTheClock picks by
// position, and the rehearsal is matched to the chapters by index. Each play makes a new
// FirstHour, so only the client carries anything from one chapter to the next.
std::vector<Chapter> Chapters() {
    std::vector<Chapter> chapters;
    for (const FirstHour::Chapter& chapter : FirstHour::Chapters()) {
        chapters.push_back({chapter.name, [play = chapter.play](RealClient& client) { (FirstHour(client).*play)(); }});
    }
    chapters.push_back({"event", SpendAnEveningInAnEvent});
    chapters.push_back({"guild", JoinAGuild});
    chapters.push_back({"talk", TalkInAGuild});
    chapters.push_back({"own guild", LeadAGuild});
    return chapters;
}

// How long a chapter takes on a good day, and what the client asks the server in it: there mishaps hurt most.
struct Rehearsed {
    struct Request {
        int frame;
        std::string key;
    };
    int frames = 0;
    std::vector<Request> requests;
};

// Plays all chapters on a client of its own with no mishaps. The frame hook writes into
// chapters.back(), so a chapter's entry has to be added before its first frame runs.
std::vector<Rehearsed> Rehearse(std::uint32_t seed) {
    constexpr int c_framesBetweenLooks = 10;
    std::vector<Rehearsed> chapters;
    std::size_t known = 0;
    RealClient client;
    client.Seed(seed);
    client.pictureFolder.clear();
    // An index into the list of RequestsSeen(), set back to zero whenever the client calls this
    // hook.
    client.beforeFirstFrame = [&] { known = 0; };
    client.runFrame = [&](double seconds) {
        engine::Loop::RunFrame(seconds);
        Rehearsed& chapter = chapters.back();
        if (++chapter.frames % c_framesBetweenLooks != 0) return;
        const auto seen = client.Levers().RequestsSeen();
        for (; known < seen.size(); ++known) {
            // Dated to the start of the ten frames since the last look: a request found at frame
            // 40 is noted at 30, so the record isn't later than the request itself.
            chapter.requests.push_back({chapter.frames - c_framesBetweenLooks, seen[known].key});
        }
    };
    for (const Chapter& chapter : Chapters()) {
        chapters.emplace_back();
        chapter.play(client);
    }
    return chapters;
}

class BadDay : public testing::TestWithParam<int> {
protected:
    // Thrown out of the frame hook to leave a chapter in the middle, since its code can't go on
    // with a client that is gone. Attempt and Recover catch it.
    struct Killed {};

    BadDay() {
        m_client.Seed(m_seed);
        m_client.runFrame = [this](double seconds) { RunFrame(seconds); };
        m_client.beforeFirstFrame = [this] { ShowTheServersState(); };
    }

    // What a mishap spoils is done again, and must work in the end without a restart.
    void Live(std::size_t index) {
        constexpr int c_mostAttempts = 8;  // a loss may lie in wait for a later one
        const Chapter& chapter = m_chapters[index];
        Tell(std::string("--- ") + chapter.name);
        PlanMishaps(m_goodDay[index]);
        if (index == m_chapterOfTheClock) PlanAWrongClock(m_goodDay[index]);
        // Seven attempts at most have their mishaps caught. The eighth, after the loop, is played
        // with the plan already empty, and whatever it throws fails the test.
        for (int attempt = 1; attempt < c_mostAttempts; ++attempt) {
            const bool isDone = Attempt(chapter);
            // Added after the first failure only, so the supply of new mishaps runs out and the
            // attempts can succeed.
            if (!isDone && attempt == 1) PlanMishapsOnTheWayHome();
            Recover();
            if (isDone || index == 0) return;  // who is at home has arrived
        }
        chapter.play(m_client);
    }

    // Members are built in this order: the rehearsal needs the seed, and its client is gone again
    // before m_client is made.
    const std::uint32_t m_seed = static_cast<std::uint32_t>(GetParam());
    const std::vector<Chapter> m_chapters = Chapters();
    const std::vector<Rehearsed> m_goodDay = Rehearse(m_seed);
    RealClient m_client;
    std::string m_player;

private:
    static constexpr const char* c_statusFile = "corvane/live/config/config.json";
    static constexpr int c_second = 30;  // frames

    bool Attempt(const Chapter& chapter) {
        try {
            chapter.play(m_client);
            return true;
        } catch (const Killed&) {
        } catch (const RealClient::WaitedInVain& mishap) {
            Tell(mishap.what());
        } catch (const FirstHour::Disappointed& mishap) {
            Tell(mishap.what());
        }
        return false;
    }

    // Without a restart of the player's own.
    void Recover() {
        // Goes on until the plan is empty too, so no mishap of this chapter is left to strike in
        // the next. The waiting runs the frames that use up the plan. Being killed on the way only
        // starts another round, while any other exception ends the test.
        do {
            try {
                m_client.GoHome();
                m_client.Wait(2);
            } catch (const Killed&) {
            }
        } while (!m_client.IsRunning() || !m_plan.empty() || !m_client.IsAtHome());
        // m_player is the first user id that was seen. A different one here means the client came
        // back as somebody else, and the rest of the day would test the wrong account.
        if (GameServerBackend::Instance()->UserId() != m_player) throw engine::Error("another player is at home");
        // Home doesn't wait for the decks, and asks again for those that were lost.
        const auto hasDecks = [] { return PlayerManager::Player().HasReceivedDecks(); };
        m_client.Await("the decks", hasDecks, 120);
    }

    void RunFrame(double seconds) {
        engine::Loop::RunFrame(seconds);
        if (m_player.empty()) m_player = services::BackendClient::Current().UserId();
        ++m_frame;
        // Also takes what is already overdue, as a loss planned two seconds ahead of an early
        // request can be. The entry leaves the plan before it strikes, because a kill throws from
        // here and would otherwise strike again in the next frame. Others due in the same frame
        // then follow one frame later.
        while (!m_plan.empty() && m_plan.begin()->first <= m_frame) {
            const auto [name, strike] = m_plan.extract(m_plan.begin()).mapped();
            Tell(name);
            strike();
        }
    }

    void PlanMishaps(const Rehearsed& chapter) {
        for (const Rehearsed::Request& request : chapter.requests) {
            constexpr const char* c_deals[] = {"Store_PurchaseItemRequest",
                                               "DailyDeals_PurchaseDeal",
                                               "Events_EnrollPlayer",
                                               "Events_PurchaseLife",
                                               "Events_ClaimReward",
                                               "Events_UpdateEntryState",
                                               "Guilds_Join",
                                               "Guilds_Leave",
                                               "Guilds_CreateAndJoin",
                                               "Guilds_Update",
                                               "CardDonation_OpenNewRequest",
                                               "CardDonation_MakeDonation",
                                               "CardDonation_RushRequestBlockTimer"};
            // Each of these requests that the rehearsal saw gets a loss. In one case of three the
            // request is lost, otherwise the answer, when the client can't tell whether the deal
            // was done and a careless repeat would do it twice.
            if (std::ranges::find(c_deals, request.key) != std::end(c_deals))
                PlanALoss(m_frame + request.frame, request.key, Below(3) == 0);
        }
        // One to three more mishaps. Two in three fall up to 19 frames after a recorded request of
        // this chapter, the others at any frame of it with a request from the first or the last
        // chapter.
        for (int count = 1 + Below(3); count > 0; --count) {
            const bool atARequest = !chapter.requests.empty() && Below(3) != 0;
            const Rehearsed::Request& request = OneOf((atARequest ? chapter : OneOfTheStarts()).requests);
            const int frame = atARequest ? request.frame + Below(20) : Below(chapter.frames);
            PlanAMishap(m_frame + frame, request.key);
        }
    }

    // Somebody sets it a month ahead, and later right again. To the server a month has passed.
    void PlanAWrongClock(const Rehearsed& chapter) {
        constexpr std::chrono::days c_month{30};
        const auto turn = [](std::chrono::days by) { engine::Clock::SetUtcNow(engine::Clock::UtcNow() + by); };
        const int frame = m_frame + Below(chapter.frames);
        // Both turns are relative to the time at which they strike, so the time that passes
        // between them is kept. The second comes 1 to 40 seconds after the first, and Recover
        // waits for it, so the next chapter starts with the right clock.
        Plan(frame, "the clock is a month ahead", [=] { turn(c_month); });
        Plan(frame + c_second * (1 + Below(40)), "the clock is right again", [=] { turn(-c_month); });
    }

    void PlanMishapsOnTheWayHome() {
        // None to three, within the first five seconds, or 150 frames, of the recovery.
        for (int count = Below(4); count > 0; --count) {
            const int frame = m_frame + Below(5 * c_second);
            PlanAMishap(frame, OneOf(OneOfTheStarts().requests).key);
        }
    }

    // Half of the eight draws are losses; an outage, maintenance, an ended session and a kill have
    // one each. Outages and maintenance last 1 to 40 seconds.
    void PlanAMishap(int frame, const std::string& key) {
        const int end = frame + c_second * (1 + Below(40));
        switch (Below(8)) {
            case 0:
            case 1:
            case 2:
            case 3:
                return PlanALoss(frame, key, Below(2) == 0);
            case 4:
                Plan(frame, "the server goes offline", [this] { Count(m_outages, +1); });
                return Plan(end, "the server is back", [this] { Count(m_outages, -1); });
            case 5:
                Plan(frame, "maintenance is announced", [this] {
                    // The status file is changed before the push goes out, so a client that reads
                    // it on hearing the news finds the maintenance there.
                    Count(m_maintenances, +1);
                    m_client.Levers().Push(m_player, "ServerUnderMaintenance", services::Json::Object());
                });
                return Plan(end, "maintenance is over", [this] { Count(m_maintenances, -1); });
            case 6:
                return Plan(frame, "the session is ended", [this] { m_client.Levers().EndSessions(m_player); });
            default:
                return Plan(frame, "the client is killed", [this] {
                    m_client.Kill();
                    throw Killed();
                });
        }
    }

    // The lever takes the next request with this key, whenever it comes. It is set 60 frames
    // early, as the request may come sooner than in the rehearsal: one expected at frame 500 is
    // waited for from 440.
    void PlanALoss(int frame, const std::string& key, bool isOfTheRequest) {
        Plan(frame - 2 * c_second, "the next " + std::string(isOfTheRequest ? "" : "answer to ") + key + " is lost",
             [=, this] {
                 isOfTheRequest ? m_client.Levers().LoseNextRequest(key) : m_client.Levers().LoseNextAnswer(key);
             });
    }
    void Plan(int frame, const std::string& name, const std::function<void()>& strike) {
        m_plan.emplace(frame, std::pair(name, strike));
    }
    // Counts, because troubles may overlap: with outages from frame 100 to 400 and from 300 to
    // 700, the first to end leaves the count at 1 and the server offline.
    void Count(int& troubles, int change) {
        troubles += change;
        ShowTheServersState();
    }
    // Sets everything anew from the counts, so it can be called at any time, also before the first
    // frame of a client. The file is restored first, which is what ends the maintenance when no
    // other is left.
    void ShowTheServersState() {
        m_client.Levers().SetOffline(m_outages > 0);
        m_client.Own().GetFiles().Restore(c_statusFile);
        if (m_maintenances > 0) m_client.Own().GetFiles().Replace(c_statusFile, R"({"ServerState": 0, "PullRate": 5})");
    }

    // Their requests come again with every reload.
    const Rehearsed& OneOfTheStarts() { return Below(2) == 0 ? m_goodDay.front() : m_goodDay.back(); }
    template <class T>
    const T& OneOf(const std::vector<T>& all) {
        // The list must not be empty, or this divides by zero. So the first and the last chapter
        // need at least one recorded request.
        return all.at(m_random() % all.size());
    }
    // From 0 to limit - 1, for a limit above zero. The remainder of an mt19937 gives the same
    // numbers with any standard library, which std::uniform_int_distribution doesn't promise.
    int Below(int limit) { return static_cast<int>(m_random() % static_cast<unsigned>(limit)); }

    void Tell(const std::string& news) const {
        if (!std::getenv("CORVANE_BAD_DAY_SEED")) return;
        std::cout << m_frame << ", in " << engine::EnumName(m_client.State()) << ": " << news << std::endl;
    }

    std::mt19937 m_random{m_seed};
    // Before the store: what was bought there is for a day, and an event for some.
    const std::size_t m_chapterOfTheClock = 1 + m_seed % 10;
    // Several mishaps may share a frame, and strike in the order in which they were planned.
    std::multimap<int, std::pair<std::string, std::function<void()>>> m_plan;  // by frame
    int m_frame = 0;
    int m_outages = 0;
    int m_maintenances = 0;
};

TEST_P(BadDay, EndsAtHomeWithAllThatTheServerHolds) {
    for (std::size_t chapter = 0; chapter < m_chapters.size(); ++chapter) {
        Live(chapter);
        if (m_chapters[chapter].name != std::string("store")) continue;
        // A deal is for its day, which may end in a later chapter.
        const auto hasDeal = [] { return BelongingsInTheClient().find("bought deal1: 1\n") != std::string::npos; };
        m_client.Await("the deal", hasDeal);
    }

    // A fresh start makes the client load its state again, so what is compared isn't left over
    // from the mishaps.
    m_client.Restart();
    m_client.GoHome();
    m_client.Wait(10);
    m_client.GoHome();
    EXPECT_EQ(GameServerBackend::Instance()->UserId(), m_player);
    const std::string belongings = BelongingsInTheClient();
    // The line must end after the 1: a purchase that was repeated after a lost answer and counted
    // twice would read 2.
    for (const char* bought : {"goldPack1", "shopComet1"}) {
        EXPECT_THAT(belongings, testing::HasSubstr(std::string("bought ") + bought + ": 1\n"));
    }
    EXPECT_THAT(belongings, testing::HasSubstr("guild Owls: Leader, private\n"));
    using std::chrono::hours;
    const QM::DateTime now = ServerTime::UTCTimeNow();
    // A timer set while the clock was a month ahead would lie far beyond these limits.
    EXPECT_LE(NextFreeChestTime(*PlayerManager::Player().Inventory()), now + hours(8));
    EXPECT_LE(DailyLoginRewardsProvider::Instance()->NextDailyLoginRewardsTimeUTC(), now + hours(24));
    EXPECT_THAT(belongings, testing::HasSubstr("_2: 0 wins, 0 losses, 0 lives bought, 0 claims\n"));
    // The client's text was taken before the stop, and the database is read after it. The two must
    // match to the letter.
    m_client.Stop();
    EXPECT_EQ(belongings, BelongingsOnTheServer(m_client.ServerDatabase(), m_player));
}

INSTANTIATE_TEST_SUITE_P(Seed, BadDay, testing::ValuesIn(BadDaySeeds()), testing::PrintToStringParamName());

}  // namespace
