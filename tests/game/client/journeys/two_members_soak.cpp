// Two members of a guild write at the same time, ask each other for cards, and challenge one another.
#include <algorithm>
#include <functional>

#include "engine/canvas/text_input.h"
#include "game/core/text/text.h"
#include "game/player/model/player_manager.h"
#include "game/social/model/guilds/guild_dialogs.h"
#include "game/social/model/guilds/guilds_provider.h"
#include "game/social/model/players/social_data_store.h"
#include "game/social/ui/feed/feed_panel.h"
#include "game/social/ui/page/social_screen.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/screens/screen_manager.h"
#include "tests/game/client/journeys/two_people.h"

namespace {

constexpr const char* c_guild = "foxes";
constexpr const char* c_card = "uFootman";

// Both processes run this same class, and the seat decides the part: seat 0 asks for cards,
// challenges and shares the battle, seat 1 gives, answers and watches. Meetings are only counted,
// not named. So both branches of a pair must call AwaitTheOther and Exchange equally often, or all
// later meetings are out of step.
class Member : public Person {
public:
    using Person::Person;

    void Play() {
        GuildsProvider::Instance()->RequestJoin(c_guild);
        Await("the other member", [&] { return OtherMember() != nullptr; });
        OpenChat();
        WriteAtTheSameTime();
        KeepHalfALine();
        m_seat == 0 ? AskForCards() : GiveCards();
        Step("cards");
        // Two challenges that come to nothing, one refused by seat 1 and one taken back by seat 0.
        // Only the third, after the loop, is accepted and leads to a battle.
        for (const char* const answer : {"declined", "withdrawn"}) {
            m_seat == 0 ? ChallengeInVain(answer) : StayAtHome(answer);
            AwaitTheOther();
        }
        m_seat == 0 ? Challenge() : Tap("Strip/Yes");
        AwaitBattle();
        Fight();
        GoHome();
        AwaitTheOther();
        m_seat == 0 ? ShareTheBattle() : WatchItInTheChat();
        AwaitTheOther();
    }

private:
    static SocialDataStore& Store() { return *SocialDataStore::Instance(); }
    // Only for use while the social screen is open, as the result of Find isn't checked.
    static engine::TextInput& Field() { return *Find("SocialScreen/Line")->GetComponent<engine::TextInput>(); }
    static PlayerData::InventoryItem Card() { return PlayerManager::Player().GetUnitOrDefault(c_card); }

    // Returns null until this client knows its guild and sees the other one in it, so Play can
    // simply ask again until he is there. He is recognised by the name that he took on arrival.
    SocialPlayerPtr OtherMember() const {
        const GuildPtr& guild = Store().CurrentGuild();
        for (const SocialPlayerPtr& member : guild ? guild->Members() : std::vector<SocialPlayerPtr>()) {
            if (member->DisplayName() == c_names[m_otherSeat]) return member;
        }
        return nullptr;
    }
    static void OpenChat() {
        ScreenManager::Instance()->Show("SocialScreen", SocialScreenPayload{"chat"}, StackInteraction::Replace);
        AwaitInReach("SocialScreen/Send");
    }

    // --- Lines

    static std::vector<std::string> Lines() {
        std::vector<std::string> lines;
        for (const auto& panel : Find("SocialScreen/Feed")->GetComponent<UIPanel_Feed>()->EventPanels()) {
            // The feed also holds other events, such as requests for cards. For those the cast
            // gives null, and they are left out.
            const auto* const line = dynamic_cast<const FeedEventChat*>(panel->FeedEvent().get());
            if (line) lines.push_back(line->ChatMessage());
        }
        return lines;
    }
    static void AwaitLine(const std::string& line) {
        // Exactly once: a line that shows up twice doesn't count as arrived.
        Await(line, [&] { return std::ranges::count(Lines(), line) == 1; });
    }
    // As somebody who types faster than the server answers.
    static void Write(const std::string& line) {
        Type(line);
        // Enter is pressed again at every try. An empty field is the sign that the line was taken.
        Await("room for the next line", [] {
            Press(engine::Key::Enter);
            return Field().Text().empty();
        });
    }
    void WriteAtTheSameTime() {
        constexpr int c_lines = 8;
        Tap("SocialScreen/Line");
        // Both have the field ready before they meet here, so that their lines really cross.
        AwaitTheOther();
        for (int i = 0; i < c_lines; ++i) Write(c_names[m_seat] + std::to_string(i));
        // Eight from each, sixteen in all.
        Await("all lines", [] { return Lines().size() == 2 * c_lines; });
        std::string order;
        for (const std::string& line : Lines()) order += line + " ";
        // The shared seat holds just one number, so the whole order is squeezed into a hash. Both
        // clients are the same program, so the same lines in the same order give the same number,
        // while a swapped pair should give another.
        const auto told = static_cast<std::int64_t>(std::hash<std::string>()(order));
        Require(Exchange(told) == told, "both see the same lines in the same order");
    }
    // While the other one writes.
    void KeepHalfALine() {
        // Typed without Enter. Seat 1's "Hello" arrives while this stands in the field, and the
        // text must survive it: Write("line") then completes it to "Half a line", which both wait
        // for.
        if (m_seat == 0) Type("Half a ");
        AwaitTheOther();
        if (m_seat == 1) Write("Hello");
        AwaitLine("Hello");
        if (m_seat == 0) {
            Require(Field().Text() == "Half a " && Field().IsEditing(), "a line that comes disturbs nobody who writes");
            Write("line");
        }
        AwaitLine("Half a line");
        Step("chat");
    }

