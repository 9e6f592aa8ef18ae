/*
 * Declares two ways of showing a chest's contents, one on pages and one in a single list. Both
 * build on ContentsPreview and answer its questions about where a group goes, which header it gets
 * and which widget shows a named card. In the paged version the drag handlers mostly record the
 * pointer, while OnUpdate decides whether a swipe or the timer turns the page. The column counts,
 * the page list and the active index belong together and are reset together in Clear.
 */
#pragma once

#include <optional>
#include <vector>

#include "engine/canvas/pointer_event.h"
#include "game/meta/chests/ui/previews/contents_preview.h"
#include "game/widgets/navigation/tabs/pagination.h"

// One page of a preview.
class GachaRewardsPreviewPage : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GachaRewardsPreviewPage>& type);

    engine::SceneObject& HeaderParent() const { return PartOrPage(m_headerParent); }
    engine::SceneObject& ContentParent() const { return PartOrPage(m_contentParent); }

    void OnCreated() override;

private:
    // Falls back to the page's own object, so callers get a valid parent even if a template names
    // neither part.
    engine::SceneObject& PartOrPage(const engine::Ref<engine::RectTransform>& part) const {
        return part ? part->sceneObject() : sceneObject();
    }

    engine::Ref<engine::RectTransform> m_headerParent, m_contentParent;
};

// Shows what a chest can contain, in groups, on pages that turn by a swipe or by themselves.
class GachaRewardsPreview : public ContentsPreview,
                            public engine::BeginDragHandler,
                            public engine::DragHandler,
                            public engine::EndDragHandler {
public:
    static void Describe(engine::TypeBuilder<GachaRewardsPreview>& type);

    struct SpecificUnitChanceFormatOptions {
        static void Describe(engine::TypeBuilder<SpecificUnitChanceFormatOptions>& type);

        ContentInfoWidget::XFormat XFormat = ContentInfoWidget::XFormat::SmallXWithSpace;
        ContentInfoUnitChance_OLD::NumberFormat NumberFormat = ContentInfoUnitChance_OLD::NumberFormat::UnitNameOnly;
        ContentInfoUnitChance_OLD::SubtitleMode SubtitleMode =
            ContentInfoUnitChance_OLD::SubtitleMode::UpsellRarityAndPercentage;
    };

    void OnBeginDrag(engine::PointerEvent& event) override;
    void OnDrag(engine::PointerEvent& event) override {
        // Measured from where the drag began and not from the last event, so a slow swipe adds up
        // to the needed distance as well.
        m_dragPositionTotalDelta = event.position - m_dragStartPosition;
    }
    void OnEndDrag(engine::PointerEvent& /*event*/) override {
        // If this drag has already turned a page, the flag is false by now and no second turn
        // follows.
        if (m_receivingDrag) OnUpdate();  // a flick may begin and end within one slow frame
        m_receivingDrag = false;
    }
    void OnUpdate() override;

private:
    // A column stands for two widgets, so 4 columns correspond to 8 widgets.
    static constexpr int c_maxRewardsPerPage = 4;  // columns

    void Clear() override;
    Place CurrentPlace() const override;
    Place PlaceFor(int itemCount) override;
    void EndStep() override;
    void ShowAll() override;
    // A named card that merely has a chance doesn't count here, as HasDropsByChance looks only at
    // the other drops.
    bool ShowsChancesOf(const Contents& contents) const override { return contents.HasDropsByChance(); }
    const char* HeaderOfOneOfThese() const override { return c_strId_plusOneOfThese; }
    void MakeNamedCard(const DroppableUnitStack& card, engine::SceneObject& parent) override;
    void FeaturedCardWasAdded(engine::SceneObject& spotOrGroup) override;
    bool ShowsGeneralsLarge() const override { return m_useLargeUnknownGuaranteedGeneralSprite; }

    void AddPage();
    void ShowPage(int index);  // beyond the last it begins again
    // Needs an active page: the index is read unchecked, and OnUpdate makes sure of it before it
    // gets here.
    void TurnPage(int pages) { ShowPage(*m_currentlyActiveGroupIndex + pages); }
    void TurnPageByDrag();

    engine::Ref<PaginationGroup> m_optionalPaginationGroup;  // without it there is one page for all
    float m_paginationAutoscrollDuration = 0;                // seconds; 0: pages don't turn by themselves
    // Compared with the horizontal and the vertical distance separately, in the units of the
    // pointer position.
    float m_pageSwipeMinDistance = 120;
    SpecificUnitChanceFormatOptions m_chanceOfUnitFormat;
    bool m_useLargeUnknownGuaranteedGeneralSprite = false;
    engine::Ref<GachaRewardsPreviewPage> m_pageTemplate;

    // New groups go to the last page, while a featured card goes to the first. Clear destroys the
    // page objects along with the list.
    std::vector<engine::Ref<GachaRewardsPreviewPage>> m_pageList;
    int m_columns = 0;  // of all steps that are complete
    // Kept apart from m_columns until EndStep, so groups of one step don't count against each
    // other. Both at 0 means that nothing has been placed yet.
    int m_columnsOfStep = 0;
    // Empty between Clear and ShowAll, which keeps OnUpdate from turning pages that are still
    // being filled.
    std::optional<int> m_currentlyActiveGroupIndex;  // the page shown
    // Runs down in unscaled time, stands still during a tracked drag, and is set anew by ShowPage.
    float m_paginationAutoscrollTimer = 0;
    engine::Vec2 m_dragStartPosition, m_dragPositionTotalDelta;
    // Turns false as soon as a drag has turned a page or strayed too far vertically, even if the
    // pointer is still down; the rest of that drag is then ignored.
    bool m_receivingDrag = false;
};

// The same in one list, with the newer widget for named cards.
class GachaRewardsPreview_Simple : public ContentsPreview {
public:
    static void Describe(engine::TypeBuilder<GachaRewardsPreview_Simple>& type);

    struct SpecificUnitChanceFormatOptions_NEW {
        static void Describe(engine::TypeBuilder<SpecificUnitChanceFormatOptions_NEW>& type);

        ContentInfoWidget::XFormat XFormat = ContentInfoWidget::XFormat::SmallXWithSpace;
        ContentInfoUnitChance::CountTextFormat CardCountMode = ContentInfoUnitChance::CountTextFormat::CountOnly;
        ContentInfoUnitChance::ChanceTextFormat ChanceMode = ContentInfoUnitChance::ChanceTextFormat::PercentageAndWord;
        ContentInfoUnitChance::SubtitleMode SubtitleMode = ContentInfoUnitChance::SubtitleMode::UnitName;
    };

private:
    bool ShowsChancesOf(const Contents& /*contents*/) const override { return true; }
    const char* HeaderOfOneOfThese() const override {
        // The answer depends on when it is asked: with no group created before, there is nothing
        // that this one could be added to, so it gets the header for guaranteed contents.
        return GroupsCreated() == 0 ? c_strId_guaranteed : c_strId_plusOneOfThese;
    }
    void MakeNamedCard(const DroppableUnitStack& card, engine::SceneObject& parent) override;

    SpecificUnitChanceFormatOptions_NEW m_chanceOfUnitFormat;
};
