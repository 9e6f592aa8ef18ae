/*
 * Shares one load of a unit's front-end container and sound among all who ask for it. Request
 * finds or adds the asset and hands out a reference, which enters itself in the asset's list; the
 * length of that list is the use count. Loading and unloading happen only in OnUpdate, which moves
 * each asset through its states and drops those whose Process returns false. A reference shares
 * ownership of its asset, so the asset can outlive its place in the list.
 */
#include "game/appflow/units/front_end_unit_loader.h"

#include <algorithm>

#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/appflow/downloads/bundled_content_manager.h"
#include "game/appflow/units/loaded_unit.h"
#include "game/audio/mix/audio_controller_assistant.h"

void FrontEndUnitLoader::Describe(engine::TypeBuilder<FrontEndUnitLoader>& type) {
    type.Class<QM::Singleton<FrontEndUnitLoader>>("FrontEndUnitLoader");
}

std::unique_ptr<FrontEndUnitLoader::FrontEndUnitAssetReference> FrontEndUnitLoader::Request(const std::string& unitId) {
    const auto* const entry =
        BundleContents::Instance() ? BundleContents::Instance()->FindBundleForUnitFrontEnd(unitId) : nullptr;
    if (!entry) return nullptr;
    auto unit = std::ranges::find(m_units, unitId, &FrontEndUnitAsset::UnitId);
    // The new asset joins the list as NotLoaded, so that later requests for the same unit find it
    // instead of loading twice.
    if (unit == m_units.end())
        unit = m_units.insert(unit, std::make_shared<FrontEndUnitAsset>(unitId, entry->m_bundleName));
    return std::make_unique<FrontEndUnitAssetReference>(*unit);
}

void FrontEndUnitLoader::UnloadAll() {
    // This leaves the references in their users' hands but inactive, and their own release later
    // finds nothing to erase. The update that follows unloads what is loaded; an asset still
    // loading goes on until its container is there, and is unloaded then.
    for (const auto& unit : m_units) unit->m_references.clear();
    OnUpdate();
}

void FrontEndUnitLoader::OnUpdate() {
    // The loop walks a copy, newest first, because units are erased from m_units on the way. The
    // copy also keeps each one alive until its turn is over.
    for (const auto& unit : std::vector(m_units.rbegin(), m_units.rend())) {
        if (!unit->Process()) std::erase(m_units, unit);
    }
}

FrontEndUnitLoader::FrontEndUnitAssetReference::FrontEndUnitAssetReference(std::shared_ptr<FrontEndUnitAsset> unit)
    : m_unit(std::move(unit)) {
    // The asset keeps a bare pointer to this object, which is why a reference can't be copied and
    // releases itself at its end.
    m_unit->m_references.push_back(this);
}

bool FrontEndUnitLoader::FrontEndUnitAssetReference::IsActive() const {
    return std::ranges::count(m_unit->m_references, this) > 0;
}

void FrontEndUnitLoader::FrontEndUnitAssetReference::Release() {
    std::erase(m_unit->m_references, this);
}

FrontEndUnitLoader::FrontEndUnitAsset::FrontEndUnitAsset(const std::string& unitId, const std::string& bundleName)
    : m_unitId(unitId),
      m_bundleName(bundleName),
      m_load(bundleName, unitId + "_FrontEnd", engine::TypeInfo::Of<UnitContainerFrontEnd>()) {}

bool FrontEndUnitLoader::FrontEndUnitAsset::Process() {
    // An asset that failed leaves the list one update later. Its users can still read the state,
    // while a new request starts with a fresh asset.
    if (m_state == State::BundleNotPresent) return false;
    if (m_state == State::Loading) AwaitContainerAndSound();
    // This comes after the waiting step, so that what was loaded for nobody goes in the same pass.
    if (m_state == State::Loaded && m_references.empty()) {
        Unload();
        return false;
    }
    if (m_state == State::NotLoaded && !m_references.empty()) Load();
    return true;
}

void FrontEndUnitLoader::FrontEndUnitAsset::Load() {
    const auto downloads = BundledContentManager::Instance();
    // Room matters only for a bundle that isn't cached yet. Without the download manager the load
    // is simply tried.
    const bool lacksRoom = downloads && !AssetBundles::AssetBundleManager::IsBundleCached(m_bundleName) &&
                           BundledContentManager::Refuses(downloads->GetStorageStateForBundle(m_bundleName, false));
    m_state = lacksRoom ? State::BundleNotPresent : State::Loading;
    if (!lacksRoom) m_load.Poll();
}

void FrontEndUnitLoader::FrontEndUnitAsset::AwaitContainerAndSound() {
    if (!m_load.Failure().empty()) {
        // A failed operation holds its bundle too, until it is released.
        m_load.Release();
        m_state = State::BundleNotPresent;
        return;
    }
    if (!m_load.Poll()) return;
    if (m_references.empty()) {  // a battle may have the same sound by now, and would lose it with this model
        m_state = State::Loaded;
        return;
    }
    if (!m_audioLoader) {
        const auto sounds = AudioControllerAssistant::Instance();
        const QM::AssetResource& named = FrontEndUnitContainer()->m_audioController;
        // The controller named by the container goes first; without one the sound is looked up by
        // the unit's id.
        m_audioLoader = named.IsSet()
                            ? sounds->LoadAudioController(named, LoadedUnit::c_audioControllerGroup)
                            : sounds->LoadBundledAudioController(m_unitId, LoadedUnit::c_audioControllerGroup);
    }
    if (m_audioLoader && m_audioLoader->CurrentState == AudioControllerLoader::State::Loading) return;
    m_state = State::Loaded;  // without sound, if that has failed
    // The state is set before the event is raised, so a listener already finds the unit loaded.
    if (m_audioLoader && m_audioLoader->IsLoaded()) OnAudioControllerLoaded.Raise();
}

void FrontEndUnitLoader::FrontEndUnitAsset::Unload() {
    m_load.Release();
    if (m_audioLoader) AudioControllerAssistant::Instance()->UnloadAudioController(m_audioLoader);
    m_state = State::NotLoaded;
}
