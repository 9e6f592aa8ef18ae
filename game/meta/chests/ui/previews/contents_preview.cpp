/*
 * Fills a panel with the contents of a chest, split into what is sure and what has a chance.
 * Populate sets up once, clears the last fill, sorts the rewards into a Contents, adds the groups
 * and shows them. Groups are copies of templates, and widgets are made for the drops inside them.
 * A featured spot, if there is one, is a single object that moves between parents from fill to
 * fill, so its first parent is remembered.
 */
#include "game/meta/chests/ui/previews/contents_preview.h"

#include <algorithm>
#include <cmath>
#include <initializer_list>
#include <utility>

#include "game/core/text/text.h"
#include "game/core/utilities/extension_methods.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/player/model/currencies.h"
#include "game/ui/text/label_format.h"

namespace {

std::string ChanceOfHeader(float chance) {
    return FormatLabel(QM::Text::Get(ContentsPreview::c_strId_percentChanceOf), PercentOf(chance));
}

// Only drops of a specific unit name a unit that the configuration can lack; those are filtered
// out before anything is laid out.
bool IsUnknownCard(const DroppableUnitStack& drop) {
    return drop.StackType() == UnitStackType::specificUnit &&
           !GameConfigurationProvider::GetUnitDefinition(drop.unitId);
}

bool IsGeneral(const DroppableUnitStack& drop) {
    return drop.StackType() == UnitStackType::general;
}

engine::SceneObject& CopyBelow(const engine::SceneObject& original, engine::SceneObject& parent) {
    engine::SceneObject& copy = engine::Instantiate(original, &parent);
    // LazyInit may have switched the original off, and a copy would start out the same way.
    copy.SetActive(true);
    return copy;
}

}  // namespace

void ContentsPreview::ContentInfoMapping::Describe(engine::TypeBuilder<ContentInfoMapping>& type) {
    type.Record("GachaRewardsPreview.ContentInfoMapping");
    type.Field("type", &ContentInfoMapping::type);  // the macro would take it for the builder
    ENGINE_FIELDS(contentTemplate);
}

void ContentsPreview::CurrencyFormatOptions::Describe(engine::TypeBuilder<CurrencyFormatOptions>& type) {
    type.Record("GachaRewardsPreview.CurrencyFormatOptions");
    ENGINE_FIELDS(XFormat, NumberFormat, ThousandSeparators, SubtitleMode);
}

void ContentsPreview::GachaStackFormatOptions::Describe(engine::TypeBuilder<GachaStackFormatOptions>& type) {
    type.Record("GachaRewardsPreview.GachaStackFormatOptions");
    ENGINE_FIELDS(XFormat, SubtitleMode, Minimal);
}

void ContentsPreview::Describe(engine::TypeBuilder<ContentsPreview>& type) {
    type.Class<engine::Component>("ContentsPreview");
    ENGINE_FIELDS(m_rewardsParent, m_contentTemplateMappings, m_currencyFormat, m_gachaStackFormat,
                  m_combineChanceRewards, m_showChancePercentage, m_separateFeaturedUnitChance, m_headerGroupRelation,
                  m_displayXorChanceDividers, m_headerTemplate, m_rewardsGroupTemplate, m_groupSeparatorTemplate,
                  m_specificUnitParent, m_orSeparatorTemplate);
}

void ContentsPreview::SetItem(const RewardItem* item) {
    // With no item, the panel keeps what it showed before.
    if (item) Populate(item->GetGachaGuaranteedContents());
}

void ContentsPreview::LazyInit() {
    if (std::exchange(m_init, true)) return;
    // Groups need both templates. If either is missing, chances are left out and the sure rewards
    // go straight into the content place without a header.
    m_guaranteedRewardsOnly = !m_headerTemplate || !m_rewardsGroupTemplate;
    // Has to be read before the spot is first moved, since Clear puts it back there.
    if (FeaturedSpot()) m_featuredHome = FeaturedSpot()->Parent();
    if (m_guaranteedRewardsOnly) return;
    for (engine::Component* original : std::initializer_list<engine::Component*>{
             m_headerTemplate.Get(), m_rewardsGroupTemplate.Get(), m_groupSeparatorTemplate.Get()}) {
        // Originals that stand in the scene are hidden so that only their copies show.
        if (original && !original->sceneObject().IsTemplate()) original->sceneObject().SetActive(false);
    }
}

