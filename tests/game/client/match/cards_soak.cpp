// cards_soak [MATCHES [PROCESSES [SEED]]]: what each card is worth. Computer players fight with random decks, each two
// of them twice with the sides swapped. Tells by how many points of winning chance a card is better than the average
// one, with the error, how often it is played when drawn and how long it waits; then what one level is worth, and how
// often decks of other kinds beat the usual one. Fails on an error in the log; with enough matches also on a must-have,
// a card that nobody would take, a level that decides too much or nothing, and a kind of deck that is too good or too
// bad. What there is to tune: content/resources/units/definitions, content/server/properties.
#include <sys/wait.h>
#include <unistd.h>

#include <climits>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <thread>

#include "engine/base/log.h"
#include "engine/engine.h"
#include "game/appflow/offline/offline_match.h"
#include "game/client/game_types.h"
#include "game/core/utilities/common_extension_methods.h"
#include "game/core/utilities/presentation_random.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_messages.h"
#include "game/match/players/player_deck.h"
#include "game/player/catalogue/unit_catalogue.h"

namespace {

struct DeckKind {
    const char* name;
    int heroes, troops, spells;
};
constexpr DeckKind c_usualDeck = {"a hero, five troops, a spell", 1, 5, 1};
constexpr DeckKind c_otherDecks[] = {{"seven heroes", 7, 0, 0},
                                     {"four heroes, three troops", 4, 3, 0},
                                     {"seven troops", 0, 7, 0},
                                     {"two heroes, four troops, a spell", 2, 4, 1},
                                     {"a hero, three troops, three spells", 1, 3, 3}};

struct Pairing {
    std::array<DeckData, 2> decks;
    bool measuresLevel = false;      // the same deck twice, the first time a level higher
    const DeckKind* kind = nullptr;  // the first deck's, when it fights the usual one
};

DeckData OneLevelHigher(const DeckData& deck) {
    DeckData higher;
    higher.SetGeneral(deck.GeneralUnitId(), 2, false);
    for (const std::string& card : deck.UnitIds()) higher.AddUnit(card, 2, -1, false);
    return higher;
}

DeckData DrawDeck(const DeckKind& kind) {
    std::vector<std::string> generals, heroes, troops, spells;
    for (const UnitDefinition& unit : UnitCatalogue::Current().Definitions()) {
        if (!unit.IsGeneral() && !unit.PlayerSpawnableDef()) continue;
        (unit.IsGeneral() ? generals
         : unit.IsHero()  ? heroes
         : unit.IsSpell() ? spells
                          : troops)
            .push_back(unit.UnitId());
    }
    std::vector<std::string> deck;
    const auto draw = [&](std::vector<std::string>& cards, int count) {
        for (int drawn = 0; drawn < count; ++drawn) {
            const auto card = cards.begin() + QM::PresentationRandom().Range(0, static_cast<int>(cards.size()));
            deck.push_back(*card);
            cards.erase(card);
        }
    };
    draw(heroes, kind.heroes);
    draw(troops, kind.troops);
    draw(spells, kind.spells);
    return DeckData(QM::CommonExtensionMethods::Random(generals), deck);
}

// Besides `count` of random decks, some for each kind.
std::vector<Pairing> DrawPairings(int count, int seed) {
    constexpr int c_oneForLevels = 5;  // of so many
    constexpr int c_oneForEachKind = 16;
    QM::PresentationRandom().Seed(static_cast<std::uint32_t>(seed));
    std::vector<Pairing> pairings;
    for (int i = 0; i < count; ++i) {
        const DeckData deck = DeckData::ConstructRandomDeck();
        if (i % c_oneForLevels == 0) {
            pairings.push_back({{OneLevelHigher(deck), deck}, true});
        } else {
            pairings.push_back({{DeckData::ConstructRandomDeck(), deck}});
        }
    }
    for (const DeckKind& kind : c_otherDecks) {
        for (int i = 0; i < count / c_oneForEachKind; ++i) {
            pairings.push_back({.decks = {DrawDeck(kind), DrawDeck(c_usualDeck)}, .kind = &kind});
        }
    }
    return pairings;
}

// --- Matches

// How a side used one of its cards.
struct Use {
    int plays = 0;
    int framesInHand = 0;
    bool isInHand = false;
};
using Uses = std::array<Use, DeckData::c_maxUnits>;  // in the deck's order

// What a process tells of a match.
struct Outcome {
    std::size_t pairing = 0;
    double points = 0;          // of the pairing's first deck: 50 won, -50 lost
    std::array<Uses, 2> decks;  // of the pairing
};
static_assert(sizeof(Outcome) <= PIPE_BUF, "goes through the pipe in one piece");

class Watcher : public engine::Object {
public:
    explicit Watcher(const std::array<DeckData, 2>& sides) : m_sides(sides) {
        QM::Messaging::AddListener(Messages::OnPlayCard, this, &Watcher::OnPlayCard);
    }
    void Look() {
        if (!GameManager::Instance()->IsInGameplayState()) return;
        for (const Player* player : GameManager::Instance()->GetPlayers()) {
            for (Use& use : uses[static_cast<std::size_t>(player->PlayerIdx())]) use.isInHand = false;
            for (const auto& slot : player->Deck()->Hand()) {
                Use* const use = UseOf(*slot);
                if (!use) continue;
                use->isInHand = true;
                ++use->framesInHand;
            }
        }
    }
    std::array<Uses, 2> uses;

private:
    void OnPlayCard(PlayerDeck::CardSlot* slot) {
        if (Use* const use = UseOf(*slot)) ++use->plays;
    }
    Use* UseOf(const PlayerDeck::CardSlot& slot) {
        if (slot.IsEmpty() || slot.IsHeroAbility() || slot.IsBonusCardSlot()) return nullptr;
        const auto side = static_cast<std::size_t>(slot.Deck().Player()->PlayerIdx());
        const int card = m_sides[side].GetIndexOfUnit(slot.GetUnitDefinition()->UnitId());
        return card < 0 ? nullptr : &uses[side][static_cast<std::size_t>(card)];
    }
    const std::array<DeckData, 2>& m_sides;
};

Outcome Play(const Pairing& pairing, int seed, bool swapped) {
    std::array<DeckData, 2> sides = pairing.decks;
    if (swapped) std::swap(sides[0], sides[1]);
    OfflineMatch match({.seed = seed, .decks = sides});
    Watcher watcher(sides);
    while (match.RunFrame(OfflineMatch::c_frameSeconds)) watcher.Look();
    if (swapped) std::swap(watcher.uses[0], watcher.uses[1]);
    const int winner = match.GetResult().winnerIdx;
    return {.points = winner < 0 ? 0.0 : winner == (swapped ? 1 : 0) ? 50.0 : -50.0, .decks = watcher.uses};
}

// Every so many-th pairing. False after an error.
bool PlayShare(const std::vector<Pairing>& pairings, int first, int processes, int seed, int pipe) {
    bool succeeded = true;
    engine::SetLogSink([&](engine::LogLevel level, std::string_view line) {
        if (level != engine::LogLevel::Error) return;
        succeeded = false;
        std::fprintf(stderr, "%s\n", std::string(line).c_str());
    });
    for (int i = first; i < std::ssize(pairings); i += processes) {
        const auto pairing = static_cast<std::size_t>(i);
        for (const bool swapped : {false, true}) {
            Outcome outcome = Play(pairings[pairing], seed + i, swapped);
            outcome.pairing = pairing;
            succeeded &= write(pipe, &outcome, sizeof(outcome)) == sizeof(outcome);
        }
    }
    return succeeded;
}

std::vector<Outcome> PlayAll(const std::vector<Pairing>& pairings, int processes, int seed) {
    int ends[2];
    if (pipe(ends) != 0) throw engine::Error("no pipe");
    for (int i = 0; i < processes; ++i) {
        if (fork() != 0) continue;
        close(ends[0]);
        _exit(PlayShare(pairings, i, processes, seed, ends[1]) ? 0 : 1);
    }
    close(ends[1]);
    std::vector<Outcome> outcomes;
    for (Outcome next; read(ends[0], &next, sizeof(next)) == sizeof(next);) outcomes.push_back(next);
    close(ends[0]);
    for (int status = 0; wait(&status) > 0;) {
        if (status != 0) throw engine::Error("a match failed");
    }
    return outcomes;
}

// --- What they say

struct Card {
    const UnitDefinition* unit;
    // Which, and whose it was: 1 the first deck's, -1 the other's.
    std::vector<std::pair<std::size_t, int>> pairings = {};
    double points = 0;
    double error = 0;
    int draws = 0, plays = 0, framesInHand = 0;
};

class Verdict {
public:
    explicit Verdict(const std::vector<Pairing>& pairings) : m_unexplained(pairings.size()) {
        for (const UnitDefinition& unit : UnitCatalogue::Current().Definitions()) {
            if (unit.IsGeneral() || unit.PlayerSpawnableDef()) m_cards.push_back({&unit});
        }
        for (std::size_t i = 0; i < pairings.size(); ++i) {
            if (pairings[i].measuresLevel || pairings[i].kind) continue;
            for (Card& card : m_cards) {
                const auto has = [&](int deck) {
                    return pairings[i].decks[deck].IsCardEquipped(card.unit->UnitId()) ? 1 : 0;
                };
                if (const int side = has(0) - has(1); side != 0) card.pairings.emplace_back(i, side);
            }
        }
    }

