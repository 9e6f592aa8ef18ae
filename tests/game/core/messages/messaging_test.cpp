/*
 * Checks how messages reach their receivers: order, duplicates, consumers, changes and deaths
 * during a dispatch, exceptions and argument types. The receivers are small objects that append
 * their name and the argument to one global list, so its content shows who was called and in which
 * order. The fixture empties that list, catches log lines in a vector and resets the process
 * afterwards, which keeps registrations from leaking into the next test.
 */
#include "game/core/messages/messaging.h"

#include <gmock/gmock.h>

#include <stdexcept>

#include "engine/base/log.h"
#include "engine/base/reset.h"
#include "engine/objects/scene_object.h"
#include "game/core/messages/listening.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

namespace Messages {
constexpr QM::Message<> OnMatchStart{"OnMatchStart"};
constexpr QM::Message<int> OnScore{"OnScore"};
// Shares its id with the message above but carries text, which lets a test set two argument types
// against each other under one id.
constexpr QM::Message<std::string> OnScoreAsText{"OnScore"};
constexpr QM::Message<std::string, int> OnButtonClicked{"OnButtonClicked"};
}  // namespace Messages

// Shared by every Hud. The fixture's constructor and StartMatch empty it; a plain Dispatch adds to
// what is there.
std::vector<std::string> heard;

class Hud : public QM::MessageTarget {
public:
    explicit Hud(std::string name) : m_name(std::move(name)) {}

    void OnMatchStart() {
        heard.push_back(m_name);
        // Runs after the name is noted, so a receiver counts as heard even if its reaction throws.
        if (reaction) reaction();
    }
    void OnScore(int score) { heard.push_back(m_name + std::to_string(score)); }
    void OnScoreText(const std::string& text) { heard.push_back(m_name + text); }
    // For a consumer, true ends the dispatch and false passes the message on to the next in line.
    bool OnButton(const std::string& button, int /*finger*/) {
        heard.push_back(m_name + " " + button);
        return button == m_name;  // swallows its own
    }

    // Lets a test act in the middle of a dispatch, for example destroy another receiver; when
    // empty, nothing happens.
    std::function<void()> reaction;

private:
    std::string m_name;
};

class MessagingTest : public testing::Test {
protected:
    MessagingTest() {
        heard.clear();
        engine::SetLogSink([this](engine::LogLevel, std::string_view line) { log.emplace_back(line); });
    }
    ~MessagingTest() override {
        // The sink captures the fixture, so it is taken off before the log vector is destroyed.
        engine::SetLogSink({});
        engine::ResetProcess();
    }

    void StartMatch() {
        // Emptied first, so that the expectation after a call covers this one dispatch.
        heard.clear();
        Messaging::Dispatch(Messages::OnMatchStart);
    }

    std::vector<std::string> log;
    Hud a{"A"}, b{"B"}, c{"C"};
};

TEST_F(MessagingTest, ListenersHearInOrderAndOnceEach) {
    // The second registration of a has no effect: a keeps its first place and is heard once, and
    // the single removal further down is enough to silence it.
    for (Hud* hud : {&a, &b, &a, &c}) Messaging::AddListener(Messages::OnMatchStart, hud, &Hud::OnMatchStart);
    StartMatch();
    EXPECT_THAT(heard, ElementsAre("A", "B", "C"));

    Messaging::RemoveListener(Messages::OnMatchStart, &a, &Hud::OnMatchStart);
    StartMatch();
    EXPECT_THAT(heard, ElementsAre("B", "C"));
}

TEST_F(MessagingTest, WhatAMemberListensToEndsWithItsOwner) {
    struct Screen : Hud {
        using Hud::Hud;
        // Being a member, it ends the registrations made through it when the screen is destroyed.
        QM::Listening listening;
    };
    auto screen = std::make_unique<Screen>("S");
    const auto show = [&] {
        screen->listening.To(Messages::OnMatchStart, screen.get(), &Screen::OnMatchStart);
        screen->listening.AsConsumerTo(Messages::OnButtonClicked, screen.get(), &Screen::OnButton);
    };
    Messaging::AddListener(Messages::OnScore, &a, &Hud::OnScore);
    Messaging::AddListener(Messages::OnMatchStart, &a, &Hud::OnMatchStart);
    // Two rounds show that a Listening can be used again after Stop. The count is 4 with the two
    // registrations of a and the two of the screen, and 2 once the screen's are gone.
    for (int i = 0; i < 2; ++i) {
        show();
        StartMatch();
        EXPECT_THAT(heard, ElementsAre("A", "S"));
        EXPECT_EQ(Messaging::ListenerCount(), 4u);
        screen->listening.Stop();
        EXPECT_EQ(Messaging::ListenerCount(), 2u);
    }
    show();
    // No Stop this time: destroying the screen has to bring the count back to 2.
    screen.reset();
    EXPECT_EQ(Messaging::ListenerCount(), 2u);
}

