/*
 * Checks how JSON answers become typed records, and how requests to a server installed by the
 * fixture are resent, counted and reported. The levers tell that server to lose, fail or replace
 * its next answers, and time passes only as frames are run by hand. Callbacks and tracker messages
 * write to one journal, so their order can be compared as a whole. The last tests put a refetching
 * provider on top of the same path and record when it fetches.
 */
#include <gmock/gmock.h>

#include "engine/base/reset.h"
#include "engine/time/clock.h"
#include "engine/time/loop.h"
#include "game/online/requests/auto_refetch_provider.h"
#include "game/online/requests/properties/match_settings.h"
#include "game/online/requests/server_time.h"
#include "server/host/own_server.h"
#include "server/levers.h"
#include "services/backend/backend_client.h"

namespace {

using services::BackendAnswer;
using testing::ElementsAre;
using testing::FloatNear;

// Has one member for each kind of value the record reader is tried on. Fields ties each JSON name
// to a member and calls the base first, which is how the OID is read from _id.
struct Gift : DataObjectWithDollarOID {
    void Fields(RecordFields& field) {
        DataObjectWithDollarOID::Fields(field);
        field("day", day)("weight", weight)("distance", distance);
        field("costs", costs)("by", by)("wrapped", wrapped)("note", note);
    }
    int day = 7;
    float weight = 0;
    double distance = 0;
    std::vector<ServerCost> costs;
    std::map<std::string, std::vector<bool>> by;
    std::optional<bool> wrapped;
    services::Json note;
};

TEST(Records, TakeWhatFitsAndKeepTheirDefaults) {
    // A null day counts as absent and leaves the default 7, and a member no field asks for is
    // ignored. The whole number 2 is accepted for a float, and the first amount, 5000000000, does
    // not fit in 32 bits.
    const auto gift = BaseRequest::ParseResponseOrMessage<Gift>(
        R"({"_id": {"$oid": "5f"}, "day": null, "weight": 2, "distance": 1e300,
        "costs": [{"currency": "old", "amount": 5000000000}, {"currency": "old", "currencyType": "runes"}],
        "by": {"Ann": [true]}, "note": [1.50], "unknown": 1})");
    EXPECT_EQ(gift.OID(), "5f");
    EXPECT_EQ(gift.day, 7);
    EXPECT_EQ(gift.weight, 2);
    EXPECT_EQ(gift.distance, 1e300);
    EXPECT_EQ(gift.costs.at(0).Amount(), 5'000'000'000);
    // The record with only the old currency is read without complaint; the error comes when its
    // type is asked for. In the second record currencyType decides, whatever currency says.
    EXPECT_THROW(gift.costs.at(0).CurrencyType(), RecordError);
    EXPECT_EQ(gift.costs.at(1).CurrencyType(), CurrencyType::runes);
    EXPECT_THAT(gift.by.at("Ann"), ElementsAre(true));
    EXPECT_FALSE(gift.wrapped);
    // Free JSON keeps numbers as they were written, so 1.50 does not become 1.5.
    EXPECT_EQ(gift.note.ToText(), "[1.50]");
}

TEST(Records, AnOrderedMapIsWalkedAsTheServerNamedItsMembers) {
    // A name the enum does not have is left out without an error, and the other three keep the
    // order of the text.
    const auto amounts = ReadRecord<OrderedMap<CurrencyType, int>>(
        ParseJson(R"({"runes": 3, "notYetKnown": 5, "softCurrency": 1, "hardCurrency": 2})"));
    std::vector<CurrencyType> shown;
    for (const auto& [currency, amount] : amounts) shown.push_back(currency);
    EXPECT_THAT(shown, ElementsAre(CurrencyType::runes, CurrencyType::softCurrency, CurrencyType::hardCurrency));
    EXPECT_EQ(*amounts.Find(CurrencyType::softCurrency), 1);
}

TEST(Records, RefuseAWrongKindAndNameItsPlace) {
    // The message holds the path to the value that did not fit, with [] for any list entry instead
    // of its index and a lone slash for the root. Numbers are refused when they would lose their
    // value: 1.5 and 5000000000 for an int, 1e300 for a float. Text that cannot be parsed throws
    // the same RecordError, but without a path.
    const std::pair<const char*, const char*> cases[] = {{R"({"day": 1.5})", "/day:"},
                                                         {R"({"day": 5000000000})", "/day:"},
                                                         {R"({"weight": "2"})", "/weight:"},
                                                         {R"({"weight": 1e300})", "/weight:"},
                                                         {R"({"costs": [{"amount": []}]})", "/costs/[]/amount:"},
                                                         {R"({"by": []})", "/by:"},
                                                         {"[]", "/:"},
                                                         {R"({"day": )", "no JSON"}};
    for (const auto& [json, told] : cases) {
        EXPECT_THAT([&] { BaseRequest::ParseResponseOrMessage<Gift>(json); },
                    testing::ThrowsMessage<RecordError>(testing::HasSubstr(told)));
    }
}

TEST(Records, TheGatesFirstCardOfEachTierIsFound) {
    const auto gate = ReadRecord<RiftdoorUnits>(ParseJson(R"({"tiers": [
        {"units": [{"unitId": "uImp"}, {"unitId": "uBrute"}]}, {"units": []}, {"units": [{"unitId": "uHag"}]}]})"));
    // Tiers count from 1, so tier 3 is the third list entry. Numbers outside the list, here 0 and
    // 4, and a tier without units give an empty id.
    for (const auto& [tier, unitId] : {std::pair(0, ""), {1, "uImp"}, {2, ""}, {3, "uHag"}, {4, ""}})
        EXPECT_EQ(gate.GetUnitIdForTier(tier), unitId) << tier;
}

