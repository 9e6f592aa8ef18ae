// Two people run a guild, and meet twice in battle.
#include <cstdio>

#include "game/battleview/emotes/emote.h"
#include "game/player/model/player_manager.h"
#include "game/social/ui/page/social_screen.h"
#include "tests/game/client/journeys/two_people.h"

namespace {

// One of two players, told apart by m_seat: seat 0 founds and runs the guild, the other seat joins
// it, and then both play the same matches. The two meet at AwaitTheOther and Exchange, so both
// paths need the same meetings in the same order: LeadAGuild and FollowALeader have four each. A
// meeting added to one must be added to the other, or they fall out of step.
class Rival : public Person {
public:
    using Person::Person;

    void Play() {
        constexpr int c_matches = 2;
        m_seat == 0 ? LeadAGuild() : FollowALeader();
        for (int match = 0; match < c_matches; ++match) {
            // The record may hold earlier matches, so the check after the match compares with
            // these counts and not with zero.
            const int wonBefore = Me().Won(), lostBefore = Me().Lost();
            AwaitTheOther();
            Tap("HomeScreen/Battle");
            AwaitBattle();
            ExchangeEmotes();
            // In the first match both seats pass 1000. In the second, seat 0 passes 1 while seat 1
            // still passes 1000.
            Fight(match > 0 && m_seat == 0 ? 1 : 1000);
            const int winner = AgreeOnTheWinner();
            GoHome();
            // The comparisons add 1 or 0. A winner of -1 equals neither seat, so after a draw both
            // counts must be what they were.
            Require(Me().Won() == wonBefore + (winner == m_seat) && Me().Lost() == lostBefore + (winner == m_otherSeat),
                    "the server has the same winner");
            Step("home");
        }
    }

private:
    static PlayerData& Me() { return PlayerManager::Player(); }

    // --- One founds a guild, and the other finds it

    static SocialDataStore& Guilds() { return *SocialDataStore::Instance(); }
    static const GuildPtr& Guild() { return Guilds().CurrentGuild(); }
    void OpenGuildsPage() {
        Tap("SocialNavButton");
        Await("the guilds", [] { return Guilds().PlayerGuildState() == PlayerGuildState::NotInGuild; });
    }
    static SteadyClock::rep Now() { return SteadyClock::now().time_since_epoch().count(); }
    void Do(const std::string& button) {
        Tap(button);
        // Stamped once the tap is done, so that the other's AwaitDeed can tell how long the effect
        // took to reach it.
        m_mine.lastDeed = Now();
    }
    void AwaitDeed(const std::string& what, const std::function<bool()>& isDone) {
        Await(what, isDone, c_patience);
        // One seat's clock is subtracted from the other's stamp, which has meaning only while both
        // read the same steady clock, as on one machine.
        const std::chrono::duration<double> passed = SteadyClock::duration(Now() - m_others.lastDeed);
        std::printf("%s sees %s after %.2f s\n", c_names[m_seat], what.c_str(), passed.count());
    }

    void LeadAGuild() {
        OpenGuildsPage();
        Tap("Guildless/Found");
        Tap("DLG_ConfigureGuild/Name/Field");
        Type("Night Owls");
        Tap("DLG_ConfigureGuild/Info/Field");
        Type("We hoot.");
        Tap("DLG_ConfigureGuild/Found");
        Await("the guild", [] { return Guild() != nullptr; });
        // The follower searches only after this meeting, when the guild exists to be found.
        AwaitTheOther();
        AwaitDeed("a new member", [] { return Guild()->MemberCount() == 2; });
        Step("guild");

        // The wait above has just seen two members, so index 1 exists. The pointer is kept because
        // the kick further down needs the same member's id.
        const SocialPlayerPtr member = Guild()->GetMember(1);
        SocialScreen::ShowGuildMemberProfile(member->PlayerId());
        Tap("DLG_RemotePlayerProfile/ChangeRole");
        Tap("DLG_PlayerRank/Officer");
        Do("DLG_PlayerRank/Save");
        AwaitTheOther();
        Tap("Actions/Edit");
        Tap("DLG_ConfigureGuild/Private");
        Do("DLG_ConfigureGuild/Save");
        AwaitTheOther();
        SocialScreen::ShowGuildMemberProfile(member->PlayerId());
        AwaitInReach("DLG_RemotePlayerProfile/Kick");
        Step("officer");
        Tap("DLG_RemotePlayerProfile/Kick");
        Do("DLG_General/Second");
        AwaitTheOther();
        Await("an empty place", [] { return Guild()->MemberCount() == 1; });
        GoHome();
    }

