/*
 * Plays cards, spells and generals' abilities in a small real match and checks that each has its
 * effect and that a second run gives the same frame hashes. A table row names a deck, a card and a
 * scene; the test builds a fresh CardField from it, which loads both decks, spawns the starting
 * units and then records a hash for each simulated frame. The scene places units, plays the card
 * or uses an ability, and runs frames until a condition holds or a limit is reached. The field
 * must be destroyed before the process is reset for the next run. A last test asks the unit loader
 * which decks it accepts.
 */
#include <gtest/gtest.h>

#include "game/core/data_file.h"
#include "game/match/game_manager.h"
#include "game/match/match_types.h"
#include "game/match/player_deck.h"
#include "game/match/spawn_point.h"
#include "game/match/unit_loader.h"
#include "game/units/bullet_manager.h"
#include "game/units/move_component_charge.h"
#include "game/units/projectile_unit.h"
#include "game/units/status_effects.h"
#include "tests/game/units/test_battle.h"

namespace {

// Where a test wants one of the match's first units.
class ChosenSpawnPoint : public SpawnPoint {
public:
    static void Describe(engine::TypeBuilder<ChosenSpawnPoint>& type) { type.Class<SpawnPoint>("ChosenSpawnPoint"); }
    // Writes the base class's fields, so it has to run before the point is handed to
    // SpawnStartingUnits; PointFor does both steps in that order.
    void Choose(const std::string& unitId, int playerIdx) {
        m_unitId = unitId;
        m_playerIndex = playerIdx;
    }
};

// Two players with decks of the project on flat ground. Cards cost nothing; the generals stand far off to the right.
class CardField : public TestMatch, public BattleHost {
public:
    // ownDeck is for player 0, while player 1 holds deck "3" in every scene. Both hosts are set
    // before the ground exists, so GetEnvGrid answers null until m_field is assigned.
    explicit CardField(const std::string& ownDeck) : TestMatch(c_halfField) {
        RegisterMatchTypes();
        engine::Content::Open();
        GameManager::Instance();
        MatchHost::Set(this);
        BattleHost::Set(this);
        m_statusEffects = dynamic_cast<StatusEffectCollection*>(engine::Content::Load("match/status_effects"));

        // The object stays inactive until Cover has given the field its extent, so whatever
        // activation sets off finds it complete.
        engine::SceneObject& ground = engine::SceneObject::New("ground");
        ground.SetActive(false);
        m_field = &ground.AddComponent<TestField>().Cover(c_halfField);
        ground.SetActive(true);
        Start();
        Prepare({ownDeck, "3"});
    }
    ~CardField() override { BattleHost::Set(nullptr); }

    // Whole numbers keep a place exact in fixed point, which the comparison of hashes between two
    // runs relies on. The height is zero.
    static FixedVec3 At(int x, int z) { return {Fixed::CreateFromInt(x), Fixed(), Fixed::CreateFromInt(z)}; }

    // Plays the card as a player does, and answers its unit once it stands.
    LockstepEntity& Play(const std::string& card, int x, int z) {
        // A card that isn't in the deck throws in ActionFor; one whose action doesn't spawn
        // anything throws std::bad_cast here.
        auto& action = dynamic_cast<LockstepAction_Spawn&>(ActionFor(card));
        action.QueueCommand(At(x, z));
        // The command is only queued, so frames must pass before there is a spawned unit to read.
        // The next line counts on nine being enough.
        RunRecorded(9);
        return *action.SpawnedUnit().Get();
    }
    // For cards whose entity is a unit. The spells and uSquad go through Play instead, and their
    // scenes look at the effect rather than at the entity.
    UnitBase& PlayUnit(const std::string& card, int x, int z) { return *Play(card, x, z).AsUnit(); }
    // Only queues the command and runs no frame, so the effect shows up in the Until that follows.
    static void UseAbility(LockstepEntity& user, int x, int z) {
        user.Actions()->FindAction(NetMessageLockstepCommand::HeroAbilityActionId)->QueueCommand(At(x, z));
    }
    // Goes through the loader and not through a card, so the unit needs no action in player 0's
    // deck.
    UnitBase& Friend(const std::string& unitId, int x, int z) { return Place(0, unitId, x, z); }
    UnitBase& Foe(int x, int z) { return Place(1, "uFootman", x, z); }
    UnitBase& General() { return *sides[0]->GetGeneralUnit(); }

