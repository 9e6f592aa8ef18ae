/*
 * Finds the front-end asset of a unit by its name, and answers questions about the displayed stats
 * from a container that is loaded on first need. The stat getters go through DisplayedStatData,
 * which fills a mutable reference, so const callers share one loaded container.
 */
#include "game/player/catalogue/unit_container_front_end.h"

void UnitContainerFrontEnd::Describe(engine::TypeBuilder<UnitContainerFrontEnd>& type) {
    type.Class<engine::Asset>("UnitContainerFrontEnd");
    ENGINE_FIELDS(m_displayedStatData, m_displayedStat, m_animationMetaData, m_targetingData, m_audioController,
                  m_frontEndTemplate, m_homeScreenPosition, m_homeScreenRotation, m_homeScreenScale,
                  m_gachaScreenPosition, m_gachaScreenRotation, m_gachaScreenScale, m_detailsCameraPosition,
                  m_detailsCameraRotation, m_sphereRadius, m_sphereYOffset, m_levelUpgradeParticleTemplate,
                  m_levelUpgradeParticleDuration);
}

UnitContainerFrontEnd* UnitContainerFrontEnd::Find(const std::string& unitId) {
    const std::string name = unitId + "_FrontEnd";
    // Resources come first, so a built-in asset hides a content file of the same name.
    if (auto* const builtIn = engine::Resources::Load<UnitContainerFrontEnd>(name)) return builtIn;
    return dynamic_cast<UnitContainerFrontEnd*>(QM::AssetResource::OfFile("units/frontend/" + name).Load());
}

void UnitContainerFrontEnd::EnsureStatsContainer() const {
    // A failed load leaves the reference unset, so the next getter tries again.
    if (m_displayedStatData) return;
    const std::string bundle = "units/stats_containers";  // without bundles, a folder of the content
    // "knight_FrontEnd" becomes "knight_StatsContainer". Without the suffix rfind gives npos, and
    // substr keeps the whole name.
    const std::string name = Name().substr(0, Name().rfind("_FrontEnd")) + "_StatsContainer";
    engine::Object* const bundled = QM::BundleDelivery::Get().LoadAssetSync(bundle, name);
    // The content folder is asked only if the bundle has no asset; one of another type ends as
    // null without that second try.
    m_displayedStatData = dynamic_cast<StatsContainer*>(bundled ? bundled : engine::Content::Load(bundle + "/" + name));
}

const StatsContainer* UnitContainerFrontEnd::DisplayedStatData() const {
    EnsureStatsContainer();
    return m_displayedStatData.Get();
}

bool UnitContainerFrontEnd::IsStatSupported(UnitStatType statType) const {
    // The call on the left does the loading, so it must stay ahead of the direct use of the
    // member.
    return DisplayedStatData() && m_displayedStatData->ContainsStat(statType);
}

const UnitStatsHolder* UnitContainerFrontEnd::GetStatForDefinitionByStatType(UnitStatType statType, bool isRef) const {
    return DisplayedStatData() ? m_displayedStatData->GetStatForDefinitionByStatType(statType, isRef) : nullptr;
}

std::span<const UnitStatsHolder> UnitContainerFrontEnd::GetDisplayStatTypes() const {
    if (!DisplayedStatData()) return {};
    return m_displayedStatData->UnitStatsList;
}

TargetingPriorities UnitContainerFrontEnd::TargetingData() const {
    TargetingPriorities priorities;
    for (const engine::Ref<TargetingPriority>& priority : m_targetingData) priorities.push_back(priority.Get());
    return priorities;
}

float UnitContainerFrontEnd::SpawnUpgradeParticles(engine::Transform& parent, UpgradeMethod upgradeMethod) const {
    if (upgradeMethod != UpgradeMethod::Level || !m_levelUpgradeParticleTemplate) return 0;
    engine::SceneObject& effect = engine::Instantiate(*m_levelUpgradeParticleTemplate, &parent.sceneObject());
    // The lambda refers to the scene object itself, not to a local, so it may run after this
    // function has returned.
    effect.transform().CallLater(m_levelUpgradeParticleDuration, [&effect] { engine::Destroy(&effect); });
    return m_levelUpgradeParticleDuration;
}
