/*
 * Finds the opponent's variant of a material by name and index: the first local material whose
 * name occurs in the given name decides which entry of the other list is returned. Setup has to
 * say whose model it is before Swap can answer rightly.
 */
#include "game/camera/looks/player_material_swapper.h"

#include <algorithm>

#include "game/sim/host/match_host.h"

void PlayerMaterialSwapper::Describe(engine::TypeBuilder<PlayerMaterialSwapper>& type) {
    type.Class<engine::Component>("PlayerMaterialSwapper");
    ENGINE_FIELDS(m_localPlayerMaterials, m_opponentPlayerMaterials);
}

void PlayerMaterialSwapper::Setup(bool isLocalPlayer) {
    m_isLocalPlayer = isLocalPlayer;
    SetEnabled(false);
}

engine::Ref<engine::Material> PlayerMaterialSwapper::Swap(engine::Ref<engine::Material> original) const {
    // Around one table both devices show the host's units in the first set.
    const MatchHost& match = MatchHost::Get();
    // On the joining device its own units swap, since true differs from false there, and the
    // host's keep theirs.
    const bool keeps = match.IsBluetoothArMatch() ? m_isLocalPlayer == match.IsArHost() : m_isLocalPlayer;
    if (keeps || !original) return original;
    for (std::size_t i = 0; i < std::min(m_localPlayerMaterials.size(), m_opponentPlayerMaterials.size()); ++i) {
        const engine::Ref<engine::Material>& local = m_localPlayerMaterials[i];
        // The first hit wins: "Stone" listed ahead of "StoneDark" takes both.
        if (local && original->Name().find(local->Name()) != std::string::npos) return m_opponentPlayerMaterials[i];
    }
    return original;
}

void PlayerMaterialSwapper::OverrideMaterials(Materials localMats, Materials opponentMats) {
    m_localPlayerMaterials = std::move(localMats);
    m_opponentPlayerMaterials = std::move(opponentMats);
}
