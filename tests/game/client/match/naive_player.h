#pragma once

#include <algorithm>
#include <random>
#include <vector>

#include "game/match/arena/arena.h"
#include "game/match/flow/game_manager.h"
#include "game/match/placement/rules.h"
#include "game/match/players/player_deck.h"
#include "game/sim/entities/entity_manager.h"
#include "game/sim/host/match_host.h"
#include "game/units/kinds/general_unit.h"

// Looks at the hand every few seconds and plays any card that can be paid for: towards some enemy, and not exactly
// there. Never saves up, never picks a counter, and holds back only what would hit nobody.
class NaivePlayer {
public:
    explicit NaivePlayer(int seed) : m_random(static_cast<unsigned>(seed)) {}

    void Step(double seconds) {
        if (!GameManager::Instance()->IsInGameplayState() || (m_hesitation -= seconds) > 0) return;
        m_hesitation = Between(c_quickest, c_slowest);
        const std::vector<engine::Vec3> enemies = Enemies();
        if (!enemies.empty() && Me().GetGeneralUnit()->OnAbilityTriggerAttempted()) return;
        std::vector<PlayerDeck::CardSlot*> hand;
        for (const auto& slot : Me().Deck()->Hand()) {
            if (slot->CanPlayCard()) hand.push_back(slot.get());
        }
        std::ranges::shuffle(hand, m_random);
        for (PlayerDeck::CardSlot* card : hand) {
            if (!TryToPlay(*card, enemies)) continue;
            ++m_cardsPlayed;
            return;
        }
    }
    int CardsPlayed() const { return m_cardsPlayed; }

private:
    static constexpr float c_quickest = 1.5f, c_slowest = 4;  // seconds from one look to the next
    static constexpr float c_miss = 2;                        // metres
    static constexpr float c_anywhere = 12;

    static Player& Me() { return *GameManager::Instance()->GetLocalPlayer(); }
    static engine::Vec3 PlaceOf(const LockstepEntity& entity) {
        return {entity.Position.Current().x.FloatValue(), 0, entity.Position.Current().z.FloatValue()};
    }
    static std::vector<engine::Vec3> Enemies() {
        std::vector<engine::Vec3> places;
        for (const LockstepEntity* entity : LockstepManager::Instance()->EntityManager()->GetEntities()) {
            if (!entity->AsUnit() || !entity->IsAttackable() || entity->Attackable()->IsDead) continue;
            const UnitDefinition& kind = *entity->GetUnitDefinition();
            if (entity->Player() && entity->Player() != &Me() && !kind.IsGeneral() && !kind.IsStructure()) {
                places.push_back(PlaceOf(*entity));
            }
        }
        return places;
    }

    float Between(float low, float high) { return std::uniform_real_distribution(low, high)(m_random); }
    engine::Vec3 Around(engine::Vec3 place, float miss) {
        return place + engine::Vec3{Between(-miss, miss), 0, Between(-miss, miss)};
    }

    bool TryToPlay(PlayerDeck::CardSlot& card, std::vector<engine::Vec3> enemies) {
        const ActionTargeting& targeting = card.CurrentAction()->Targeting();
        const LockstepEntity* const hero = card.IsHeroAbility() ? card.Hero() : nullptr;
        if (hero) {
            const float reach = targeting.m_targetAreaRadius.FloatValue();
            std::erase_if(enemies, [&](engine::Vec3 enemy) { return engine::Length(enemy - PlaceOf(*hero)) > reach; });
        }
        if (enemies.empty() && targeting.m_targetArea != LockstepActionArea::Territory) return false;

        PlacementAim aim;
        aim.ground = enemies.empty() ? Around({}, c_anywhere) : Around(enemies[m_random() % enemies.size()], c_miss);
        if (hero) aim.hero = aim.nearest = PlaceOf(*hero);
        const PlacementRules rules(MatchHost::Get().GetEnvGrid(),
                                   GameManager::Instance()->GetArena()->GetTerritoryGrid(), &Me());
        const float size = targeting.m_targetSize.FloatValue();
        const Placement placement = targeting.m_targetType == LockstepActionTarget::Direction
                                        ? rules.PlaceCone(targeting, 1, aim)
                                        : rules.PlaceBox(targeting, {size, size, size / 2}, aim);
        return placement.isValid && Me().Deck()->RequestPlayCard(card, FixedVec3::CreateFromFloat(placement.position));
    }

    std::mt19937 m_random;
    double m_hesitation = c_slowest;
    int m_cardsPlayed = 0;
};
