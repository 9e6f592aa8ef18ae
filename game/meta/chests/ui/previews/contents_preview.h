#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/canvas/rect_transform.h"
#include "game/frontend/rewards/content_info.h"
#include "game/frontend/rewards/content_info_cards.h"
#include "game/player/model/rewards/reward_item.h"

inline const engine::EnumTable& EnumTableOf(RewardItem::RewardUIType) {
    static constexpr engine::EnumMember members[] = {{"SpecificUnitGuaranteed", 0},   {"Currency", 1},
                                                     {"SpecificUnitChance", 2},       {"QualityStack", 3},
                                                     {"GenericGeneralGuaranteed", 4}, {"Unknown", 30}};
    static constexpr engine::EnumTable table{"RewardItem.RewardUIType", members};
    return table;
}

// Lays out what a chest can contain, in groups under headers: what is sure, what has a chance, and of what exactly one
// comes. Derived classes say where the groups go, and how a named card is shown.
class ContentsPreview : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ContentsPreview>& type);

    static constexpr const char* c_strId_guaranteed = "STR_EVENTS_COMETGUARANTEES1";
    static constexpr const char* c_strId_plusOneOfThese = "STR_EVENTS_COMETGUARANTEES2";
    static constexpr const char* c_strId_percentChanceOf = "STR_COMET_DETAILS_CHANCE_OF";
    static constexpr const char* c_strId_chanceOf = "STR_COMET_DETAILS_CHANCE";
    static constexpr const char* c_strId_chanceOf2 = "STR_COMET_SCREEN_CHANCE_OF";

    // How a header and its group are placed: side by side, one inside the other, or each below a parent of its own.
    enum class HeaderGroupRelation { Siblings, GroupIsParent, HeaderIsParent, DifferentParents };
    friend const engine::EnumTable& EnumTableOf(HeaderGroupRelation) {
        static constexpr engine::EnumMember members[] = {
            {"Siblings", 0}, {"GroupIsParent", 1}, {"HeaderIsParent", 2}, {"DifferentParents", 3}};
        static constexpr engine::EnumTable table{"GachaRewardsPreview.HeaderGroupRelation", members};
        return table;
    }

    struct ContentInfoMapping {
        static void Describe(engine::TypeBuilder<ContentInfoMapping>& type);

        RewardItem::RewardUIType type = RewardItem::RewardUIType::SpecificUnitGuaranteed;
        engine::Ref<engine::SceneObject> contentTemplate;
    };
    struct CurrencyFormatOptions {
        static void Describe(engine::TypeBuilder<CurrencyFormatOptions>& type);

        ContentInfoWidget::XFormat XFormat = ContentInfoWidget::XFormat::SmallXWithSpace;
        ContentInfoCurrency::NumberFormat NumberFormat = ContentInfoCurrency::NumberFormat::Full;
        bool ThousandSeparators = true;
        ContentInfoCurrency::SubtitleMode SubtitleMode = ContentInfoCurrency::SubtitleMode::NoSubtitle;
    };
    struct GachaStackFormatOptions {
        static void Describe(engine::TypeBuilder<GachaStackFormatOptions>& type);

        ContentInfoWidget::XFormat XFormat = ContentInfoWidget::XFormat::SmallXWithSpace;
        ContentInfoGachaCard::SubtitleMode SubtitleMode = ContentInfoGachaCard::SubtitleMode::NoSubtitle;
        bool Minimal = true;
    };

    void Populate(const GachaPotentialRewards& gachaPotentialRewards);
    void SetItem(const RewardItem* item);          // its chest, for the player's realm; without one nothing changes
    int GachaTier() const { return m_gachaTier; }  // of what was shown last

    // The template's component, or none.
    template <class T>
    T* LookupContentInfoTemplate(RewardItem::RewardUIType type) const {
        return ComponentIn<T>(m_contentTemplateMappings, type);
    }
    // A copy of it below `parent`, also for whoever has such mappings of his own.
    template <class T>
    static T* MakeWidget(const std::vector<ContentInfoMapping>& mappings, RewardItem::RewardUIType type,
                         engine::SceneObject& parent) {
        const T* const original = ComponentIn<T>(mappings, type);
        if (!original) return nullptr;
        T& widget = engine::Instantiate(*original, &parent);
        widget.sceneObject().SetActive(true);
        return &widget;
    }

    void OnCreated() override { LazyInit(); }