    void Count(const Pairing& pairing, const Outcome& outcome) {
        if (pairing.measuresLevel) {
            ++m_levelMatches;
            m_levelPoints += outcome.points;
            return;
        }
        if (pairing.kind) {
            Record& record = m_kinds[pairing.kind];
            ++record.matches;
            record.points += outcome.points;
            return;
        }
        m_unexplained[outcome.pairing] += outcome.points / 2;
        for (std::size_t deck = 0; deck < 2; ++deck) {
            const std::vector<std::string> ids = pairing.decks[deck].UnitIds();
            for (std::size_t i = 0; i < ids.size(); ++i) {
                const Use& use = outcome.decks[deck][i];
                Card& card = *std::ranges::find(m_cards, ids[i], [](const Card& c) { return c.unit->UnitId(); });
                card.plays += use.plays;
                card.draws += use.plays + (use.isInHand ? 1 : 0);
                card.framesInHand += use.framesInHand;
            }
        }
    }

    // Returns the number of faults.
    int Tell(bool judges) {
        Explain();
        const auto generals =
            std::ranges::stable_partition(m_cards, [](const Card& c) { return !c.unit->IsGeneral(); });
        int faults = TellCards({m_cards.begin(), generals.begin()}, judges ? c_mostOfCards : HUGE_VAL);
        std::printf("\n");
        faults += TellCards(generals, judges ? c_mostOfGenerals : HUGE_VAL);
        faults += TellKinds(judges);
        if (m_levelMatches == 0) return faults;
        const double percent = 50 + m_levelPoints / m_levelMatches;
        const double error = 50 / std::sqrt(m_levelMatches);
        const bool isFair = IsWithin(c_leastOfLevel, c_mostOfLevel, percent, error);
        std::printf("\na deck one level higher wins %.0f %% (+-%.0f)%s\n", percent, error,
                    judges && !isFair ? "  that is not fair" : "");
        return faults + (judges && !isFair ? 1 : 0);
    }

private:
    static constexpr double c_mostOfCards = 12, c_mostOfGenerals = 3, c_leastOfLevel = 60, c_mostOfLevel = 68,
                            c_leastOfKind = 35, c_mostOfKind = 62;
    struct Record {
        int matches = 0;
        double points = 0;
    };

