/*
 * Compares the texts of the stat lists with the numbers of real fights. The test first gathers the
 * rows of each card and level, then sets up a field for each level and deck and puts the deck's
 * cards on trial there one after another. During a trial, Victim objects note the blows, and each
 * frame strikes off the rows that a blow, a sum of blows or a living unit bears out. Rows still
 * left when the time is up are returned as faults.
 */
#include <gmock/gmock.h>

#include <cmath>
#include <deque>
#include <map>
#include <set>

#include "game/core/text/text_format.h"
#include "game/online/requests/properties/unit_upgrade_settings.h"
#include "game/player/catalogue/cards_check.h"
#include "game/player/catalogue/stat_list.h"
#include "game/player/catalogue/unit_catalogue.h"
#include "game/player/ui/stats/stat_list_display.h"
#include "game/units/attacks/attack_info.h"
#include "game/units/movement/base.h"
#include "tests/game/client/match/card_field.h"

// Every card is played at every level, and each row of its stats must then be seen on the field: damage and healing as
// a blow that somebody takes, all else on the living unit.
namespace {

struct ShownRow {
    UnitStatType type;
    std::string unitId;  // whose number it is
    std::string text;
    // Numbers compared with the text so far, for the failure message. Targets and MovementSpeed
    // compare texts and leave it empty.
    std::set<float> seen = {};
};

std::vector<ShownRow> RowsShownOf(const std::string& unitId, int level) {
    const UnitDefinition& card = *UnitCatalogue::CurrentOrLocal().Find(unitId);
    std::vector<ShownRow> rows;
    for (const auto& row :
         StatListDisplay::RowsOf(card, *UnitContainerFrontEnd::Find(unitId), StatSource::PassiveAbility)) {
        // Keeps the id of the row's own definition, since a row may speak of a unit other than the
        // card; IsSeen looks for living units by this id.
        rows.push_back({row.MetaData.StatData.StatType, row.Definition->UnitId(),
                        BaseStatEntryDisplay::ValueText(row.MetaData, row.Definition, row.FrontEndContainer, level)});
    }
    return rows;
}

// One card's fight on a field that it shares with the rest of its deck. It keeps references to the
// field and the catalogue's definition, so both must outlive it. Blows, frames and struck rows are
// never reset, so each trial is good for one Fight.
class CardOnTrial {
public:
    CardOnTrial(CardField& field, const std::string& unitId, std::vector<ShownRow> rows)
        : m_field(field), m_card(*UnitCatalogue::Current().Find(unitId)), m_unseen(std::move(rows)) {}

    // The rows that the fight didn't bear out, each with what was seen in its place.
    std::vector<std::string> Fight() {
        // A copy, because the fight changes the field's own list. Whatever isn't in it came with
        // this fight and is destroyed, so the next card doesn't meet it.
        const std::vector<LockstepEntity*> before = m_field.Entities().GetEntities();
        Play();
        for (LockstepEntity* entity : m_field.Entities().GetEntities()) {
            if (std::ranges::find(before, entity) == before.end()) entity->Destroy();
        }
        m_field.RunFrames(1);
        std::vector<std::string> faults;
        for (const ShownRow& row : m_unseen) {
            faults.push_back(std::string(engine::EnumName(row.type)) + " reads " + row.text + ", but was " +
                             testing::PrintToString(row.seen));
        }
        return faults;
    }

private:
    // Notes the blows that one unit takes, and the sum of each run of like ones.
    class Victim : public engine::Object {
    public:
        explicit Victim(CardOnTrial& trial) : m_trial(trial) {}
        // The sign is dropped, so that healing and damage both compare with the positive numbers
        // in the rows. A blow of zero proves nothing and is left out.
        void OnAttacked(const AttackInfo& /*attack*/, Fixed damage) {
            const float amount = std::abs(damage.FloatValue());
            if (amount == 0) return;
            m_trial.m_blows.insert(amount);
            // Equal amounts form one run: five blows of 12 in quick succession leave a single 12
            // in m_blows but a sum of 60 here.
            m_runs[amount] = {m_runs[amount].sum + amount, m_trial.m_frame};
        }
        void CloseRuns() {
            std::erase_if(m_runs, [this](const auto& run) {
                // A run last struck at frame 100 closes at frame 161. Only then does its sum reach
                // m_totals, so rows that need a total can't match earlier.
                const bool isOver = m_trial.m_frame > run.second.lastFrame + c_pause;
                if (isOver) m_trial.m_totals.insert(run.second.sum);
                return isOver;
            });
        }

