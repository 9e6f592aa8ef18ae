#pragma once

#include <string>

#include "engine/types/type_info.h"
#include "game/core/messages/messaging.h"
#include "game/ui/text/data_binding.h"
#include "game/widgets/navigation/lists/section_data.h"

class AbstractJaggedListTile;

namespace Messages {
inline constexpr QM::Message<AbstractJaggedListTile*> OnJaggedListTileHideStateChanged{
    "OnJaggedListTileHideStateChanged"};
}  // namespace Messages

// Base of the store's tiles.
class AbstractJaggedListTile : public DataBindingView {
public:
    static void Describe(engine::TypeBuilder<AbstractJaggedListTile>& type);

    virtual void InitTile(const std::string& tileId) { m_tileId = tileId; }
    virtual void InitTile(const SectionData::TileRowData::TileData& tileData) { InitTile(tileData.tileDataId); }
    virtual int GetNotificationCount() const { return 0; }

    const std::string& TileId() const { return m_tileId; }
    bool IsHidden() const { return m_isInHiddenState; }
    void SetHiddenState(bool hidden);
    bool InputDisabled() const { return m_inputDisabled; }
    void SetLockedState(bool locked) { m_inputDisabled = locked; }  // while a lesson points at another one

private:
    std::string m_tileId;
    bool m_isInHiddenState = false;
    bool m_inputDisabled = false;
};
