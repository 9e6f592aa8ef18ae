/*
 * Sets up a tower with its models and ruins, watches its health and reports its fall. Init builds
 * the looks, settles the health and then listens for hits. The hit that leaves no health sends the
 * report, while OnDeath uncovers the ruins that were prepared hidden at the start. Both the looks
 * and the report flag are renewed by Init, so the same object can serve again.
 */
#include "game/units/kinds/unit_tower.h"

#include "game/sim/host/battle_presentation.h"
#include "game/sim/host/match_player.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/spawning/battle_host.h"

void UnitTower::Describe(engine::TypeBuilder<UnitTower>& type) {
    type.Class<UnitBase>("UnitTower");
    ENGINE_FIELDS(m_standardTowerTransform, m_ARTowerTransform);
}

void UnitTower::Init(LockstepEntity* parent, FixedVec3 target) {
    UnitBase::Init(parent, target);
    BuildViews();
    OverrideTowerHealthFromMatchConfig(Player() && Player()->IsLocalPlayer());
    if (parent) Orientation.Init(parent->Orientation.Current());
    OnFinishSpawn();  // it stands from the start
    m_deathReported = false;
    // The handler uses the attackable without checking it, which holds because it is registered
    // only here.
    if (IsAttackable()) {
        LockstepAttackable::Of(*this)->AddOnAttacked({this, &UnitTower::OnApplyAttackDelegate});
    }
}

void UnitTower::OverrideTowerHealthFromMatchConfig(bool isLocalPlayer) {
    const Fixed health = BattleHost::Get().SpireHealthOverride(isLocalPlayer);
    // An override of zero or less keeps the health that the unit already has.
    if (health > 0 && IsAttackable()) LockstepAttackable::Of(*this)->SetInitialHealth(health, true);
}

void UnitTower::OnApplyAttackDelegate(const AttackInfo& /*attack*/, Fixed /*damageApplied*/) {
    if (m_deathReported || LockstepAttackable::Of(*this)->CurrentHP() > 0) return;
    // Set before anyone is told, so that a further hit caused by a listener does not report the
    // tower twice.
    m_deathReported = true;
    // The message needs a player's index, but the battle host is told even when the tower has no
    // player.
    if (Player()) Messaging::Dispatch(Messages::OnTowerDestroyed, Player()->PlayerIdx(), Ref());
    BattleHost::Get().OnTowerDestroyed(*this);
    TriggerCameraShake(false);
}

int UnitTower::OnDeath() {
    const int animationVariant = UnitBase::OnDeath();
    for (const engine::Ref<engine::SceneObject>& remains : m_deathRemains) {
        if (!remains) continue;
        // The ruins are no longer children of the tower and do not follow it, so they are put
        // where it stands at death.
        remains->transform().SetPosition(transform().Position());
        remains->SetActive(true);
    }
    return animationVariant;
}

void UnitTower::SetFrozenAnimState(bool frozen) {
    // Speed 0 holds the current pose; thawing sets the speed to 1, whatever it was before.
    if (engine::Animator* animator = GetAnimator()) animator->SetSpeed(frozen ? 0.0f : 1.0f);
    Present([&](BattleLooks& looks) { looks.SetFrozenLook(*this, frozen ? GetFreezeStyle() : FreezeStyle::None); });
}

// --- Its looks

void UnitTower::BuildViews() {
    for (auto& model : m_models) engine::Destroy(std::exchange(model, nullptr).Get());  // of an earlier life
    for (const auto& remains : std::exchange(m_deathRemains, {})) engine::Destroy(remains.Get());

    const TowerContainer* content = BattleHost::Get().TowerModels();
    // Without content there are neither models nor ruins, and ActiveModel gives null.
    if (!content) return;
    BuildView({content->m_towerStandardInfo, m_standardTowerTransform.Get(), "__model", "__deathRemains",
               TowerVisualMode::Standard});
    BuildView({content->m_towerARInfo, m_ARTowerTransform.Get(), "__ARmodel", "__ARdeathRemains", TowerVisualMode::AR});
    Present([&](BattleLooks& looks) { looks.SetOwnerMaterials(*this, Player() && Player()->IsLocalPlayer()); });
}

void UnitTower::BuildView(const View& view) {
    if (!view.place) return;
    engine::SceneObject& place = view.place->sceneObject();
    const auto copyBelow = [](const engine::Ref<engine::SceneObject>& original, engine::SceneObject& parent) {
        engine::SceneObject& copy = engine::Instantiate(*original, &parent);
        copy.transform().SetLocalPosition({});
        return &copy;
    };
    if (view.content.TowerTemplate) {
        engine::SceneObject* model = copyBelow(view.content.TowerTemplate, place);
        model->SetName(UnitId() + view.modelSuffix);
        // ActiveModel reads the same order: 0 for Standard, 1 for AR.
        m_models[static_cast<std::size_t>(view.mode)] = model;
    }
    // Created below the place to start from its transform, and made even without a template, in
    // which case it is empty.
    engine::SceneObject& remains = engine::SceneObject::New(UnitId() + view.remainsSuffix, &place);
    if (view.content.TowerDestructionTemplate) copyBelow(view.content.TowerDestructionTemplate, remains);
    // They outlast the tower.
    remains.SetParent(BattleHost::Get().GameplayView());
    remains.SetActive(false);
    m_deathRemains.emplace_back(remains);

    Present([&](BattleLooks& looks) {
        const bool augmentedReality = view.mode == TowerVisualMode::AR;
        looks.ShowOnlyInView(place, augmentedReality);
        looks.ShowOnlyInView(remains, augmentedReality);
    });
}