    private:
        struct Run {
            float sum = 0;
            int lastFrame = 0;
        };
        static constexpr int c_pause = 60;  // frames

        CardOnTrial& m_trial;
        std::map<float, Run> m_runs;
    };
    static constexpr int c_bystandersHealth = 20000;

    // Sets up the bystanders, brings in the fighter and waits for a first blow; then come the
    // ability and, if still needed, a death. The last wait gives late effects their time.
    void Play() {
        // A general isn't played but already stands on the field, so the bystanders go to its
        // place instead.
        const int x = m_card.IsGeneral() ? 20 : 0, z = m_card.IsGeneral() ? -20 : 4;
        // Right beside a general, where Brugnarr's ring begins.
        AddBystander(m_field.Foe(x, z))
            .Position.Init(CardField::At(x, z) + FixedVec3(Fixed::CreateFromHundredths(55), Fixed(), Fixed()));
        // Her drain is shared among its victims; his rush does its whole damage only to what stops it.
        UnitBase* const neighbour =
            m_card.UnitId() == "generalVesperine" ? nullptr : &AddBystander(m_field.Foe(x - 1, z + 1));
        // The neighbour can't be null here, as only generalVesperine goes without one.
        if (m_card.UnitId() == "hRammer")
            neighbour->UnitSubtypes = UnitSubTypes(int(neighbour->UnitSubtypes) | int(UnitSubTypes::Objective));
        // A friend as well as foes, so that healing has somebody to reach.
        AddBystander(m_field.Friend("uFootman", x + 3, z));
        // With the foe at z 4, a hero starts from -4 and other units from -8, while a spell lands
        // on the foe itself.
        const int runUp = m_card.IsSpell() ? 0 : m_card.IsHero() ? 8 : 12;
        const EntityHandle fighter(m_card.IsGeneral() ? &m_field.General()
                                                      : &m_field.Play(m_card.UnitId(), x, z - runUp));
        // Watched too, so that what the ability does to its own user counts as a blow.
        if (HasAbilityCard(m_card)) Watch(*fighter.Get());
        RunUntil([&] { return !m_blows.empty(); });

        if (HasAbilityCard(m_card)) {
            // At half health there is something to win back if the ability heals its user.
            fighter.Get()->Attackable()->m_currentHP = fighter.Get()->Attackable()->m_initialHP / 2;
            CardField::UseAbility(*fighter.Get(), x, z);
        }
        // The fighter may well survive, so another copy is killed two steps short of the foe. This
        // is skipped if the row has been seen already.
        if (std::ranges::count(m_unseen, UnitStatType::DeathDamage, &ShownRow::type) > 0) {
            LockstepAttackable::Of(m_field.Friend(m_card.UnitId(), x, z - 2))->Kill();
        }
        // Never satisfied, so only the frame limit or the last row's being seen ends the wait.
        RunUntil([] { return false; });
    }

    void Watch(LockstepEntity& unit) {
        // The listener holds the Victim's address. A deque keeps its elements in place when it
        // grows at the end; a vector would move them.
        LockstepAttackable::Of(unit)->AddOnAttacked({&m_victims.emplace_back(*this), &Victim::OnAttacked});
    }
    // Wounded, and too tough to fall; it neither moves nor strikes.
    UnitBase& AddBystander(UnitBase& unit) {
        LockstepCollider::Of(unit)->Immoveable = true;
        unit.SetMovementOverridden(true);
        while (unit.IsSpawning()) m_field.RunFrames(1);
        unit.Attackable()->m_initialHP = Fixed::CreateFromInt(c_bystandersHealth);
        // 18000 of 20000, which leaves room for 2000 of healing.
        unit.Attackable()->m_currentHP = Fixed::CreateFromInt(c_bystandersHealth * 9 / 10);
        unit.Freeze(FreezeStyle::Stun);
        // Remembered because a bystander may share the card's id: with uFootman on trial, the
        // friendly bystander must not pass for it.
        m_bystanders.insert(&unit);
        Watch(unit);
        return unit;
    }