    // Of so many cards, some always lie more than one standard error off by luck alone.
    static bool IsWithin(double least, double most, double measured, double error) {
        return measured + 2 * error >= least && measured - 2 * error <= most;
    }

    int TellKinds(bool judges) const {
        int faults = 0;
        std::printf("\nagainst %s\n", c_usualDeck.name);
        for (const DeckKind& kind : c_otherDecks) {
            const auto found = m_kinds.find(&kind);
            if (found == m_kinds.end()) continue;
            const double percent = 50 + found->second.points / found->second.matches;
            const double error = 50 / std::sqrt(found->second.matches);
            const bool isFair = IsWithin(c_leastOfKind, c_mostOfKind, percent, error);
            faults += judges && !isFair ? 1 : 0;
            std::printf("%-34s wins %.0f %% (+-%.0f)%s\n", kind.name, percent, error,
                        judges && !isFair ? "  that is not fair" : "");
        }
        return faults;
    }

    // Least squares: each card in turn explains what the others leave.
    void Explain() {
        constexpr int c_rounds = 50;
        for (int round = 0; round < c_rounds; ++round) {
            for (Card& card : m_cards) {
                double sum = 0, squares = 0;
                for (const auto& [pairing, side] : card.pairings) sum += side * m_unexplained[pairing];
                const double count = std::max(static_cast<double>(card.pairings.size()), 1.0);
                card.points += sum / count;
                for (const auto& [pairing, side] : card.pairings) {
                    m_unexplained[pairing] -= side * sum / count;
                    squares += m_unexplained[pairing] * m_unexplained[pairing];
                }
                card.error = std::sqrt(squares) / count;
            }
        }
    }