TEST(Records, PayloadsRideOnAnyAnswer) {
    const char* const scriptData = R"({"contextAgnosticPayloads": {"gift": {"day": 3}}})";
    EXPECT_EQ(ContextAgnosticPayloadHelper::Get<Gift>(scriptData, "gift").day, 3);
    EXPECT_FALSE(ContextAgnosticPayloadHelper::Get<std::optional<Gift>>(scriptData, "other"));
    // Unreadable text yields the default value here, while ParseResponseOrMessage throws on it.
    EXPECT_FALSE(ContextAgnosticPayloadHelper::Get<bool>("[", "gift"));
}

constexpr const char* c_key = "GetServerTime";

class Requests : public testing::Test, public QM::MessageTarget {
public:
    Requests() {
        services::BackendClient::Current().Initialise();
        GSRequestTracker::Send(services::BackendRequest::Registration("Ann", "ann-has-a-name", "and-a-long-password"));
        RunFor(0.5);
        // The listeners are added only after the registration has had half a second to be
        // answered, so its messages do not reach the journal.
        Messaging::AddListener(Messages::OnBackEndReqTimeout, this, &Requests::OnTimeout);
        Messaging::AddListener(Messages::OnBackEndReqSucceeded, this, &Requests::OnSucceeded);
    }
    ~Requests() override { engine::ResetProcess(); }

    static void RunFor(double seconds) {
        // A sixteenth of a second is exact in binary, so the sum gathers no rounding error: 0.5
        // seconds are exactly 8 frames. Other durations are rounded up to a whole frame.
        for (double passed = 0; passed < seconds; passed += 0.0625) engine::Loop::RunFrame(0.0625);
    }
    void OnTimeout(const GSTrackedRequestSummary& summary) {
        journal.emplace_back(summary.RequestDuration_ms() == 0 ? "resent" : "timed out");
    }
    void OnSucceeded(const GSTrackedRequestSummary&) { journal.emplace_back("succeeded"); }
    GSRequestTracker::Callback Noting(const char* entry) {
        // An answer without an error leaves just the entry. That is why "bad " ends in a blank:
        // with error 500 it becomes "bad 500".
        return [this, entry](const BackendAnswer& answer) { journal.push_back(entry + answer.Error()); };
    }

    // Initialised before the constructor's body runs, so the server is installed by the time the
    // client is initialised and registers.
    server::Levers& levers = server::OwnServer::Install(server::HostSettings::ForTests()).GetServer().TestLevers();
    std::vector<std::string> journal;
};

