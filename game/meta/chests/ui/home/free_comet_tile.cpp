#include "game/meta/chests/ui/home/free_comet_tile.h"

void FreeCometTile::Describe(engine::TypeBuilder<FreeCometTile>& type) {
    type.Class<engine::Component>("FreeCometTile");
    type.Operation("OnClicked", &FreeCometTile::OnClicked);
}

void FreeCometTile::SetReady() {}
void FreeCometTile::SetWaiting(QM::DateTime /*tileTimer*/) {}
void FreeCometTile::OnClicked() {}