TEST_F(MessagingTest, AConsumerKeepsTheMessageFromThoseBehindIt) {
    for (Hud* hud : {&a, &b, &c}) Messaging::AddConsumer(Messages::OnButtonClicked, hud, &Hud::OnButton);
    // The receiver a returns false for "B" and lets it pass, b returns true and ends the dispatch,
    // and c is not reached.
    Messaging::Dispatch(Messages::OnButtonClicked, "B", 0);
    EXPECT_THAT(heard, ElementsAre("A B", "B B"));
}

TEST_F(MessagingTest, ChangesDuringADispatchCountFromTheNextOne) {
    Messaging::AddListener(Messages::OnMatchStart, &a, &Hud::OnMatchStart);
    Messaging::AddListener(Messages::OnMatchStart, &b, &Hud::OnMatchStart);
    a.reaction = [&] {
        a.reaction = {};
        Messaging::RemoveAllListeners(Messages::OnMatchStart);
        Messaging::AddListener(Messages::OnMatchStart, &c, &Hud::OnMatchStart);
    };
    // During this dispatch a removes every listener and adds c. The receiver b is still called,
    // having been registered when the dispatch began, while c has to wait for the next one.
    StartMatch();
    EXPECT_THAT(heard, ElementsAre("A", "B"));
    StartMatch();
    EXPECT_THAT(heard, ElementsAre("C"));
}

TEST_F(MessagingTest, AReceiverThatDiesDuringADispatchIsNotCalled) {
    auto shortLived = std::make_unique<Hud>("short-lived");
    Messaging::AddListener(Messages::OnMatchStart, &a, &Hud::OnMatchStart);
    Messaging::AddListener(Messages::OnMatchStart, shortLived.get(), &Hud::OnMatchStart);
    // The receiver a is called first and destroys the one that would be next, so the dispatch has
    // to check that a target is alive right before calling it. In the second round the pointer is
    // already empty and the reset does nothing.
    a.reaction = [&] { shortLived.reset(); };
    StartMatch();
    StartMatch();
    EXPECT_THAT(heard, ElementsAre("A"));
}

TEST_F(MessagingTest, AListenerThatFailsKeepsNobodyFromHearing) {
    Messaging::AddListener(Messages::OnMatchStart, &a, &Hud::OnMatchStart);
    Messaging::AddListener(Messages::OnMatchStart, &b, &Hud::OnMatchStart);
    // Thrown after "A" has been noted. The dispatch has to catch it and go on to b; with
    // CORVANE_CHECKS defined, the exception's text is also logged.
    a.reaction = [] { throw std::runtime_error("no such card"); };
    EXPECT_NO_THROW(StartMatch());
    EXPECT_THAT(heard, ElementsAre("A", "B"));
#ifdef CORVANE_CHECKS
    EXPECT_THAT(log, ElementsAre(testing::HasSubstr("no such card")));
#endif
}

TEST_F(MessagingTest, TheFirstRegistrationDecidesTheTypesOfAnId) {
    // This registration binds the id to int. The listener for text is refused, and the three
    // dispatches that follow match nothing: one passes text, one a 64-bit integer, which is not
    // converted to int, and one no argument at all.
    Messaging::AddListener(Messages::OnScore, &a, &Hud::OnScore);
    Messaging::AddListener("OnScore", &b, &Hud::OnScoreText);
    Messaging::Dispatch("OnScore", "7");
    Messaging::Dispatch("OnScore", std::int64_t{7});
    Messaging::Dispatch("OnScore");
    EXPECT_THAT(heard, IsEmpty());
    Messaging::Dispatch("OnScore", 7);
    EXPECT_THAT(heard, ElementsAre("A7"));
#ifdef CORVANE_CHECKS
    EXPECT_EQ(log.size(), 4u);  // the refused listener, and three messages that nobody heard
#endif

    // With no listener left the id is free again, so the next registration may bind it to text.
    // Both the bare id and the typed message then reach b.
    Messaging::RemoveAllListeners("OnScore");
    Messaging::AddListener("OnScore", &b, &Hud::OnScoreText);
    Messaging::Dispatch("OnScore", "7");
    Messaging::Dispatch(Messages::OnScoreAsText, "8");
    EXPECT_THAT(heard, ElementsAre("A7", "B7", "B8"));
}

TEST_F(MessagingTest, ASceneObjectHearsOnlyWhileItIsSwitchedOn) {
    constexpr QM::Message<bool> onShow{"OnShow"};
    engine::SceneObject& panel = engine::SceneObject::New("panel");
    Messaging::AddListener(onShow, &panel, &engine::SceneObject::SetActive);
    // Reaches the panel while it is on and switches it off. The next message, which would switch
    // it on again, is therefore not delivered, and the panel stays off.
    Messaging::Dispatch(onShow, false);
    EXPECT_FALSE(panel.IsActive());
    Messaging::Dispatch(onShow, true);
    EXPECT_FALSE(panel.IsActive());

    engine::DestroyNow(&panel);
    Messaging::Dispatch(onShow, true);  // its registration is still there
}

}  // namespace