    // Runs at most 400 further frames: a call that begins at frame 150 stops by 550. Runs are
    // closed before the rows are checked, so a fresh total counts in the same frame. The frame
    // counter carries on between calls, which keeps the pauses between blows comparable.
    void RunUntil(const std::function<bool()>& enough) {
        for (const int last = m_frame + 400; m_frame < last && !m_unseen.empty() && !enough(); ++m_frame) {
            for (Victim& victim : m_victims) victim.CloseRuns();
            std::erase_if(m_unseen, [this](ShownRow& row) { return IsSeen(row); });
            m_field.RunFrames(1);
        }
    }

    // Chooses the evidence by the kind of row: a single blow, a finished sum, either of them for
    // ability healing, a share of health, a count of units, or else a value on a living unit of
    // the card's side.
    bool IsSeen(ShownRow& row) {
        using enum UnitStatType;
        switch (row.type) {
            case AttackDamage:
            case ChargeDamage:
            case DeathDamage:
            case AbilityDamage:
            case AbilitySplashDamage:
            case AbilityTickDamage:
            case AltDamageDPS:
            case PoisonDamageTick:
            case SelfHarm:
            case HealAmount:
                return IsBlow(row);
            case AltDamage:
            case BurningDamage:
                return IsTotal(row);
            case AbilityHealingAmount:
                return IsBlow(row) || IsTotal(row);
            case AbilityLifedrain:
                // The row gives a share of the victim's full health: a blow of 1000 out of 20000
                // is 0.05 and fits "5%".
                return std::ranges::any_of(m_blows,
                                           [&](float blow) { return Reads(row, blow / c_bystandersHealth, 0.01f); });
            case UnitCount:
                return Reads(row, static_cast<float>(m_field.Count(m_card.UnitData()->GetString("unitIdToSpawn"))));
            default:
                return std::ranges::any_of(m_field.Entities().GetEntities(), [&](LockstepEntity* entity) {
                    return entity->UnitId() == row.unitId && entity->Player() == m_field.sides[0] &&
                           !m_bystanders.contains(entity) && IsSeenOn(*entity, row);
                });
        }
    }

    bool IsBlow(ShownRow& row) const {
        // Even there it has lost a little.
        const float lost = m_card.UnitId() == "generalBrugnarr" && row.type == UnitStatType::AbilityDamage ? 0.025f : 0;
        return std::ranges::any_of(m_blows, [&](float blow) { return Reads(row, blow, 1 + blow * lost); });
    }
    // Each of its parts may be rounded.
    bool IsTotal(ShownRow& row) const {
        // The allowance grows with the sum: a total of 400 may differ by less than 3.
        return std::ranges::any_of(m_totals, [&](float total) { return Reads(row, total, 1 + total / 200); });
    }

    static bool IsSeenOn(LockstepEntity& entity, ShownRow& row) {
        // Null for any unit that isn't a general, so InitialDelay rows must belong to generals,
        // while AbilityCost falls back to the action's cost.
        const auto* const general = dynamic_cast<const GeneralUnit*>(&entity);
        switch (row.type) {
            case UnitStatType::Health:
                return Reads(row, entity.Attackable()->m_initialHP.FloatValue(), 1);
            case UnitStatType::Targets:
                return row.text == QM::ToText(StatList::GetBaseValueByPath(entity.TargetingData(), 0));
            case UnitStatType::MovementSpeed:
                // The speed must read as a word: a text that parses as a number fails even before
                // it is compared.
                return !QM::ParseNumber(row.text) &&
                       row.text == StatList::MovementSpeedFormatting(
                                       entity.AsUnit()->MoveComponent()->GetMovementSpeed().FloatValue());
            case UnitStatType::InitialDelay:
                return Reads(row, general->AbilityTotalChargeTime().FloatValue());
            case UnitStatType::AbilityCost: {
                const LockstepAction& ability =
                    *entity.Actions()->FindAction(NetMessageLockstepCommand::HeroAbilityActionId);
                return Reads(row, (general ? general->AbilityCost() : ability.Cost()).FloatValue());
            }
            default:
                return Reads(row, entity.GetStatValueAsFloat(row.type, -1));
        }
    }

