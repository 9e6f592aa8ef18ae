/*
 * Maps unit ids to records of card art and loads each sprite when it is first requested. The
 * records come from the asset, and a lookup table of their positions is built after loading. Each
 * record keeps the sprites it has loaded until ClearSpriteCacheAndUnload drops them, after which
 * the next getter loads again.
 */
#include "game/player/catalogue/unit_meta_data_index.h"

#include "game/core/services/asset_resource.h"

namespace {

// Overrides the content's own index as long as it refers to one.
engine::Ref<UnitMetaDataIndex> s_installedIndex;

// Without bundles: the file in the content's folder of that name.
engine::Sprite* CachedSprite(engine::Ref<engine::Sprite>& cached, std::string bundle, const std::string& name) {
    if (name.empty()) return nullptr;
    // Only a success is remembered: a missing sprite is searched for again at each call.
    if (cached) return cached.Get();
    if (bundle.empty()) bundle = UnitMetaDataIndex::c_cardsBundle;
    engine::Object* asset = QM::BundleDelivery::Get().LoadAssetSync(bundle, name);
    if (!asset) asset = engine::Content::Load(bundle + "/" + name);
    cached = dynamic_cast<engine::Sprite*>(asset);
    return cached.Get();
}

}  // namespace

void UnitMetaDataIndex::UnitMetaData::Describe(engine::TypeBuilder<UnitMetaData>& type) {
    type.Record("UnitMetaDataIndex.UnitMetaData");
    ENGINE_FIELDS(m_unitId, m_cardSpriteName, m_cardAssetBundle, m_abilityCardSpriteName, m_abilityCardAssetBundle,
                  m_miniCardSpriteName, m_cardYOfsFE, m_cardYOfsHUDAbility);
}

engine::Sprite* UnitMetaDataIndex::UnitMetaData::GetCardSprite() {
    return CachedSprite(m_cardSpriteCached, m_cardAssetBundle, m_cardSpriteName);
}

engine::Sprite* UnitMetaDataIndex::UnitMetaData::GetAbiltyCardSprite() {
    return CachedSprite(m_abilityCardSpriteCached, m_abilityCardAssetBundle, m_abilityCardSpriteName);
}

engine::Sprite* UnitMetaDataIndex::UnitMetaData::GetMiniCardSprite() {
    return CachedSprite(m_miniCardSpriteCached, c_miniCardsBundle, m_miniCardSpriteName);
}

void UnitMetaDataIndex::UnitMetaData::ClearSpriteCacheAndUnload() {
    for (auto* cached : {&m_cardSpriteCached, &m_abilityCardSpriteCached, &m_miniCardSpriteCached}) {
        // The texture is reached through the cached sprite, so its pixels must be unloaded before
        // the reference is cleared.
        if (*cached && (*cached)->GetTexture()) (*cached)->GetTexture()->UnloadPixels();
        *cached = nullptr;
    }
}

void UnitMetaDataIndex::Describe(engine::TypeBuilder<UnitMetaDataIndex>& type) {
    type.Class<engine::Asset>("UnitMetaDataIndex");
    ENGINE_FIELDS(m_unitMetaData);
    // The table is not among the described fields, so it has to be rebuilt from the list after
    // each load.
    type.AfterLoad(&UnitMetaDataIndex::BuildLookupTable);
}

void UnitMetaDataIndex::BuildLookupTable() {
    m_lookupTable.clear();
    // Of records with one id the last counts: a, b, a gives a=2 and b=1. Positions stay right only
    // while the list keeps its order, so rebuild after changing it.
    for (std::size_t i = 0; i < m_unitMetaData.size(); ++i) m_lookupTable[m_unitMetaData[i].m_unitId] = i;
}

UnitMetaDataIndex* UnitMetaDataIndex::Instance() {
    if (s_installedIndex) return s_installedIndex.Get();
    return dynamic_cast<UnitMetaDataIndex*>(engine::Content::Load(c_path));
}

void UnitMetaDataIndex::Init() {
    s_installedIndex = this;
}

UnitMetaDataIndex::UnitMetaData* UnitMetaDataIndex::GetUnitMetaData(std::string_view unitId) {
    const auto found = m_lookupTable.find(unitId);
    return found == m_lookupTable.end() ? nullptr : &m_unitMetaData[found->second];
}

void UnitMetaDataIndex::ClearSpriteCacheAndUnload() {
    for (UnitMetaData& unit : m_unitMetaData) unit.ClearSpriteCacheAndUnload();
}
