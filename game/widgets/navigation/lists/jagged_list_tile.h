#pragma once

#include <string>
#include <utility>

#include "engine/types/type_info.h"
#include "game/core/messages/messaging.h"
#include "game/ui/text/data_binding.h"
#include "game/widgets/navigation/lists/section_data.h"

class AbstractJaggedListTile;

namespace Messages {
inline constexpr QM::Message<AbstractJaggedListTile*> OnJaggedListTileHideStateChanged{
    "OnJaggedListTileHideStateChanged"};
}  // namespace Messages

// Base of the store's tiles. A hidden one leaves no gap; once it was set up, a change asks the page for a new layout.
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

protected:
    // What a tile's own set-up hides is hidden in silence while this lives, or the page would build it for ever.
    class SettingUp {
    public:
        explicit SettingUp(AbstractJaggedListTile& tile)
            : m_tile(tile), m_wasSettingUp(std::exchange(tile.m_isBeingSetUp, true)) {}
        SettingUp(const SettingUp&) = delete;
        SettingUp& operator=(const SettingUp&) = delete;
        ~SettingUp() { m_tile.m_isBeingSetUp = m_wasSettingUp; }

    private:
        AbstractJaggedListTile& m_tile;
        bool m_wasSettingUp;
    };

private:
    std::string m_tileId;
    bool m_isInHiddenState = false;
    bool m_isBeingSetUp = false;
    bool m_inputDisabled = false;
};