engine::SceneObject* ContentsPreview::TemplateIn(const std::vector<ContentInfoMapping>& mappings,
                                                 RewardItem::RewardUIType type) {
    // The first mapping of a type wins; a type without a mapping gives null.
    const auto found = std::ranges::find(mappings, type, &ContentInfoMapping::type);
    return found == mappings.end() ? nullptr : found->contentTemplate.Get();
}

// --- From first to last

void ContentsPreview::Populate(const GachaPotentialRewards& gachaPotentialRewards) {
    // Comes before Clear, which needs the remembered home of the featured spot.
    LazyInit();
    Clear();
    const Contents contents(gachaPotentialRewards);
    // A named card that only has a chance puts the chances before the guaranteed rewards;
    // otherwise the guaranteed ones lead.
    if (contents.NamedHasChance()) AddChances(contents);
    AddGuaranteed(contents);
    if (!contents.NamedHasChance()) AddChances(contents);
    m_gachaTier = gachaPotentialRewards.GachaTier;
    ShowAll();
}

// Copies the drop lists and trims them, so the rest of the layout sees only what can be shown.
// currencyEntries keeps the count that the rewards report, and isn't lowered when a currency is
// skipped below.
ContentsPreview::Contents::Contents(const GachaPotentialRewards& rewards)
    : sure(rewards.UnitDrops_Definitely()),
      maybe(rewards.UnitDrops_Maybe()),
      oneOfThese(rewards.UnitDrops_XorSets()),
      named(rewards.GetSpecificUnitChance()),
      currencyEntries(rewards.CurrencyCount()) {
    for (const engine::EnumMember& member : EnumTableOf(CurrencyType{}).members) {
        const std::optional<CurrencyType> currency = CurrencyHelper::Find(member.name);
        // A currency whose least amount is zero or less isn't sure, so it isn't listed.
        if (!currency || rewards.GetCurrencyDropData(*currency).MinDrop() <= 0) continue;
        currencies.emplace_back(*currency, rewards.GetCurrencyDropData(*currency));
    }
    std::erase_if(sure, IsUnknownCard);
    std::erase_if(maybe, IsUnknownCard);
    for (std::vector<DroppableUnitStack>& set : oneOfThese) std::erase_if(set, IsUnknownCard);
    // Runs after the cards were removed, since that can empty a set. An empty set would still
    // count towards the size given to PlaceFor.
    std::erase_if(oneOfThese, [](const auto& set) { return set.empty(); });
    if (named && IsUnknownCard(*named)) named.reset();
}

void ContentsPreview::Clear() {
    if (engine::SceneObject* const spot = FeaturedSpot()) {
        spot->SetActive(false);
        // Has to happen before the children of the rewards parent are destroyed, as the spot may
        // be one of them.
        spot->SetParent(m_featuredHome.Get(), engine::Keep::LocalValues);  // else it ends with what it was moved to
        QM::ExtensionMethods::DestroyActiveChildren(spot);
    }
    QM::ExtensionMethods::DestroyActiveChildren(&RewardsParent());
    // Back to zero so that the first group of the next fill gets no separator.
    m_groupsCreated = 0;
}

// --- What is sure

void ContentsPreview::AddGuaranteed(const Contents& contents) {
    if (contents.currencies.empty() && contents.sure.empty()) return;
    // The number of entries picks the place: 2 currencies and 3 card stacks ask for room for 5.
    const Place place = PlaceFor(contents.currencyEntries + static_cast<int>(contents.sure.size()));
    engine::SceneObject& group =
        m_guaranteedRewardsOnly ? *place.content : AddGroupWithHeader(QM::Text::Get(c_strId_guaranteed), place);

    // A named card that is sure goes into the featured spot, which then moves to the front of the
    // content place. Without a spot, this step is skipped.
    if (contents.named && !contents.NamedHasChance() && FeaturedSpot()) {
        AddFeaturedCard(*contents.named, group);
        MoveFeaturedSpotTo(*place.content);
    }
    if (ShowsGeneralsLarge() && FeaturedSpot()) AddLargeGeneral(contents, place);
    AddCurrencies(contents, group);
    for (const DroppableUnitStack& drop : contents.sure) {
        if (!ShowsGeneralsLarge() || !IsGeneral(drop)) AddCards(drop, group, false);
    }
    EndStep();
}

