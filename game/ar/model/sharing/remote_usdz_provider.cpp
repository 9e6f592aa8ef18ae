/*
 * Answers whether a unit's name is in a loaded list. RequestUSDZ merely marks the instance,
 * BeginPerformOperation loads the list, and until the provider is ready the answer is no for every
 * unit.
 */
#include "game/ar/model/sharing/remote_usdz_provider.h"

#include <algorithm>

#include "engine/shown/new_asset.h"

void QM::USDZList::Describe(engine::TypeBuilder<USDZList>& type) {
    type.Class<engine::Asset>("QM.USDZList");
    ENGINE_FIELDS(m_units);
}

bool QM::USDZList::UnitExistsRemotely(const std::string& unitnameNoSpacesLower) const {
    // An exact comparison: the caller must already have removed spaces and capitals.
    return std::ranges::find(m_units, unitnameNoSpacesLower) != m_units.end();
}

void RemoteUSDZProvider::Describe(engine::TypeBuilder<RemoteUSDZProvider>& type) {
    type.Class<QM::Provider<RemoteUSDZProvider>>("RemoteUSDZProvider");
}

void RemoteUSDZProvider::RequestUSDZ() {
    if (HasInstance()) Instance()->m_requestedUSDZProvider = true;
}

void RemoteUSDZProvider::BeginPerformOperation() {
    try {
        m_currentUSDZList = engine::Resources::Load<QM::USDZList>("CurrentUSDZList");
    } catch (const engine::Error&) {
        // An empty list in place of one that fails to load keeps the pointer valid for
        // UnitExistsRemotely, which doesn't check it.
        m_currentUSDZList = engine::NewAsset<QM::USDZList>("CurrentUSDZList");  // then no unit has a page
    }
}

bool RemoteUSDZProvider::UnitExistsRemotely(const std::string& unitnameNoSpaceLowercase) {
    return IsReady() && Instance()->m_currentUSDZList->UnitExistsRemotely(unitnameNoSpaceLowercase);
}