TEST_F(Requests, TwoTimeOutsAndAnAnswerAreOneCallback) {
    // The first sending gets no answer and the second a 504; both count as time-outs. The third is
    // answered, and the caller hears only of that one.
    levers.LoseNextRequest(c_key);
    levers.FailNext(c_key, "504");
    levers.MoveClock(90'000);
    GSRequestTracker::Send(BaseRequest(c_key), Noting("told"), true);
    RunFor(12);
    EXPECT_THAT(journal, ElementsAre("resent", "resent", "succeeded", "told"));
    const AggregatedRequestTrackingData data = GSRequestTracker::GetRequestTrackingData(c_key);
    EXPECT_THAT((std::array{data.SentCount, data.TimeoutCount, data.ResponseCount, data.Retries}),
                ElementsAre(3, 2, 1, 1));
    // The registration sent by the fixture does not appear among the tracked requests.
    EXPECT_EQ(GSRequestTracker::GetAllRequestTrackingData().size(), 1u);

    EXPECT_FALSE(ServerTime::IsServerTimeValid());  // the offset is still missing
    // The server's clock was moved by 90,000 milliseconds, so the time taken from its answer runs
    // 90 seconds ahead of the local clock.
    EXPECT_NEAR(std::chrono::duration<double>(ServerTime::UTCTimeNow() - engine::Clock::UtcNow()).count(), 90, 0.2);
}

TEST_F(Requests, OnlyTimeOutsAreResentAndOnlySoOften) {
    for (const char* error : {"500", "408", "408"}) levers.FailNext(c_key, error);
    // Each request may be resent once. The first meets 500 and fails at once. The second meets
    // 408, is resent, meets the other 408 and fails, its one resend being spent. The third finds
    // no prepared error left and succeeds.
    for (int request = 0; request < 3; ++request) {
        GSRequestTracker::Send(BaseRequest(c_key).Request(), Noting("good"), Noting("bad "), true, 1);
        RunFor(1);
    }
    EXPECT_THAT(journal, ElementsAre("bad 500", "timed out", "timed out", "bad 408", "succeeded", "good"));
    EXPECT_THROW(ServerTime::UTCTimeNow(), engine::Error);
}

// Turns off all the provider's own reasons to begin a fetch, so the first one comes from FetchNow
// and later ones from FetchNow, a retry or a resume. Times are noted just before a fetch is sent,
// so a refused call leaves no entry.
class Fetcher : public AutoRefetchProvider<Fetcher> {
public:
    static void Describe(engine::TypeBuilder<Fetcher>& type) { type.Class<AutoRefetchProvider>("Fetcher"); }
    bool ShouldRun() const override { return true; }
    std::vector<float> times;

private:
    bool FetchOnFirstBegin() const override { return false; }
    bool FetchOnEveryBegin() const override { return false; }
    bool FetchIsDue() const override { return false; }
    void OnAboutToFetch(AutoRefetchProviderFetchReason) override { times.push_back(engine::Clock::SinceStart()); }
    void OnGotFetchError() override {}
    void OnGotFetchData(const std::string& json) override {
        // The record is thrown away; parsing is done for its exception, which makes an answer of
        // the wrong shape count as a failed fetch.
        BaseRequest::ParseResponseOrMessage<ResponseOf<Gift>>(json);
    }
    void SendFetchRequest(GSRequestTracker::Callback handler) override {
        GSRequestTracker::Send(BaseRequest(c_key), handler);
    }
};

TEST_F(Requests, TheFourthFetchOfAPeriodIsRefusedAndTheNextPeriodAllowsOne) {
    Fetcher& fetcher = engine::SceneObject::New("Fetcher").AddComponent<Fetcher>();
    // The first round asks four times within a second and gets three fetches. After the pause of
    // two seconds, four more calls add only one.
    for (const std::size_t fetches : {3u, 4u}) {
        for (int asked = 0; asked < 4; ++asked) {
            RunFor(0.25);
            fetcher.FetchNow(true, false);
        }
        RunFor(2);
        EXPECT_EQ(fetcher.times.size(), fetches);
    }
}

TEST_F(Requests, FailedFetchesWaitLongerEachTimeUntilTheGameResumes) {
    Fetcher& fetcher = engine::SceneObject::New("Fetcher").AddComponent<Fetcher>();
    RunFor(0.25);
    levers.FailNext(c_key, "500");
    levers.AnswerNextWith(c_key, "{}");
    levers.AnswerNextWith(c_key, R"({"scriptData": {"day": "none"}})");
    levers.FailNext(c_key, "500");
    fetcher.FetchNow(true, false);
    // Four bad answers put the fetches at 0, 2, 6 and 14 seconds, the wait doubling from 2 to 4 to
    // 8. Doubled again, the next would be due at about 30, so the fetch at 16 comes from the
    // resume below.
    RunFor(16);
    engine::Loop::ApplicationPaused(true);
    engine::Loop::ApplicationPaused(false);
    RunFor(1);
    // The fixture ran for 0.5 seconds and this test for 0.25 before the first fetch, so this makes
    // the times relative to it.
    for (float& time : fetcher.times) time -= 0.75f;
    EXPECT_THAT(fetcher.times, ElementsAre(FloatNear(0, 0.1f), FloatNear(2, 0.5f), FloatNear(6, 0.5f),
                                           FloatNear(14, 0.5f), FloatNear(16, 0.5f)));
    EXPECT_TRUE(fetcher.HasFetched());
}

}  // namespace
