/*
 * Spreads the groups of a chest preview over pages, turns those pages by swipe or timer, and makes
 * the widgets for named cards. Clear leaves one empty page, PlaceFor opens more as columns run
 * out, EndStep adds up the columns of a finished step, and ShowAll hands the page count to the
 * pagination group and shows the first page. From then on OnUpdate drives the turning. A second,
 * simpler class keeps everything in one list and only supplies its own card widget here.
 */
#include "game/meta/chests/ui/previews/gacha_rewards_preview.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/canvas/layout_group.h"
#include "engine/time/clock.h"

// --- A page

void GachaRewardsPreviewPage::Describe(engine::TypeBuilder<GachaRewardsPreviewPage>& type) {
    type.Class<engine::Component>("GachaRewardsPreviewPage");
    ENGINE_FIELDS(m_headerParent, m_contentParent);
}

void GachaRewardsPreviewPage::OnCreated() {
    // A part that isn't set is the page itself, so the same object may come up twice, which does
    // no harm.
    for (const engine::SceneObject* part : {&HeaderParent(), &ContentParent()}) {
        if (auto* const layout = part->GetComponent<engine::LayoutGroup>()) layout->SetEnabled(true);
    }
}

// --- The pages

void GachaRewardsPreview::SpecificUnitChanceFormatOptions::Describe(
    engine::TypeBuilder<SpecificUnitChanceFormatOptions>& type) {
    type.Record("GachaRewardsPreview.SpecificUnitChanceFormatOptions");
    ENGINE_FIELDS(XFormat, NumberFormat, SubtitleMode);
}

void GachaRewardsPreview::Describe(engine::TypeBuilder<GachaRewardsPreview>& type) {
    type.Class<ContentsPreview>("GachaRewardsPreview");
    ENGINE_FIELDS(m_optionalPaginationGroup, m_paginationAutoscrollDuration, m_pageSwipeMinDistance,
                  m_chanceOfUnitFormat, m_useLargeUnknownGuaranteedGeneralSprite, m_pageTemplate);
}

void GachaRewardsPreview::ShowAll() {
    // Without a pagination group no page index is ever set, and OnUpdate then returns at once.
    if (!m_optionalPaginationGroup) return;
    m_optionalPaginationGroup->Reset();
    m_optionalPaginationGroup->Init(static_cast<int>(m_pageList.size()), 0);
    ShowPage(0);
}

void GachaRewardsPreview::Clear() {
    ContentsPreview::Clear();  // first: it takes the featured spot out of its page
    for (const auto& page : std::exchange(m_pageList, {})) {
        if (page) engine::Destroy(&page->sceneObject());
    }
    m_columns = m_columnsOfStep = 0;
    m_currentlyActiveGroupIndex.reset();
    m_receivingDrag = false;
    // With pagination there is a page from here on, which ShowPage needs: it divides by the number
    // of pages.
    if (m_optionalPaginationGroup) AddPage();
}

void GachaRewardsPreview::AddPage() {
    GachaRewardsPreviewPage& page = engine::Instantiate(*m_pageTemplate, &RewardsParent());
    m_pageList.emplace_back(page);
    page.sceneObject().SetName("Page " + std::to_string(m_pageList.size()));
    // Pages stay active while they are filled; ShowPage later leaves just one of them active.
    page.sceneObject().SetActive(true);
}

ContentsPreview::Place GachaRewardsPreview::CurrentPlace() const {
    if (m_pageList.empty()) return ContentsPreview::CurrentPlace();
    return {&m_pageList.back()->ContentParent(), &m_pageList.back()->HeaderParent()};
}

// Within a step each group is compared with the columns of the steps before.
ContentsPreview::Place GachaRewardsPreview::PlaceFor(int itemCount) {
    if (!m_optionalPaginationGroup) return CurrentPlace();
    // Two widgets share a column, and a group takes at least two columns: 5 items need (5 + 1) / 2
    // = 3, while a single item gives 1 and is raised to 2.
    const int columns = std::max((itemCount + 1) / 2, 2);
    const bool isPageEmpty = m_columns + m_columnsOfStep == 0;
    // After a finished step of 2 columns, a group of 3 makes 5, which is over 4, and opens a page.
    // The first group of an empty preview stays on the first page however large it is.
    if (!isPageEmpty && columns + m_columns > c_maxRewardsPerPage) AddPage();
    m_columnsOfStep += columns;
    return CurrentPlace();
}

void GachaRewardsPreview::EndStep() {
    m_columns += std::exchange(m_columnsOfStep, 0);
}

