// match_soak [ROUNDS [FIRST]]: in each round every deck meets every deck from both sides, and each match is replayed.
// Fails on a replay that parts from its match, an error in the log or a match without end; with enough rounds also on a
// card or an ability that the computer never uses, a deck that is too strong or too weak, and a side that wins by where
// it stands. Each deck also plays one match a round with the whole presentation (arena, HUD, effects, sound and
// results), from either side in turn, which is replayed without it; one replay a round is watched too.
#include <cstdio>
#include <cstdlib>
#include <map>

#include "engine/base/log.h"
#include "engine/engine.h"
#include "game/appflow/offline/offline_match.h"
#include "game/battleview/effects/pooled_vfx.h"
#include "game/client/game_types.h"
#include "game/client/offline_sound.h"
#include "game/match/flow/match_messages.h"
#include "game/match/players/player_deck.h"
#include "game/player/catalogue/unit_catalogue.h"
#include "game/sim/replay/replay.h"
#include "game/units/kinds/hero_unit.h"
#include "tests/game/battleview/hud/played_battle.h"

namespace {

int s_faults = 0;

void Fault(const std::string& what) {
    ++s_faults;
    std::printf("%s\n", what.c_str());
}

// How often the computer plays each card and uses each ability.
class Uses : public engine::Object {
public:
    void Expect(const DeckData& deck) {
        m_abilities.try_emplace(deck.GeneralUnitId());
        for (const std::string& card : deck.UnitIds()) {
            m_cards.try_emplace(card);
            if (UnitCatalogue::CurrentOrLocal().Find(card)->IsHero()) m_abilities.try_emplace(card);
        }
    }
    void Listen() {
        QM::Messaging::AddListener(Messages::OnPlayCard, this, &Uses::OnPlayCard);
        QM::Messaging::AddListener(Messages::OnAbilityStart, this, &Uses::OnAbilityStart);
    }
    void Tell(bool judges) const {
        for (const auto& [what, counts] : {std::pair("played", &m_cards), std::pair("ability used", &m_abilities)}) {
            std::printf("%s:", what);
            for (const auto& [card, count] : *counts) std::printf(" %s %d", card.c_str(), count);
            std::printf("\n");
            for (const auto& [card, count] : *counts) {
                if (judges && count == 0) Fault(card + ": never " + what);
            }
        }
    }

private:
    void OnPlayCard(PlayerDeck::CardSlot* slot) {
        if (slot->GetUnitDefinition() && !slot->IsHeroAbility()) ++m_cards[slot->GetUnitDefinition()->UnitId()];
    }
    void OnAbilityStart(const UnitDefinition* user) { ++m_abilities[user->UnitId()]; }

    std::map<std::string, int> m_cards;
    std::map<std::string, int> m_abilities;
};

struct Score {
    int won = 0, lost = 0;
    void Count(bool wins) { ++(wins ? won : lost); }
    int Percent() const { return won + lost == 0 ? 50 : won * 100 / (won + lost); }
};

class Tournament {
public:
    Tournament() {
        engine::Content::Open();
        for (const std::string& path : engine::Content::Paths("resources/decks")) {
            const std::string name = path.substr(path.rfind('/') + 1);
            m_decks.emplace(name, *OfflineMatch::LoadDeck(name));
        }
        for (const auto& [name, deck] : m_decks) m_uses.Expect(deck);
    }

    void PlayRound(int round) {
        int seed = round * 1000;
        int watched = 0;
        for (const auto& [nearDeck, cards] : m_decks) {
            for (const auto& [farDeck, others] : m_decks) {
                const std::string name = "--seed " + std::to_string(++seed) + " --decks " + nearDeck + "," + farDeck;
                const int faultsBefore = s_faults;
                try {
                    Play(seed, nearDeck, farDeck);
                    if (nearDeck == farDeck) PlayWatched(seed, nearDeck, (round + watched++) % 2);
                } catch (const std::exception& error) {
                    Fault(error.what());
                }
                if (s_faults > faultsBefore) std::printf("  in: corvane match %s\n", name.c_str());
            }
        }
    }

