#pragma once

#include <any>

#include "engine/canvas/canvas_component.h"
#include "engine/canvas/layout_group.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/scroll_view.h"
#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "engine/shown/materials/material.h"
#include "engine/shown/models/renderer.h"
#include "engine/shown/motion/animator.h"
#include "engine/types/enum_table.h"
#include "engine/types/type_info.h"
#include "game/widgets/navigation/lists/guild_sort_order.h"

// A panel that is seen only while its clip plays: it opens, stays and closes within that.
class AbstractDropdown : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<AbstractDropdown>& type);

    bool IsAnimatorPlaying() const;

    void OnStarted() override;
    void OnUpdate() override;

protected:
    engine::Ref<engine::SceneObject> m_panelObject;
    engine::Ref<engine::Animator> m_animator;
};

// A row of a guild's list.
class AbstractSocialRow : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<AbstractSocialRow>& type);

    virtual void Refresh(int rowIdx, const std::any& dataObject, engine::ScrollView* parentScrollView) = 0;
};

// Whether some of a row can be seen between two world heights.
bool LiesBetween(const engine::RectTransform& row, float bottom, float top);

// A column by which the list of a guild's members can be sorted.
class SortingColumn {
public:
    static void Describe(engine::TypeBuilder<SortingColumn>& type);

    engine::SceneObject* SortArrow() const { return m_sortArrow.Get(); }
    GuildSortOrder SortOrder() const { return m_sortOrder; }
    bool DefaultIsAscending() const { return m_defaultIsAscending; }
    bool Reversed() const { return m_reversed; }
    void SetReversed(bool reversed) { m_reversed = reversed; }

private:
    engine::Ref<engine::SceneObject> m_sortArrow;
    GuildSortOrder m_sortOrder = GuildSortOrder::RankPoints;
    bool m_defaultIsAscending = false;
    bool m_reversed = false;
};

// Works out the columns or rows of the grid beside it anew whenever its size changes.
class GridWrap : public engine::CanvasComponent {
public:
    static void Describe(engine::TypeBuilder<GridWrap>& type);

    void OnStarted() override;
    void OnRectSizeChanged() override;

private:
    engine::Ref<engine::GridLayoutGroup> m_gridLayout;  // from its start on
};

enum class EntitySelect { None, Friendly, Target };
const engine::EnumTable& EnumTableOf(EntitySelect);

class SelectionHighlight : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<SelectionHighlight>& type);

    void Init(EntitySelect mode);

private:
    engine::Ref<engine::Material> m_friendlyHighlightMtl, m_targetHighlightMtl;
    engine::Ref<engine::Renderer> m_highlightRenderer;
    EntitySelect m_mode = EntitySelect::Friendly;
};
