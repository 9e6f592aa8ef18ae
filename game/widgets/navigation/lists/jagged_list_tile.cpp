#include "game/widgets/navigation/lists/jagged_list_tile.h"

#include "engine/objects/scene_object.h"

void AbstractJaggedListTile::Describe(engine::TypeBuilder<AbstractJaggedListTile>& type) {
    type.Class<DataBindingView>("AbstractJaggedListTile");
    type.Member("TileId", &AbstractJaggedListTile::TileId);
    type.Member("IsHidden", &AbstractJaggedListTile::IsHidden);
    type.Member("InputDisabled", &AbstractJaggedListTile::InputDisabled);
}

void AbstractJaggedListTile::SetHiddenState(bool hidden) {
    sceneObject().SetActive(!hidden);
    const bool hasChanged = std::exchange(m_isInHiddenState, hidden) != hidden;
    if (hasChanged && !m_isBeingSetUp) Messaging::Dispatch(Messages::OnJaggedListTileHideStateChanged, this);
}
