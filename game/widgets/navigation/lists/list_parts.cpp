#include "game/widgets/navigation/lists/list_parts.h"

#include <cmath>

#include "engine/canvas/rect_transform.h"

const engine::EnumTable& EnumTableOf(GuildSortOrder) {
    static constexpr engine::EnumMember members[] = {{"RankPoints", 0},   {"Permissions", 1}, {"Name", 2},
                                                     {"LastSeen", 3},     {"Level", 4},       {"ChestContribution", 5},
                                                     {"CardDonations", 6}};
    static constexpr engine::EnumTable table{"GuildSortOrder", members};
    return table;
}

const engine::EnumTable& EnumTableOf(EntitySelect) {
    static constexpr engine::EnumMember members[] = {{"None", 0}, {"Friendly", 1}, {"Target", 2}};
    static constexpr engine::EnumTable table{"EntitySelect", members};
    return table;
}

void AbstractDropdown::Describe(engine::TypeBuilder<AbstractDropdown>& type) {
    type.Class<engine::Component>("AbstractDropdown");
    ENGINE_FIELDS(m_panelObject, m_animator);
}

bool AbstractDropdown::IsAnimatorPlaying() const {
    if (!m_panelObject->IsActiveInHierarchy()) return false;
    const auto time = m_animator->CurrentState().normalizedTime;
    return time > 0 && time < 1;
}

void AbstractDropdown::OnStarted() {
    m_panelObject->SetActive(false);
}

void AbstractDropdown::OnUpdate() {
    if (!IsAnimatorPlaying()) m_panelObject->SetActive(false);
}

void AbstractSocialRow::Describe(engine::TypeBuilder<AbstractSocialRow>& type) {
    type.Class<engine::Component>("AbstractSocialRow");
}

void SortingColumn::Describe(engine::TypeBuilder<SortingColumn>& type) {
    type.Record("SortingColumn");
    ENGINE_FIELDS(m_sortArrow, m_sortOrder, m_defaultIsAscending, m_reversed);
}

void GridWrap::Describe(engine::TypeBuilder<GridWrap>& type) {
    type.Class<engine::CanvasComponent>("GridWrap");
}

void GridWrap::OnStarted() {
    m_gridLayout = GetComponent<engine::GridLayoutGroup>();
    OnRectSizeChanged();
}

void GridWrap::OnRectSizeChanged() {
    if (!m_gridLayout) return;
    const bool horizontal = m_gridLayout->Constraint() == engine::GridConstraint::FixedColumnCount;
    const engine::Axis axis = horizontal ? engine::Axis::Horizontal : engine::Axis::Vertical;
    const float preferred = horizontal ? m_gridLayout->PreferredWidth() : m_gridLayout->PreferredHeight();
    const float cell = Along(axis, m_gridLayout->CellSize() + m_gridLayout->Spacing());
    if (cell <= 0) return;
    m_gridLayout->SetConstraintCount(
        static_cast<int>(std::floor((preferred - Along(axis, rectTransform().SizeDelta())) / cell)));
}

bool LiesBetween(const engine::RectTransform& row, float bottom, float top) {
    const auto corners = row.WorldCorners();  // from the bottom left one to the top left one, and so on
    return corners[1].y > bottom && corners[0].y < top;
}

void SelectionHighlight::Describe(engine::TypeBuilder<SelectionHighlight>& type) {
    type.Class<engine::Component>("SelectionHighlight");
    ENGINE_FIELDS(m_friendlyHighlightMtl, m_targetHighlightMtl, m_highlightRenderer, m_mode);
}

void SelectionHighlight::Init(EntitySelect mode) {
    m_mode = mode;
    sceneObject().SetActive(true);
    m_highlightRenderer->SetSharedMaterial(mode == EntitySelect::Friendly ? m_friendlyHighlightMtl
                                                                          : m_targetHighlightMtl);
}