    // Runs a frame before each look, so the condition is never tested on the state as it was at
    // the call. It stops in the first frame that satisfies it, and a following Until continues
    // from there; chained with &&, two calls therefore check an order of events. It answers false
    // after the given number of frames.
    bool Until(const std::function<bool()>& happened, int frames = 400) {
        for (int i = 0; i < frames; ++i) {
            RunRecorded(1);
            if (happened()) return true;
        }
        return false;
    }
    // Counts both sides together, so a scene that asks for an exact number must keep that unit
    // away from the opponent's side.
    int Count(const std::string& unitId) {
        return static_cast<int>(std::ranges::count_if(
            Entities().GetEntities(), [&](const LockstepEntity* entity) { return entity->UnitId() == unitId; }));
    }

    EnvGrid* GetEnvGrid() const override { return m_field; }
    StatusEffectCollection* GetStatusEffectCollection() const override { return m_statusEffects; }

    std::unique_ptr<UnitLoader> loader;
    // Indexed by player: 0 plays the cards, 1 is the opponent. The peer ids given to the loader
    // are one higher.
    Player* sides[2] = {};
    // One entry per frame run through RunRecorded: a Play followed by an Until that succeeds in
    // its 20th frame leaves 9 + 20 = 29.
    std::vector<std::int32_t> hashes;

private:
    static constexpr int c_halfField = 24;

    // Builds the message of an online game by hand and lets the loader prepare from it. The
    // general's id can be asked for only after InitOnlineGame has read the decks. This must stay a
    // function returning void, because ASSERT_TRUE leaves it with a plain return and so can't
    // stand in the constructor.
    void Prepare(const std::array<std::string, 2>& decks) {
        loader = UnitLoader::Create();
        const auto list = std::make_shared<QM::DataList>();
        players.clear();
        for (int i = 0; i < 2; ++i) {
            sides[i] = &engine::SceneObject::New("player").AddComponent<Player>();
            // Player 0 is peer 1 and player 1 is peer 2; the participant below and GetDeckData
            // further down must use the same numbers.
            sides[i]->Init(i, i + 1, EntityFactionSet::FactionFromPlayerIndex(i), nullptr, i == 0);
            players.push_back(sides[i]);
            QM::QMDataObject participant("peerId", std::int64_t{i + 1});
            participant.SetValue("deck", DeckNamed(decks[i]));
            list->push_back(std::make_shared<QM::DataMap>(participant));
        }
        QM::QMDataObject participants("players", list);
        ASSERT_TRUE(loader->InitOnlineGame(participants));
        loader->BeginLoadingUnits();

        // Side 0 gets the negative z and side 1 the positive: decks at -22 and 22 in the middle,
        // generals at x 20 with z -20 and 20, all within the half size of 24.
        std::vector<SpawnPoint*> points{&PointFor("logicBulletManager", 0, {})};
        for (int i = 0; i < 2; ++i) points.push_back(&PointFor("playerDeck", i, {0, 0, i == 0 ? -22.0f : 22.0f}));
        for (int i = 0; i < 2; ++i) {
            const std::string general = loader->GetDeckData(i + 1)->GeneralUnitId();
            points.push_back(&PointFor(general, i, {20, 0, i == 0 ? -20.0f : 20.0f}));
        }
        loader->SpawnStartingUnits(points);
        for (Player* player : sides) player->Deck()->ResourceBar()->SetNoResourceCost(true);
    }
    // One of the project's, or that general with the tutorial's hero.
    static QM::DataValue DeckNamed(const std::string& name) {
        // A name without a file is taken as a general's unit id: "generalVesperine" becomes a deck
        // of that general and one hero. A mistyped deck name therefore doesn't fail here but turns
        // into an unknown general.
        if (const auto* file = engine::Resources::Load<QM::DataFile>("decks/" + name)) return file->data;
        return QM::Json::Deserialize(
            R"({"general": {"unitId": ")" + name + R"("}, "units": [{"unitId": "heroThaloqSkyweaver"}]})", true);
    }
    static SpawnPoint& PointFor(const std::string& unitId, int side, engine::Vec3 place) {
        engine::SceneObject& object = engine::SceneObject::New("spawn point");
        object.transform().SetPosition(place);
        // Half a turn about the vertical axis, so that the two sides look in opposite directions.
        if (side == 1) object.transform().SetRotation(engine::Quat::Euler({0, 180, 0}));
        auto& point = object.AddComponent<ChosenSpawnPoint>();
        point.Choose(unitId, side);
        return point;
    }