void ContentsPreview::AddLargeGeneral(const Contents& contents, const Place& place) {
    const auto general = std::ranges::find_if(contents.sure, IsGeneral);
    // Without a general among the sure drops, the spot stays as it is.
    if (general == contents.sure.end()) return;
    AddCards(*general, *FeaturedSpot(), false, RewardItem::RewardUIType::GenericGeneralGuaranteed,
             RarityColors::SpriteType::Large);
    FeaturedCardWasAdded(*FeaturedSpot());
    MoveFeaturedSpotTo(*place.content);
    FeaturedSpot()->SetActive(true);
}

void ContentsPreview::AddCurrencies(const Contents& contents, engine::SceneObject& group) const {
    for (const auto& [currency, drop] : contents.currencies) {
        auto* const widget = MakeWidget<ContentInfoCurrency>(RewardItem::RewardUIType::Currency, group);
        // A missing widget drops only this currency; the others are still added.
        if (!widget) continue;
        widget->Init(currency, drop, m_currencyFormat.NumberFormat, m_currencyFormat.XFormat,
                     m_currencyFormat.SubtitleMode, m_currencyFormat.ThousandSeparators);
    }
}

// --- What has a chance

void ContentsPreview::AddChances(const Contents& contents) {
    // Everything below may build groups, which needs the header and group templates.
    if (m_guaranteedRewardsOnly || !ShowsChancesOf(contents)) return;
    engine::SceneObject* combined = nullptr;
    if (m_combineChanceRewards) {
        // One shared group holds both kinds: 3 single drops and 2 sets ask for room for 5. If
        // there are no drops by chance, the content place is used without a header.
        const Place place = PlaceFor(static_cast<int>(contents.maybe.size() + contents.oneOfThese.size()));
        combined =
            contents.HasDropsByChance() ? &AddGroupWithHeader(QM::Text::Get(c_strId_chanceOf2), place) : place.content;
    }
    if (contents.named && m_separateFeaturedUnitChance) {
        AddFeaturedCard(*contents.named, AddGroupWithHeader(ChanceOfHeader(contents.named->Chance()), CurrentPlace()));
    }
    AddMaybes(contents, combined);
    AddOneOfThese(contents, combined);
    EndStep();
}

void ContentsPreview::AddMaybes(const Contents& contents, engine::SceneObject* combined) {
    // Without single drops there is still a group if a named card has a chance and doesn't get a
    // header of its own.
    if (contents.maybe.empty() && (!contents.NamedHasChance() || m_separateFeaturedUnitChance)) return;
    // The header shows one chance for the whole group, that of the first drop. When the list is
    // empty, the return above has left only the case of a named card with a chance, so its chance
    // can be read.
    const float chance = contents.maybe.empty() ? contents.named->Chance() : contents.maybe.front().Chance();
    engine::SceneObject& group =
        combined ? *combined
                 : AddGroupWithHeader(m_showChancePercentage ? ChanceOfHeader(chance) : QM::Text::Get(c_strId_chanceOf),
                                      PlaceFor(static_cast<int>(contents.maybe.size())));
    if (contents.NamedHasChance()) AddFeaturedCard(*contents.named, group);
    for (const DroppableUnitStack& drop : contents.maybe) AddDrop(drop, group, false);
}

