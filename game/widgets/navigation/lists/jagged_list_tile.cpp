#include "game/widgets/navigation/lists/jagged_list_tile.h"

#include <utility>

void AbstractJaggedListTile::Describe(engine::TypeBuilder<AbstractJaggedListTile>& type) {
    type.Class<DataBindingView>("AbstractJaggedListTile");
    type.Member("TileId", &AbstractJaggedListTile::TileId);
    type.Member("IsHidden", &AbstractJaggedListTile::IsHidden);
    type.Member("InputDisabled", &AbstractJaggedListTile::InputDisabled);
}

void AbstractJaggedListTile::SetHiddenState(bool hidden) {
    if (std::exchange(m_isInHiddenState, hidden) != hidden)
        Messaging::Dispatch(Messages::OnJaggedListTileHideStateChanged, this);
}
