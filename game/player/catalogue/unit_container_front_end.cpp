#include "game/player/catalogue/unit_container_front_end.h"

void UnitContainerFrontEnd::Describe(engine::TypeBuilder<UnitContainerFrontEnd>& type) {
    type.Class<engine::Asset>("UnitContainerFrontEnd");
    type.Field("m_displayedStatData", &UnitContainerFrontEnd::m_displayedStatData);
    type.Field("m_displayedStat", &UnitContainerFrontEnd::m_displayedStat);
    type.Field("m_animationMetaData", &UnitContainerFrontEnd::m_animationMetaData);
    type.Field("m_targetingData", &UnitContainerFrontEnd::m_targetingData);
    type.Field("m_audioController", &UnitContainerFrontEnd::m_audioController);
    type.Field("m_frontEndTemplate", &UnitContainerFrontEnd::m_frontEndTemplate);
    type.Field("m_homeScreenPosition", &UnitContainerFrontEnd::m_homeScreenPosition);
    type.Field("m_homeScreenRotation", &UnitContainerFrontEnd::m_homeScreenRotation);
    type.Field("m_homeScreenScale", &UnitContainerFrontEnd::m_homeScreenScale);
    type.Field("m_gachaScreenPosition", &UnitContainerFrontEnd::m_gachaScreenPosition);
    type.Field("m_gachaScreenRotation", &UnitContainerFrontEnd::m_gachaScreenRotation);
    type.Field("m_gachaScreenScale", &UnitContainerFrontEnd::m_gachaScreenScale);
    type.Field("m_detailsCameraPosition", &UnitContainerFrontEnd::m_detailsCameraPosition);
    type.Field("m_detailsCameraRotation", &UnitContainerFrontEnd::m_detailsCameraRotation);
    type.Field("m_sphereRadius", &UnitContainerFrontEnd::m_sphereRadius);
    type.Field("m_sphereYOffset", &UnitContainerFrontEnd::m_sphereYOffset);
    type.Field("m_levelUpgradeParticleTemplate", &UnitContainerFrontEnd::m_levelUpgradeParticleTemplate);
    type.Field("m_levelUpgradeParticleDuration", &UnitContainerFrontEnd::m_levelUpgradeParticleDuration);
}

UnitContainerFrontEnd* UnitContainerFrontEnd::Find(const std::string& unitId) {
    const std::string name = unitId + "_FrontEnd";
    if (auto* const builtIn = engine::Resources::Load<UnitContainerFrontEnd>(name)) return builtIn;
    return dynamic_cast<UnitContainerFrontEnd*>(QM::AssetResource::OfFile("units/frontend/" + name).Load());
}

void UnitContainerFrontEnd::EnsureStatsContainer() const {
    if (m_displayedStatData) return;
    const std::string bundle = "units/stats_containers";  // without bundles, a folder of the content
    const std::string name = Name().substr(0, Name().rfind("_FrontEnd")) + "_StatsContainer";
    engine::Object* const bundled = QM::BundleDelivery::Get().LoadAssetSync(bundle, name);
    m_displayedStatData = dynamic_cast<StatsContainer*>(bundled ? bundled : engine::Content::Load(bundle + "/" + name));
}

const StatsContainer* UnitContainerFrontEnd::DisplayedStatData() const {
    EnsureStatsContainer();
    return m_displayedStatData.Get();
}

bool UnitContainerFrontEnd::IsStatSupported(UnitStatType statType) const {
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
    effect.transform().CallLater(m_levelUpgradeParticleDuration, [&effect] { engine::Destroy(&effect); });
    return m_levelUpgradeParticleDuration;
}