    // A text such as "42", "0.5 s" or "50%".
    static bool Reads(ShownRow& row, float value, float rounding = 0.006f) {
        // Noted before the comparison, so that a mismatch can be reported.
        row.seen.insert(value);
        // std::stof takes the leading number, so "0.5 s" gives 0.5, and "50%" is divided to 0.5.
        // The default tolerance covers two decimals: 0.333 shown as "0.33" is 0.003 off. A text
        // that doesn't begin with a number throws.
        return std::abs(std::stof(row.text) / (row.text.ends_with('%') ? 100 : 1) - value) < rounding;
    }

    CardField& m_field;
    const UnitDefinition& m_card;
    std::vector<ShownRow> m_unseen;
    std::deque<Victim> m_victims;
    std::set<const LockstepEntity*> m_bystanders;
    // Kept for the whole fight, so a row can still match a blow from an earlier frame.
    std::set<float> m_blows;
    std::set<float> m_totals;
    int m_frame = 0;
};

TEST(ShownStats, AreWhatEveryCardFightsWithAtEveryLevel) {
    RegisterGameTypes();
    engine::Content::Open();
    UnitUpgradeSettings::UseLocalUnlessKnown();
    // Each general leads a share of the cards: a field takes longer to set up than a card to fight.
    std::vector<std::vector<std::string>> decks;
    int highestLevel = 1;
    const std::vector<UnitDefinition> cards = CardsOfTheContent();
    for (const UnitDefinition& card : cards) {
        highestLevel = std::max(highestLevel, UnitUpgradeSettings::Current().GetMaxLevel(&card));
        if (card.IsGeneral()) decks.push_back({card.UnitId()});
    }
    for (std::size_t i = 0; i < cards.size(); ++i) {
        // The index counts all cards, generals included: with three generals, card 7 joins deck 1.
        // At least one general is needed, or the remainder would have no divisor.
        if (!cards[i].IsGeneral()) decks[i % decks.size()].push_back(cards[i].UnitId());
    }
    ASSERT_GT(highestLevel, 1);
    std::map<std::pair<std::string, int>, std::vector<ShownRow>> shown;
    for (const UnitDefinition& card : cards) {
        for (int level = 1; level <= highestLevel; ++level) {
            // The reference survives the look-up of the former level on the next line, since a
            // std::map doesn't move its entries.
            const std::vector<ShownRow>& rows = shown[{card.UnitId(), level}] = RowsShownOf(card.UnitId(), level);
            // An upgrade must change at least one text. Level 1 has no former level to compare
            // with.
            const bool buysNothing = level > 1 && std::ranges::equal(rows, shown[{card.UnitId(), level - 1}], {},
                                                                     &ShownRow::text, &ShownRow::text);
            EXPECT_FALSE(buysNothing) << "the upgrade of " << card.UnitId() << " to level " << level;
        }
    }
    // The rows are copies of texts and ids, so they remain usable after the reset.
    engine::ResetProcess();

    for (int level = 1; level <= highestLevel; ++level) {
        for (const std::vector<std::string>& deck : decks) {
            {
                std::string names;
                for (const std::string& card : deck) names += card + " ";
                // Lives in a block of its own, so that the field is gone before the process is
                // reset below.
                CardField field(names, level);
                for (const std::string& card : deck) {
                    CardOnTrial trial(field, card, shown.at({card, level}));
                    EXPECT_THAT(trial.Fight(), testing::IsEmpty()) << card << " at level " << level;
                }
            }
            engine::ResetProcess();
        }
    }
}

}  // namespace