void GachaRewardsPreview::MakeNamedCard(const DroppableUnitStack& card, engine::SceneObject& parent) {
    auto* const widget = MakeWidget<ContentInfoUnitChance_OLD>(RewardItem::RewardUIType::SpecificUnitChance, parent);
    if (!widget) return;
    using Subtitle = ContentInfoUnitChance_OLD::SubtitleMode;
    Subtitle subtitle = m_chanceOfUnitFormat.SubtitleMode;
    // A card that is sure to come has no chance worth stating, so its subtitle drops the
    // percentage.
    if (card.IsGuaranteed() && subtitle == Subtitle::UpsellRarityAndPercentage) subtitle = Subtitle::UpsellRarity;
    widget->Init(card.unitId, card.MinDrop(), card.Chance(), m_chanceOfUnitFormat.NumberFormat,
                 m_chanceOfUnitFormat.XFormat, subtitle);
}

void GachaRewardsPreview::FeaturedCardWasAdded(engine::SceneObject& spotOrGroup) {
    // The featured card counts as two columns of the current step, so groups of later steps find
    // less room.
    m_columnsOfStep += 2;
    if (m_pageList.empty()) return;
    // It goes to the top of the first page's header, even if more pages have been added since.
    // Keeping the local values preserves its offset relative to the new parent.
    spotOrGroup.SetParent(&m_pageList.front()->HeaderParent(), engine::Keep::LocalValues);
    spotOrGroup.SetSiblingIndex(0);
}

// --- Turning them

void GachaRewardsPreview::ShowPage(int index) {
    const int count = static_cast<int>(m_pageList.size());
    // In C++ the remainder of a negative number is negative, hence the added count: going back
    // from page 0 of 3 gives -1, then 2, the last page.
    index = (index % count + count) % count;
    for (int page = 0; page < count; ++page) m_pageList[page]->sceneObject().SetActive(page == index);
    m_currentlyActiveGroupIndex = index;
    m_optionalPaginationGroup->SetActivePageIndex(index);
    // Each turn restarts the timer, so a page reached by a swipe also gets its full time.
    m_paginationAutoscrollTimer = m_paginationAutoscrollDuration;
}

void GachaRewardsPreview::OnBeginDrag(engine::PointerEvent& event) {
    m_dragStartPosition = event.position;
    // A distance left from the last drag could turn a page before the first OnDrag arrives.
    m_dragPositionTotalDelta = {};
    m_receivingDrag = true;
}

void GachaRewardsPreview::OnUpdate() {
    // The index is set only after ShowAll has found a pagination group, so testing it first also
    // guards the pointer behind it.
    if (!m_currentlyActiveGroupIndex || !m_optionalPaginationGroup->IsInitialized()) return;
    if (m_receivingDrag) return TurnPageByDrag();
    // With a duration of 0 the timer starts at 0 and ends here, so no page turns by itself.
    if (m_paginationAutoscrollTimer <= 0) return;
    m_paginationAutoscrollTimer -= engine::Clock::UnscaledDeltaTime();
    if (m_paginationAutoscrollTimer <= 0) TurnPage(+1);
}

void GachaRewardsPreview::TurnPageByDrag() {
    // The vertical distance is tested first, so a drag that has gone far up or down is dropped
    // without turning a page. Either way the flag is cleared, which limits a drag to one turn.
    if (std::abs(m_dragPositionTotalDelta.y) > m_pageSwipeMinDistance) {
        m_receivingDrag = false;
    } else if (std::abs(m_dragPositionTotalDelta.x) > m_pageSwipeMinDistance) {
        m_receivingDrag = false;
        // Dragging to the right brings back the page before: with the default distance of 120, a
        // delta of 130 gives -1 and one of -130 gives +1.
        TurnPage(m_dragPositionTotalDelta.x > 0 ? -1 : +1);
    }
}

// --- One list

void GachaRewardsPreview_Simple::SpecificUnitChanceFormatOptions_NEW::Describe(
    engine::TypeBuilder<SpecificUnitChanceFormatOptions_NEW>& type) {
    type.Record("GachaRewardsPreview_Simple.SpecificUnitChanceFormatOptions_NEW");
    ENGINE_FIELDS(XFormat, CardCountMode, ChanceMode, SubtitleMode);
}

void GachaRewardsPreview_Simple::Describe(engine::TypeBuilder<GachaRewardsPreview_Simple>& type) {
    type.Class<ContentsPreview>("GachaRewardsPreview_Simple");
    ENGINE_FIELDS(m_chanceOfUnitFormat);
}

void GachaRewardsPreview_Simple::MakeNamedCard(const DroppableUnitStack& card, engine::SceneObject& parent) {
    auto* const widget = MakeWidget<ContentInfoUnitChance>(RewardItem::RewardUIType::SpecificUnitChance, parent);
    // Without a template for this type of widget the card is simply left out.
    if (!widget) return;
    widget->Init(card.unitId, card.MinDrop(), card.Chance(), m_chanceOfUnitFormat.CardCountMode,
                 m_chanceOfUnitFormat.ChanceMode, m_chanceOfUnitFormat.XFormat, m_chanceOfUnitFormat.SubtitleMode);
}
