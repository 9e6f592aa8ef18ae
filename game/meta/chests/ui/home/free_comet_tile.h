#pragma once

#include "engine/objects/component.h"
#include "engine/types/type_info.h"
#include "game/core/text/date_time_helper.h"

// The free chest in the store: ready to be opened, or counting down. Its owner says which.
class FreeCometTile : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<FreeCometTile>& type);

    void SetReady();
    void SetWaiting(QM::DateTime tileTimer);
    void OnClicked();
};