// Each set counts as one entry for the place, however many drops it offers.
void ContentsPreview::AddOneOfThese(const Contents& contents, engine::SceneObject* combined) {
    if (contents.oneOfThese.empty()) return;
    engine::SceneObject& group = combined ? *combined
                                          : AddGroupWithHeader(QM::Text::Get(HeaderOfOneOfThese()),
                                                               PlaceFor(static_cast<int>(contents.oneOfThese.size())));
    for (const std::vector<DroppableUnitStack>& set : contents.oneOfThese) {
        for (const DroppableUnitStack& drop : set) {
            // Compares addresses and not values, so two equal drops in a set aren't both taken for
            // the last. A set of three gets dividers or separators after the first and second
            // drop, and none after the third.
            const bool isLast = &drop == &set.back();
            AddDrop(drop, group, m_displayXorChanceDividers && !isLast);
            if (m_orSeparatorTemplate && !isLast) CopyBelow(*m_orSeparatorTemplate, group);
        }
    }
}

// --- Widgets

void ContentsPreview::AddDrop(const DroppableUnitStack& drop, engine::SceneObject& group, bool divided) {
    // A specific unit goes to the featured spot if there is one, and not into the row of cards.
    if (drop.StackType() == UnitStackType::specificUnit) return AddFeaturedCard(drop, group);
    AddCards(drop, group, divided);
}

void ContentsPreview::AddCards(const DroppableUnitStack& drop, engine::SceneObject& group, bool divided,
                               RewardItem::RewardUIType type, RarityColors::SpriteType size) const {
    auto* const widget = MakeWidget<ContentInfoGachaCard>(type, group);
    // No widget could be made for this type, so the drop is left out.
    if (!widget) return;
    widget->Init(drop.StackType(), drop, m_gachaStackFormat.Minimal, m_gachaStackFormat.XFormat,
                 m_gachaStackFormat.SubtitleMode, divided, size);
}

void ContentsPreview::AddFeaturedCard(const DroppableUnitStack& card, engine::SceneObject& group) {
    // The spot takes precedence over the group that the caller passes. It is switched on here
    // because Clear switches it off.
    engine::SceneObject& parent = FeaturedSpot() ? *FeaturedSpot() : group;
    parent.SetActive(true);
    MakeNamedCard(card, parent);
    FeaturedCardWasAdded(parent);
}

// Needs a featured spot, which callers check first. Local values are kept, so the spot has the
// same offset and scale under any parent; index 0 puts it before its siblings.
void ContentsPreview::MoveFeaturedSpotTo(engine::SceneObject& parent) const {
    FeaturedSpot()->SetParent(&parent, engine::Keep::LocalValues);
    FeaturedSpot()->SetSiblingIndex(0);
}

// --- Groups

engine::SceneObject& ContentsPreview::AddGroupWithHeader(const std::string& header, const Place& place) {
    // Separators stand between groups only: three groups get two. They go below the rewards
    // parent, whichever place the group itself uses.
    if (m_groupSeparatorTemplate && m_groupsCreated > 0) {
        CopyBelow(m_groupSeparatorTemplate->sceneObject(), RewardsParent()).SetName("Separator");
    }
    ++m_groupsCreated;
    engine::SceneObject* parent = place.content;
    // Decides where the header goes and what the group hangs from. Siblings puts both into the
    // content place, HeaderIsParent puts the group below the header, and DifferentParents uses the
    // header place for the header.
    switch (m_headerGroupRelation) {
        case HeaderGroupRelation::Siblings:
            AddHeader(header, *place.content);
            break;
        case HeaderGroupRelation::HeaderIsParent:
            parent = &AddHeader(header, *place.content);
            break;
        case HeaderGroupRelation::DifferentParents:
            AddHeader(header, *place.header);
            break;
        // Nothing to add yet: the header goes into the group, which is created further down.
        case HeaderGroupRelation::GroupIsParent:
            break;
    }
    engine::SceneObject& group = CopyBelow(m_rewardsGroupTemplate->sceneObject(), *parent);
    group.SetName("Group__\"" + header + "\"");
    if (m_headerGroupRelation == HeaderGroupRelation::GroupIsParent) AddHeader(header, group);
    return group;
}

// The template must have its UIText on the object itself, since the text is set there without a
// search below it. The header is returned because the group may become its child.
engine::SceneObject& ContentsPreview::AddHeader(const std::string& text, engine::SceneObject& parent) const {
    engine::SceneObject& header = CopyBelow(m_headerTemplate->sceneObject(), parent);
    header.SetName("Header__" + text);
    header.GetComponent<UIText>()->SetText(text);
    return header;
}