    void FollowALeader() {
        OpenGuildsPage();
        AwaitTheOther();
        Tap("Guildless/Search");
        Type("owl");
        Press(engine::Key::Enter);
        // Exactly one hit is wanted. The size is checked first, so an empty result never reaches
        // found[0].
        const auto isFound = [] {
            const auto found = Guilds().GetSortedListOfKnownGuilds(GuildSource::SearchResults);
            return found.size() == 1 && found[0]->GuildDisplayName() == "Night Owls";
        };
        Await("the other's guild", isFound, c_patience);
        Tap("Guilds/Guild");
        Do("DLG_JoinGuild/Join");
        Await("the guild", [] { return Guild() != nullptr; });
        AwaitDeed("a promotion", [] { return Guilds().GetLocalPlayerGuildRole() == GuildRole::Officer; });
        AwaitTheOther();
        // Guild() can be dereferenced here because the leader kicks only after the next meeting.
        // From then on it may become null, which is what the wait after that looks for.
        AwaitDeed("an edit", [] { return Guild()->IsPrivate(); });
        AwaitTheOther();
        AwaitDeed("the end", [] { return !Guild(); });
        AwaitTheOther();
        GoHome();
    }

    // --- A battle

    // Each watches for the other's while it sends its own.
    void ExchangeEmotes() {
        // Each seat picks the entry with its own seat number, so seat 0 looks for the emote at
        // index 1 of the other player's list, and seat 1 for the one at index 0.
        const std::string expected = SidePlayer(false)->Emotes().at(m_otherSeat).emoteId;
        bool hasSeenIt = false;
        const auto frame = runFrame;
        // The bubble may come and go while this seat is still busy with its own picker, so every
        // frame is watched and a sighting is kept. The wrapper calls the saved copy, since calling
        // runFrame would recurse. It refers to locals of this method and must be taken out again
        // before the return.
        runFrame = [&](double seconds) {
            frame(seconds);
            const engine::SceneObject* const bubble = Find("BubbleRemote");
            hasSeenIt |= bubble && bubble->GetComponent<HUDEmoteActive>()->EmoteId() == expected;
        };
        AwaitTheOther();
        Tap("Picker/Toggle");
        const engine::Ref<engine::SceneObject> entries = &AwaitInReach("Picker/Entries");
        // A drag that ends where it began presses and releases on the entry.
        Drag(MiddleOf(entries->Child(m_seat)), MiddleOf(entries->Child(m_seat)));
        Await("the other's emote", [&] { return hasSeenIt; });
        runFrame = frame;
    }

    int AgreeOnTheWinner() {  // a seat, or -1
        const bool crownsMe = Find("Results/LocalWinner"), crownsTheOther = Find("Results/RemoteWinner");
        // Two crowns or none count as a draw.
        const int winner = crownsMe == crownsTheOther ? -1 : crownsMe ? m_seat : m_otherSeat;
        Require(Exchange(winner) == winner, "both see the same winner");
        const int own = Match().GetVictoryPointsForPlayer(*SidePlayer(true));
        const int others = Match().GetVictoryPointsForPlayer(*SidePlayer(false));
        // The scores are compared crosswise: 3 : 1 on one side has to be 1 : 3 on the other.
        Require(Exchange(own) == others, "both see the same score");
        std::printf("%s sees %d : %d\n", c_names[m_seat], own, others);
        return winner;
    }
};

}  // namespace

int main() {
    return SpendAnEvening<Rival>();
}