    // The average of all comes to 0. Spells may be weak: the computer makes little of them.
    static int TellCards(std::span<Card> cards, double most) {
        double sum = 0;
        for (const Card& card : cards) sum += card.points;
        for (Card& card : cards) card.points -= sum / static_cast<double>(cards.size());
        std::ranges::sort(cards, std::greater(), &Card::points);
        int faults = 0;
        for (const Card& card : cards) {
            const bool isFair = card.unit->IsSpell() || IsWithin(-most, most, card.points, card.error);
            faults += isFair ? 0 : 1;
            std::printf("%-20s %+5.1f +-%.1f", card.unit->UnitId().c_str(), card.points, card.error);
            if (card.plays > 0) {
                std::printf("  played %3d %%, waits %4.1f s", card.plays * 100 / card.draws,
                            static_cast<double>(card.framesInHand) / card.plays / LockstepManager::c_fps);
            }
            std::printf("%s\n", isFair ? "" : "  that is not fair");
        }
        return faults;
    }

    std::vector<Card> m_cards;
    std::vector<double> m_unexplained;  // points of each pairing's first deck that no card explains yet
    double m_levelPoints = 0;
    int m_levelMatches = 0;
    std::map<const DeckKind*, Record> m_kinds;
};

}  // namespace

int main(int argc, char** argv) {
    constexpr int c_enoughToJudge = 2000;
    const int matches = std::max(argc > 1 ? std::atoi(argv[1]) : 4000, 2);
    const int processes = std::max(argc > 2 ? std::atoi(argv[2]) : int(std::thread::hardware_concurrency()), 1);
    const int seed = argc > 3 ? std::atoi(argv[3]) : 1;
    RegisterGameTypes();
    engine::Content::Open();
    UnitCatalogue::CurrentOrLocal();
    const std::vector<Pairing> pairings = DrawPairings(matches / 2, seed);
    Verdict verdict(pairings);
    for (const Outcome& outcome : PlayAll(pairings, processes, seed)) verdict.Count(pairings[outcome.pairing], outcome);
    return verdict.Tell(matches >= c_enoughToJudge) == 0 ? 0 : 1;
}