    void Tell(int rounds) const {
        constexpr int c_enoughForCards = 3, c_enoughForDecks = 8, c_enoughForSides = 12;
        m_uses.Tell(rounds >= c_enoughForCards);
        for (const auto& [deck, score] : m_scores) {
            std::printf("deck %s won %d and lost %d: %d %%\n", deck.c_str(), score.won, score.lost, score.Percent());
            if (rounds >= c_enoughForDecks && std::abs(score.Percent() - 50) > 25) Fault("  that is not fair");
        }
        std::printf("between equal decks the near side won %d, the far side %d\n", m_nearSide.won, m_nearSide.lost);
        if (rounds >= c_enoughForSides && std::abs(m_nearSide.Percent() - 50) > 15) Fault("one side wins too often");
        for (const auto& [ending, count] : m_endings) std::printf("%s: %d\n", ending.c_str(), count);
    }

private:
    void Play(int seed, const std::string& nearDeck, const std::string& farDeck) {
        const OfflineMatch::Result match = [&] {
            OfflineMatch played({seed, {m_decks.at(nearDeck), m_decks.at(farDeck)}});
            m_uses.Listen();
            return played.Run();
        }();
        ++m_endings[EndingOf(match)];
        if (match.winnerIdx >= 0 && nearDeck == farDeck) {
            m_nearSide.Count(match.winnerIdx == 0);
        } else if (match.winnerIdx >= 0) {
            m_scores[nearDeck].Count(match.winnerIdx == 0);
            m_scores[farDeck].Count(match.winnerIdx == 1);
        }
        Replay(match);
    }

    void PlayWatched(int seed, const std::string& deck, int viewerIdx) {
        const OfflineMatch::Result match = [&] {
            OfflineMatch played({.seed = seed, .decks = {m_decks.at(deck), m_decks.at(deck)}, .viewerIdx = viewerIdx});
            return Watch(played);
        }();
        Replay(match);
        if (m_watched++ % (m_decks.size() + 1) != 0) return;  // another deck in each round
        OfflineMatch again(std::make_shared<GameReplay>(match.recording));
        ExpectSame(match, Watch(again));
    }

    // As a player sees it, up to a tap on "continue".
    static OfflineMatch::Result Watch(OfflineMatch& match) {
        constexpr int c_mostFrames = 5 * 60 * LockstepManager::c_fps;
        match.ShowArena();
        match.ShowHUD();
        engine::InputSource::SetTouchSupported(true);
        LoadOfflineMatchSound([] { engine::Loop::RunFrame(OfflineMatch::c_frameSeconds); });
        const auto runFrame = [&] { return match.RunFrame(OfflineMatch::c_frameSeconds); };
        for (int frame = 1; runFrame(); ++frame) {
            if (frame > c_mostFrames) throw engine::Error("the watched match doesn't end");
            if (frame % LockstepManager::c_fps != 0) continue;
            if (const std::string name = FirstObjectNowhere(); !name.empty()) throw engine::Error(name + " is nowhere");
            const engine::SceneObject* const button =
                GameManager::Instance()->IsInResultsState() ? engine::Scenes::FindObject("Continue") : nullptr;
            if (button) TapOn(*button, runFrame);
        }
        for (const PooledVFX* effect : engine::Scenes::FindAll<PooledVFX>())
            Fault(effect->Name() + " is not in its pool");
        return match.GetResult();
    }

    static void Replay(const OfflineMatch::Result& match) {
        ExpectSame(match, OfflineMatch(std::make_shared<GameReplay>(match.recording)).Run());
    }

    static void ExpectSame(const OfflineMatch::Result& match, const OfflineMatch::Result& again) {
        if (!again.divergence.empty()) return Fault(again.divergence);
        if (again.stateHash != match.stateHash) Fault("the replay ends in another state");
    }

    static const char* EndingOf(const OfflineMatch::Result& match) {
        constexpr int c_byGeneral = 3;  // both wounds and the tower that falls with its general
        if (match.winnerIdx < 0) return "drawn";
        if (match.victoryPoints[match.winnerIdx] == c_byGeneral) return "ended by a general's death";
        return match.overtime ? "ended in overtime" : "ended by time";
    }

    std::map<std::string, DeckData> m_decks;
    std::map<std::string, Score> m_scores;
    Score m_nearSide;
    std::map<std::string, int> m_endings;
    Uses m_uses;
    std::size_t m_watched = 0;
};

}  // namespace

int main(int argc, char** argv) {
    const int rounds = argc > 1 ? std::atoi(argv[1]) : 1;
    const int first = argc > 2 ? std::atoi(argv[2]) : 0;
    RegisterGameTypes();
    engine::SetLogSink([](engine::LogLevel level, std::string_view line) {
        if (level == engine::LogLevel::Error) Fault("error in the log: " + std::string(line));
    });
    Tournament tournament;
    for (int round = first; round < first + rounds; ++round) tournament.PlayRound(round);
    tournament.Tell(rounds);
    return s_faults == 0 ? 0 : 1;
}