    // --- Cards

    const FeedEventPanel* Request(const std::string& name) const {
        // The panel belongs to the feed, which may replace it when something new comes. Callers
        // therefore ask anew each time instead of keeping the pointer.
        for (const auto& panel : Find("SocialScreen/Feed")->GetComponent<UIPanel_Feed>()->EventPanels()) {
            const FeedEventPtr& event = panel->FeedEvent();
            if (event->IsOfType("cardDonationRequest") && event->PlayerDisplayName() == name) return panel.Get();
        }
        return nullptr;
    }
    int Received() const {
        const FeedEventPanel* const panel = Request(c_names[0]);
        // Zero means either that the request isn't in the feed yet or that nobody has given
        // anything, so waiting for more than zero covers both.
        return panel ? dynamic_cast<const FeedEventCardDonationRequest&>(*panel->FeedEvent()).ReceivedCount() : 0;
    }
    void AskForCards() {
        const int before = Card().levelProgress;
        Tap("SocialScreen/Ask");
        Tap(std::string("DLG_CardRequestUnitPicker/Card-") + c_card);
        Await("the cards", [&] { return Received() > 0; });
        const auto given = static_cast<int>(Exchange(Received()));
        Require(given == Received(), "both see the bar at the same place");
        // The bar in the feed and the inventory needn't change together, so this is awaited. With
        // 10 cards before and 3 given, it ends at 13.
        Await("the cards", [&] { return Card().levelProgress == before + given; });
    }
    void GiveCards() {
        const int before = Card().levelProgress;
        const std::int64_t gold = PlayerManager::Player().GetCurrencyCount(CurrencyType::softCurrency);
        Await("the request", [&] { return Request(c_names[0]) != nullptr; });
        Wait(1);  // the list has come to rest
        // The place is worked out once and used for the whole touch, so the list mustn't move in
        // the meantime.
        const engine::Vec2 button = MiddleOf(*Request(c_names[0])->sceneObject().FindChild("Content/Give"));
        // The finger stays down for a second instead of tapping. How many cards that gives isn't
        // assumed; the count is read from the feed afterwards.
        Finger(engine::TouchPhase::Began, button);
        Wait(1);
        Finger(engine::TouchPhase::Ended, button);
        Await("thanks", [&] { return Received() > 0; });
        const auto given = static_cast<int>(Exchange(Received()));
        Require(given == Received(), "both see the bar at the same place");
        Require(Card().levelProgress == before - given, "who gives has fewer");
        const auto hasGold = [&] {
            // Two gold for each card: 100 before and 3 cards given make 106.
            return PlayerManager::Player().GetCurrencyCount(CurrencyType::softCurrency) == gold + 2 * given;
        };
        Await("the gold", hasGold);
    }

    // --- Challenges

    void Challenge() {
        SocialScreen::ShowGuildMemberProfile(OtherMember()->PlayerId());
        // The profile may open before news of the other's presence has come. Until then the button
        // is there but can't be used.
        Await("that he is online", [] {
            const engine::SceneObject* const button = Find("DLG_RemotePlayerProfile/Challenge");
            return button && button->GetComponent<UIButton_Base>()->Interactable();
        });
        Tap("DLG_RemotePlayerProfile/Challenge");
    }
    // Not before the other one has seen it, and has declined or not.
    void ChallengeInVain(const std::string& how) {
        Challenge();
        // Seat 1 comes to this meeting once the strip is in its reach, and after its refusal if it
        // declines. Without the meeting, a challenge could be withdrawn before he ever saw it.
        AwaitTheOther();
        if (how == "declined") {
            Await("his answer", [] { return DialogText().find(QM::Text::Get("STR_OK")) != std::string::npos; });
        }
        Tap("DLG_PrivateMatchmaker/Dismiss");
        Await("the end of it", [] { return DialogName().empty(); });
        Require(ScreenName() == "SocialScreen", "one stands where one was: " + Whereabouts());
    }
    void StayAtHome(const std::string& how) {
        AwaitInReach("Strip/No");
        if (how == "declined") Tap("Strip/No");
        AwaitTheOther();
        // When the challenge is withdrawn, nobody touches the strip on this side. It has to go by
        // itself after the other one dismisses his dialog.
        Await("the strip's end", [] { return !Find("Strip"); });
        Require(ScreenName() == "SocialScreen" && DialogName().empty(), "one stands where one was: " + Whereabouts());
    }

    // --- The battle

    void ShareTheBattle() {
        // Play has both meet after this, so the battle is already in the chat when seat 1 looks
        // for it there.
        Tap("OpenFeed");
        Tap("DLG_PlayerFeed/Head");
        AwaitInReach("DLG_PlayerFeed/Watch");
        Step("own_feed");
        Tap("DLG_PlayerFeed/Share");
        Tap("Question/OK");
        AwaitInReach("SocialScreen/Feed/Head");
    }
    void WatchItInTheChat() {
        OpenChat();
        Tap("SocialScreen/Feed/Head");
        Tap("SocialScreen/Feed/Watch");
        Await(
            "the replay", [] { return Match().IsInGameplayState(); }, c_patience);
        Step("replay");
    }
};

}  // namespace

int main() {
    return SpendAnEvening<Member>();
}