protected:
    // What of it can be shown: without named cards that nobody knows.
    struct Contents {
        explicit Contents(const GachaPotentialRewards& rewards);
        bool NamedHasChance() const { return named && !named->IsGuaranteed(); }
        bool HasDropsByChance() const { return !maybe.empty() || !oneOfThese.empty(); }

        std::vector<std::pair<CurrencyType, CurrencyDropData>> currencies;
        std::vector<DroppableUnitStack> sure, maybe;
        std::vector<std::vector<DroppableUnitStack>> oneOfThese;
        std::optional<DroppableUnitStack> named;
        int currencyEntries;  // with those of which nothing is sure
    };
    // Where a group goes, and its header.
    struct Place {
        engine::SceneObject* content = nullptr;
        engine::SceneObject* header = nullptr;
    };

    virtual void Clear();
    virtual Place CurrentPlace() const { return {&RewardsParent(), &RewardsParent()}; }
    virtual Place PlaceFor(int /*itemCount*/) { return CurrentPlace(); }  // of a new group with so many widgets
    virtual void EndStep() {}  // the sure things are complete, or those with a chance
    virtual void ShowAll() {}  // everything is there
    virtual bool ShowsChancesOf(const Contents& contents) const = 0;
    virtual const char* HeaderOfOneOfThese() const = 0;
    virtual void MakeNamedCard(const DroppableUnitStack& card, engine::SceneObject& parent) = 0;
    virtual void FeaturedCardWasAdded(engine::SceneObject& /*spotOrGroup*/) {}
    virtual bool ShowsGeneralsLarge() const { return false; }

    template <class T>
    T* MakeWidget(RewardItem::RewardUIType type, engine::SceneObject& parent) const {
        return MakeWidget<T>(m_contentTemplateMappings, type, parent);
    }
    engine::SceneObject& RewardsParent() const { return m_rewardsParent->sceneObject(); }
    engine::SceneObject* FeaturedSpot() const {
        return m_specificUnitParent ? &m_specificUnitParent->sceneObject() : nullptr;
    }
    int GroupsCreated() const { return m_groupsCreated; }
    void MoveFeaturedSpotTo(engine::SceneObject& parent) const;

private:
    void LazyInit();
    static engine::SceneObject* TemplateIn(const std::vector<ContentInfoMapping>& mappings,
                                           RewardItem::RewardUIType type);
    template <class T>
    static T* ComponentIn(const std::vector<ContentInfoMapping>& mappings, RewardItem::RewardUIType type) {
        engine::SceneObject* const original = TemplateIn(mappings, type);
        return original ? original->GetComponent<T>() : nullptr;
    }

    void AddGuaranteed(const Contents& contents);
    void AddLargeGeneral(const Contents& contents, const Place& place);
    void AddCurrencies(const Contents& contents, engine::SceneObject& group) const;
    void AddChances(const Contents& contents);
    void AddMaybes(const Contents& contents, engine::SceneObject* combined);
    void AddOneOfThese(const Contents& contents, engine::SceneObject* combined);
    void AddDrop(const DroppableUnitStack& drop, engine::SceneObject& group, bool divided);
    void AddCards(const DroppableUnitStack& drop, engine::SceneObject& group, bool divided,
                  RewardItem::RewardUIType type = RewardItem::RewardUIType::QualityStack,
                  RarityColors::SpriteType size = RarityColors::SpriteType::Standard) const;
    void AddFeaturedCard(const DroppableUnitStack& card, engine::SceneObject& group);

    engine::SceneObject& AddGroupWithHeader(const std::string& header, const Place& place);
    engine::SceneObject& AddHeader(const std::string& text, engine::SceneObject& parent) const;

    engine::Ref<engine::RectTransform> m_rewardsParent;
    std::vector<ContentInfoMapping> m_contentTemplateMappings;
    CurrencyFormatOptions m_currencyFormat;
    GachaStackFormatOptions m_gachaStackFormat;
    bool m_combineChanceRewards = false;
    bool m_showChancePercentage = true;
    bool m_separateFeaturedUnitChance = false;
    HeaderGroupRelation m_headerGroupRelation = HeaderGroupRelation::Siblings;
    bool m_displayXorChanceDividers = true;
    engine::Ref<UIText> m_headerTemplate;
    engine::Ref<engine::RectTransform> m_rewardsGroupTemplate, m_groupSeparatorTemplate;
    engine::Ref<engine::RectTransform> m_specificUnitParent;  // for a named card or a large general; may be missing
    engine::Ref<engine::SceneObject> m_orSeparatorTemplate;

    int m_gachaTier = -1;
    bool m_init = false;
    bool m_guaranteedRewardsOnly = true;  // without templates for headers and groups
    int m_groupsCreated = 0;
    engine::Ref<engine::SceneObject> m_featuredHome;  // where the spot lies while it holds nothing
};
