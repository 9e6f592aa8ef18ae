#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/core/messages/listening.h"
#include "game/meta/store/ui/page/jagged_list_section.h"
#include "game/widgets/navigation/lists/list_snap_button.h"
#include "game/widgets/navigation/lists/snappable_scroll_list.h"

// A list of sections with a button for each, as layouts describe them.
class JaggedList : public SnappableScrollList {
public:
    static void Describe(engine::TypeBuilder<JaggedList>& type);
    static constexpr const char* c_SectionWithoutSnapButton = "softCurrency";

    void InitLayout(const std::vector<SectionData>& sections);  // behind those that are there
    virtual void Clear();

    bool HasContent() const { return m_hasContent; }
    virtual bool ShouldDisplayLoadingIndicator() const { return !HasContent(); }
    JaggedListSection* FindSection(const std::string& sectionId) const;  // in any letter case; or none
    int GetNotificationCount() const;
    template <class T>
    std::vector<T*> GetTilesOfType() const {
        std::vector<T*> found;
        for (const engine::Ref<JaggedListSection>& section : m_sectionList) {
            for (T* const tile : section->GetTilesOfType<T>()) found.push_back(tile);
        }
        return found;
    }

    // Out of sight nothing counts down, and no card moves.
    void SetResting(bool resting);

    using SnappableScrollList::SetSlideTarget;
    void SetSlideTarget(const std::string& sectionId, int rowIndex);  // below 0: the section's top

    void OnCreated() override;
    void OnUpdate() override;
    void OnDestroyed() override { m_listening.Stop(); }

protected:
    struct Place {
        std::string sectionId;
        float scrolledPast = 0;  // of this section
        float scrolled = 0;      // of the list
    };
    std::optional<Place> PlaceInView() const;  // none at the list's top
    void ReturnTo(Place& place) const;         // wherever its section is now, unless the player has moved on

    const std::string& ListId() const { return m_listId; }

private:
    ListSnapButton* MakeSnapButton(const SectionData& data) const;
    void MakeSection(const SectionData& data, ListSnapButton* button);
    void OnLockStoreToTile(const std::string& listId, const std::string& tileId);
    void OnUnlockStoreTiles(const std::string& listId) { OnLockStoreToTile(listId, {}); }
    void ApplyLock() const;
    void ShowLoadState() const;
    void ApplyRest(const JaggedListSection& section) const;
    float TopOf(const JaggedListSection& section) const;

    std::string m_listId;
    engine::Ref<JaggedListSection> m_sectionTemplate;
    engine::Ref<engine::RectTransform> m_sectionParentTransform;
    engine::Ref<ListSnapButton> m_snapButtonTemplate;
    engine::Ref<engine::RectTransform> m_snapButtonParentTransform;
    engine::Ref<engine::SceneObject> m_loadIndicator;

    bool m_hasContent = false;
    bool m_isResting = false;
    std::vector<engine::Ref<JaggedListSection>> m_sectionList;
    std::string m_lockTargetTileId;  // the only one that a lesson leaves usable
    QM::Listening m_listening;
};