    LockstepAction& ActionFor(const std::string& card) {
        for (LockstepAction* action : sides[0]->Deck()->Actions()->ActionList()) {
            if (action->UnitId() == card) return *action;
        }
        throw engine::Error("the deck has no " + card);
    }
    // Answers the unit at once, without a frame, so a scene can hold a reference before it plays
    // its card. The unit may still be spawning, which is why several scenes wait for IsSpawning to
    // end.
    UnitBase& Place(int side, const std::string& unitId, int x, int z) {
        LockstepEntity* unit =
            loader->SpawnUnit(unitId, sides[side]->Deck(), At(x, z), EntitySpawnType::Default, -1, nullptr, nullptr);
        return *unit->AsUnit();
    }
    // Steps singly because a hash describes one frame; running them in one go would leave only the
    // last state to compare.
    void RunRecorded(int frames) {
        LockStepEntityHashBufferFast buffer;
        for (int i = 0; i < frames; ++i) {
            RunFrames(1);
            buffer.Capture(Entities(), Manager().CurrentFrame());
            hashes.push_back(buffer.FrameHash());
        }
    }

    TestField* m_field = nullptr;
    StatusEffectCollection* m_statusEffects = nullptr;
};

// In whole points: a unit that began with 300 and has 260 left gives 40. One that can no longer be
// attacked gives 0, so a scene must see the wounds while its foe is still alive.
int Wounds(const UnitBase& unit) {
    if (!unit.IsAttackable()) return 0;  // it has left
    return unit.Attackable()->m_initialHP.IntValue() - unit.Attackable()->m_currentHP.IntValue();
}
bool Has(UnitBase& unit, StatusEffectType effect) {
    const std::vector<StatusEffectType> effects = unit.GetStatusEffectManager()->GetCurrentStatusEffects();
    return std::ranges::find(effects, effect) != effects.end();
}
// Leaves out the height, so a flying unit directly above the place is at distance zero.
Fixed DistanceFrom(const UnitBase& unit, FixedVec3 place) {
    return (unit.Position.Current() - place).MagnitudeXZ();
}

// The scene is a plain function pointer, so its lambda can't capture anything and gets the field
// as an argument. That is also what allows the table to be constexpr.
struct Deed {
    const char* deck;
    // Also the name of the test case. In the rows for generals nothing is played; the card is the
    // general whose ability the scene uses.
    const char* card;
    bool (*happens)(CardField& field);  // what the card is there for
};

constexpr Deed c_deeds[] = {
    {"A", "uFootman",
     [](CardField& field) {
         UnitBase& foe = field.Foe(0, 2);
         field.PlayUnit("uFootman", 0, 0);
         // An exact number has to be there at the end of some frame: wounds going 0, 40, 80 pass
         // at the second value, while 0, 50 would run to the limit and fail.
         return field.Until([&] { return Wounds(foe) == 40; });
     }},
    {"A", "uLancer",
     [](CardField& field) {
         UnitBase& foe = field.Foe(0, 16);
         UnitBase& lancer = field.PlayUnit("uLancer", 0, -10);
         const auto* move = lancer.GetComponent<MoveComponentCharge>();
         // The lancer starts 26 away from its foe, which leaves room for a run-up, and the charge
         // must be seen before the wound.
         return field.Until([&] { return move->BT_IsCharging(); }) && field.Until([&] { return Wounds(foe) == 90; });
     }},
    {"A", "uArcher",
     [](CardField& field) {
         UnitBase& foe = field.Foe(0, 6);
         UnitBase& archer = field.PlayUnit("uArcher", 0, 0);
         // The arrow has to be seen in flight first. The wound then counts only while the archer
         // is still more than 3 away, so a blow at close range wouldn't pass.
         return field.Until([&] { return field.Count("pArrow") > 0; }) &&
                field.Until([&] { return Wounds(foe) == 35 && DistanceFrom(archer, foe.Position.Current()) > 3; });
     }},
    {"3", "uGunner",
     [](CardField& field) {
         UnitBase& foe = field.Foe(0, 6);
         field.PlayUnit("uGunner", 0, 0);
         return field.Until([&] { return Wounds(foe) == 24; });
     }},
    {"A", "uDrake",
     [](CardField& field) {
         UnitBase& foe = field.Foe(0, 3);
         UnitBase& drake = field.PlayUnit("uDrake", 0, 0);
         return field.Until([&] { return drake.Position.Current().y > Fixed(3); }) &&
                field.Until([&] { return Has(foe, StatusEffectType::Poison); }) &&
                field.Until([&] { return Wounds(foe) > 60; });
     }},
    {"B", "uMortar",
     [](CardField& field) {
         UnitBase& foe = field.Foe(0, 8);
         UnitBase& neighbour = field.Foe(1, 8);
         field.PlayUnit("uMortar", 0, 0);
         // Both foes stand 1 apart and must be wounded in the same frame in which the first is
         // knocked back, which shows that the shot covers an area.
         return field.Until([&] { return Wounds(foe) > 0 && Wounds(neighbour) > 0 && foe.IsKnockedBack(); });
     }},
    {"B", "uMedic",
     [](CardField& field) {
         UnitBase& wounded = field.Friend("uGunner", 2, 0);
         field.PlayUnit("uMedic", 0, 0);
         // Lowered only after the medic stands, so the nine frames of Play can't have healed any
         // of it. The scene passes once the health is back within 60 of its start.
         wounded.Attackable()->m_currentHP = Fixed(100);
         return field.Until([&] { return Wounds(wounded) <= 60; });
     }},
    {"3", "uBulwark",
     [](CardField& field) {
         UnitBase& foe = field.Foe(0, 2);
         UnitBase& next = field.Foe(0, 3);
         field.PlayUnit("uBulwark", 0, 0);
         // The last term is looked at once, in the frame in which the first foe is found wounded,
         // so the second must have been hit by then.
         return field.Until([&] { return foe.IsTaunted() && next.IsTaunted(); }) &&
                field.Until([&] { return Wounds(foe) > 0; }) && Wounds(next) > 0;
     }},
    {"B", "uSquad",
     [](CardField& field) {
         field.Play("uSquad", 0, 0);
         return field.Until([&] { return field.Count("uGrunt") == 4; });
     }},
    {"A", "hCrusher",
     [](CardField& field) {
         UnitBase& hero = field.PlayUnit("hCrusher", 0, -4);
         field.Until([&] { return !hero.IsSpawning(); });
         // The foes come after the hero has finished spawning, and no frame lies between them and
         // the order, so their wounds date from after it.
         UnitBase& foe = field.Foe(0, 4);
         UnitBase& neighbour = field.Foe(2, 4);
         CardField::UseAbility(hero, 0, 3);
         return field.Until([&] {
             return Has(foe, StatusEffectType::Stun) && Has(neighbour, StatusEffectType::Stun);
         }) && Wounds(foe) >= 120;
     }},
    {"B", "hRammer",
     [](CardField& field) {
         UnitBase& hero = field.PlayUnit("hRammer", 0, -8);
         field.Until([&] { return !hero.IsSpawning(); });
         UnitBase& foe = field.Foe(0, -2);
         const FixedVec3 start = hero.Position.Current();
         CardField::UseAbility(hero, 0, 2);
         // The foe is placed 6 ahead and the target lies 10 ahead. Having moved more than 7 means
         // that the hero went on past where the foe stood. The limit of 90 frames keeps an
         // ordinary walk and fight from passing as the ability.
         return field.Until([&] { return Wounds(foe) >= 60 && DistanceFrom(hero, start) > 7; }, 90);
     }},
    {"3", "hCaller",
     [](CardField& field) {
         UnitBase& hero = field.PlayUnit("hCaller", 0, -8);
         // One grunt comes without the ability. The order then has 90 frames to bring the number
         // to 4, and a fifth must follow later.
         if (!field.Until([&] { return field.Count("uGrunt") == 1; })) return false;
         CardField::UseAbility(hero, 0, -8);
         return field.Until([&] { return field.Count("uGrunt") == 4; }, 90) &&
                field.Until([&] { return field.Count("uGrunt") == 5; });
     }},
    {"A", "generalBrugnarr",
     [](CardField& field) {
         // The general stands at 20, -20, so the follower is 6 away and the foe about 10.8 (9
         // across, 6 along).
         UnitBase& follower = field.Friend("uGrunt", 14, -20);
         UnitBase& foe = field.Foe(11, -14);
         field.Until([&] { return !follower.IsSpawning() && !foe.IsSpawning(); });
         CardField::UseAbility(field.General(), 0, 0);
         return field.Until([&] { return foe.IsKnockedBack() && Wounds(foe) > 60; }) &&
                field.Until([&] { return follower.AttackComponent()->IsModifierActive(); });
     }},
    {"B", "generalLordArgentor",
     [](CardField& field) {
         CardField::UseAbility(field.General(), 0, 0);
         return field.Until([&] { return field.Count("uGrunt") == 6; });
     }},
    {"generalVesperine", "generalVesperine",
     [](CardField& field) {
         UnitBase& foe = field.Foe(0, 0);
         field.Until([&] { return !foe.IsSpawning(); });
         // Makes room for healing: the foe's wounds and the general's recovery to fewer than 900
         // missing must be seen in the same frame.
         field.General().Attackable()->m_currentHP = Fixed(2000);
         CardField::UseAbility(field.General(), 0, 0);
         return field.Until([&] { return Wounds(foe) > 100 && Wounds(field.General()) < 900; });
     }},
    {"generalDuskAugur", "generalDuskAugur",
     [](CardField& field) {
         UnitBase& foe = field.Foe(0, 0);
         // Nearly 13 away from the first foe, yet both must have lost exactly 80.
         UnitBase& another = field.Foe(-9, 9);
         field.Until([&] { return !foe.IsSpawning(); });
         CardField::UseAbility(field.General(), 0, 0);
         return field.Until([&] { return Wounds(foe) == 80 && Wounds(another) == 80; });
     }},
    {"generalVesperine", "heroThaloqSkyweaver",
     [](CardField& field) {
         UnitBase& hero = field.PlayUnit("heroThaloqSkyweaver", 0, -8);
         field.Until([&] { return !hero.IsSpawning(); });
         // Starts about 3.2 from the target at 0, 1 (3 across, 1 along) and has to end up less
         // than 2 from it, so it must have been drawn in.
         UnitBase& foe = field.Foe(3, 2);
         CardField::UseAbility(hero, 0, 1);
         return field.Until([&] { return Wounds(foe) >= 30 && DistanceFrom(foe, CardField::At(0, 1)) < Fixed(2); });
     }},
    {"B", "sBarrage",
     [](CardField& field) {
         const UnitBase& immoveable = *field.sides[1]->GetGeneralUnit();
         // Aimed at the very place where PointFor puts the other side's general.
         field.Play("sBarrage", 20, 20);
         return field.Until([&] { return Wounds(immoveable) == 180; });
     }},
    {"A", "sFrost",
     [](CardField& field) {
         UnitBase& foe = field.Foe(0, 2);
         field.Until([&] { return !foe.IsSpawning(); });
         field.Play("sFrost", 0, 0);
         // Freezing has to be seen first, and then a frame in which the foe has thawed and is
         // wounded.
         return field.Until([&] { return foe.GetFreezeStyle() == FreezeStyle::Ice; }) &&
                field.Until([&] { return !foe.BT_IsFrozen() && Wounds(foe) > 0; });
     }},
    {"B", "sMire",
     [](CardField& field) {
         UnitBase& foe = field.Foe(0, 3);
         field.Until([&] { return !foe.IsSpawning(); });
         field.Play("sMire", 0, 0);
         return field.Until([&] { return Has(foe, StatusEffectType::Slow); }) &&
                field.Until([&] { return Wounds(foe) >= 48; });
     }},
    {"A", "sWave",
     [](CardField& field) {
         UnitBase& foe = field.Foe(2, 6);
         field.Until([&] { return !foe.IsSpawning(); });
         field.Play("sWave", 0, 0);
         return field.Until([&] { return Wounds(foe) == 120 && foe.IsKnockedBack(); });
     }},
};

class CardsTest : public testing::TestWithParam<Deed> {};

TEST_P(CardsTest, DoesWhatItIsPlayedForAndTheSameWayTwice) {
    std::vector<std::int32_t> first;
    // The first run is compared with its own copy and passes trivially; the second must match it
    // in length and in each hash. The inner block destroys the field before ResetProcess clears
    // the state that it uses.
    for (int run = 0; run < 2; ++run) {
        {
            CardField field(GetParam().deck);
            EXPECT_TRUE(GetParam().happens(field));
            if (run == 0) first = field.hashes;
            EXPECT_EQ(field.hashes, first);
        }
        engine::ResetProcess();
    }
}
// GoogleTest wants case names that are unique and made of letters and digits, so a card can have
// only one row here.
INSTANTIATE_TEST_SUITE_P(OfTheFirstMatch, CardsTest, testing::ValuesIn(c_deeds),
                         [](const auto& deed) { return std::string(deed.param.card); });

TEST(UnitLoaderTest, PreparesPlayableDecksAndKnowsTheirLevels) {
    {
        CardField field("A");
        // Prepares the field's own loader anew, now with a single player, so each call shows what
        // replaces the decks loaded before.
        const auto prepares = [&](const std::string& deck) {
            QM::QMDataObject players(R"({"players": [{"peerId": 1, "deck": )" + deck + "}]}");
            return field.loader->InitOnlineGame(players);
        };
        EXPECT_FALSE(prepares(R"({"units": [{"unitId": "uFootman"}]})")) << "no general";
        EXPECT_FALSE(prepares(R"({"general": {"unitId": "generalBrugnarr"}, "units": [{"unitId": "uNobody"}]})"));
        EXPECT_TRUE(prepares(R"({"general": {"unitId": "generalBrugnarr"},
                                 "units": [{"unitId": "uArcher", "unitLevel": 3}]})"));
        EXPECT_TRUE(field.loader->GetUnitContainer("pArrow")) << "its archers shoot them";
        // The opponent's deck "3" holds this unit, so its absence shows that the new preparation
        // has replaced the units of the old one.
        EXPECT_FALSE(field.loader->GetUnitContainer("uGunner"));
        // A level of -1 asks for the deck's own: 3 for the archer listed with it, 1 for a unit
        // that the deck lacks. An explicit level, such as 5, is taken as it is.
        EXPECT_EQ(field.loader->GetStatsForUnit(1, "uArcher", -1)->unitLevel, 3);
        EXPECT_EQ(field.loader->GetStatsForUnit(1, "uGunner", -1)->unitLevel, 1);
        EXPECT_EQ(field.loader->GetStatsForUnit(1, "uGunner", 5)->unitLevel, 5);
    }
    engine::ResetProcess();
}

}  // namespace
