#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "engine/types/type_info.h"

class PaginationPip : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<PaginationPip>& type);

    void ToggleSelected(bool enable);

private:
    engine::Ref<engine::SceneObject> m_selected;
};

// A row of dots that tells which of several pages is shown. A single page gets none.
class PaginationGroup : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<PaginationGroup>& type);

    bool IsInitialized() const { return m_init; }
    void Init(int pageCount, int initialActivePageIndex);  // builds the row once, until Reset
    void SetActivePageIndex(int newPageIndex);             // one outside the row is ignored
    void Reset();
    int CurrentPageNumber() const { return m_currentPageIndex.value_or(0) + 1; }

private:
    engine::Ref<engine::SceneObject> m_paginationPipsHolder;
    engine::Ref<PaginationPip> m_pipTemplate;  // not below the holder
    std::string m_audioOnNewPage = "UI_Dialog_Show";

    std::vector<engine::Ref<PaginationPip>> m_pips;
    std::optional<int> m_currentPageIndex;
    bool m_init = false;
};
