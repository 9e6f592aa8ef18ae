/*
 * Builds a row of entries from a list of rewards and explains a lone reward in a tooltip.
 * ShowGenericRewards clears the old entries, stores the new rewards and starts the Build routine,
 * which makes an entry for each reward it can show and reveals them a frame later. The stored
 * rewards outlive the build: a refresh of the player data builds the list again from them, and
 * UIRewardsTooltipDisplayer reads them to choose its tooltip. Entries are copies of templates,
 * except comets, which their look spawns.
 */
#include "game/frontend/rewards/rewards_list.h"

#include <initializer_list>
#include <utility>

#include "game/core/text/text.h"
#include "game/meta/chests/records/gacha_definition.h"
#include "game/player/model/currencies.h"
#include "game/player/model/player_messages.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"

namespace {

// Finds the look of a chest in two steps: from its type to the definition, then from a display id
// to the look. The override id counts only if the caller asks for it and it is not empty;
// otherwise the visual display id decides. Without looks or a definition the result is null.
const GachaRewardDataMapping* CometLook(const GachaRewardData* looks, const std::string& gachaBoxType,
                                        bool withOverride) {
    const GachaDefinition* const chest = GachaDefinitions::Instance().GetDefinitionByType(gachaBoxType);
    if (!looks || !chest) return nullptr;
    const bool overrides = withOverride && !chest->gachaBoxDisplayOverride.empty();
    return looks->FindDataForGacha(overrides ? chest->gachaBoxDisplayOverride : chest->GetVisualDisplayId());
}

template <class Entry>
Entry* MakeRewardEntry(const engine::Ref<Entry>& original, const engine::Ref<engine::RectTransform>& parent) {
    if (!original || !parent) return nullptr;
    Entry& entry = engine::Instantiate(*original, &parent->sceneObject());
    // The original may have been switched off by Init, and a copy would start out hidden as well.
    entry.sceneObject().SetActive(true);
    return &entry;
}

// True means that an entry was found below the root, and onDismissed has then been handed to it.
// On false the callback has not been passed on.
template <class Entry>
bool ExplainFirstEntry(const engine::SceneObject& root, std::function<void()> onDismissed) {
    const Entry* const entry = root.GetComponentBelow<Entry>();
    if (entry) entry->DisplayRewardTooltip(std::move(onDismissed));
    return entry != nullptr;
}

}  // namespace

void UIRewardsList::Describe(engine::TypeBuilder<UIRewardsList>& type) {
    type.Class<engine::Component>("UIRewardsList");
    ENGINE_FIELDS(m_contentsParent_All, m_contentsParent_Units, m_contentsParent_Currencies, m_contentsParent_Comets,
                  m_contentTemplateCurrency, m_contentTemplateUnit, m_gachaRewardData, m_thousandSeparators);
}

void UIRewardsList::OnCreated() {
    Init();
    m_listening.To(Messages::OnPlayerDataRefreshed, this, &UIRewardsList::RefreshGenericRewards);
}

void UIRewardsList::OnDestroyed() {
    // Ends the subscription made in OnCreated, so that no refresh message reaches a destroyed
    // list.
    m_listening.Stop();
}

// Runs its body once; the flag is raised at the start, and later calls return at once.
void UIRewardsList::Init() {
    if (std::exchange(m_initialised, true)) return;
    // One common parent replaces the three separate ones, even where those were set. The rest of
    // the code then needs to know only the three.
    if (m_contentsParent_All)
        m_contentsParent_Units = m_contentsParent_Currencies = m_contentsParent_Comets =
            std::exchange(m_contentsParent_All, nullptr);
    for (engine::Component* original :
         std::initializer_list<engine::Component*>{m_contentTemplateCurrency.Get(), m_contentTemplateUnit.Get()}) {
        // An original that stands in the scene would appear as an extra reward, so it is hidden.
        // One that counts as a template is left as it is.
        if (original && !original->sceneObject().IsTemplate()) original->sceneObject().SetActive(false);
    }
}

// The directors belong to the entries being destroyed, so both lists are emptied together.
void UIRewardsList::ResetView() {
    for (const auto& entry : std::exchange(m_instantiatedRewards, {})) engine::Destroy(entry.Get());
    m_availablePlayableDirectors.clear();
}

void UIRewardsList::ForgetRewards() {
    // Stopped first, so that a build still waiting for its frame cannot reveal the parents in the
    // midst of the clearing.
    engine::Routines::Stop(m_build);
    ResetView();
    m_rewardsArray.clear();
}

// Calls Init itself, so it also works before OnCreated has run. The new items are stored only
// after ForgetRewards, which empties m_rewardsArray.
void UIRewardsList::ShowGenericRewards(std::vector<RewardItem> items) {
    Init();
    ForgetRewards();
    m_rewardsArray = std::move(items);
    m_build = engine::Routines::Start(Build(this));
}

void UIRewardsList::RefreshGenericRewards() {
    // The argument is passed by value, and the copy is needed: ShowGenericRewards clears
    // m_rewardsArray before it stores the items again. An empty list has nothing to rebuild.
    if (!m_rewardsArray.empty()) ShowGenericRewards(m_rewardsArray);
}

// Takes the list as a Ref by value, which the coroutine keeps across its wait. Rewards that yield
// no entry are skipped, so there may be fewer entries than rewards.
engine::Routine UIRewardsList::Build(engine::Ref<UIRewardsList> list) {
    for (const RewardItem& item : list->m_rewardsArray) {
        engine::SceneObject* const entry = list->CreateEntry(item);
        if (!entry) continue;
        list->m_instantiatedRewards.emplace_back(entry);
        if (auto* const director = entry->GetComponent<engine::TimelinePlayer>())
            list->m_availablePlayableDirectors.emplace_back(director);
    }
    // Everything is made while the parents are still to be shown; they stay off until the next
    // frame and then appear with all entries at once.
    list->ShowParents(false);
    co_await engine::NextFrame{};
    // The list may have been destroyed during the wait, hence the test before it is used again.
    if (list) list->ShowParents(true);
}

void UIRewardsList::ShowParents(bool shown) const {
    // With a common parent all three are the same object, which is then set to the same state
    // three times.
    for (const auto& parent : {m_contentsParent_Units, m_contentsParent_Currencies, m_contentsParent_Comets}) {
        if (parent) parent->sceneObject().SetActive(shown);
    }
}

// Null stands for "nothing to show", be it an unhandled kind of reward, a missing template or
// parent, or a comet without a look. Build relies on this to skip it.
engine::SceneObject* UIRewardsList::CreateEntry(const RewardItem& item) {
    switch (item.GetRewardType()) {
        case RewardItem::RewardType::Unit:
            return CreateUnitUIEntry(item.UnitId(), item.AmountToGive());
        case RewardItem::RewardType::GachaImmediate:
            return CreateImmediateGachaUIEntry(item.InstantGachaBoxId());
        case RewardItem::RewardType::Currency:
            return CreateCurrencyUIEntry(CurrencyHelper::GetCurrencyTypeFromString(item.CurrencyType()),
                                         item.AmountToGive());
        default:
            return nullptr;
    }
}

engine::SceneObject* UIRewardsList::CreateCurrencyUIEntry(CurrencyType currencyType, int amount) {
    ContentInfoCurrency* const entry = MakeRewardEntry(m_contentTemplateCurrency, m_contentsParent_Currencies);
    if (!entry) return nullptr;
    entry->Init(currencyType, amount, ContentInfoCurrency::NumberFormat::NumberOnly, ContentInfoWidget::XFormat::JustX,
                ContentInfoCurrency::SubtitleMode::NoSubtitle, m_thousandSeparators);
    return &entry->sceneObject();
}

engine::SceneObject* UIRewardsList::CreateUnitUIEntry(const std::string& unitId, int count) {
    ContentInfoUnit* const entry = MakeRewardEntry(m_contentTemplateUnit, m_contentsParent_Units);
    if (!entry) return nullptr;
    entry->Init(unitId, count, ContentInfoUnit::NumberFormat::NumberOnly, ContentInfoWidget::XFormat::JustX,
                ContentInfoUnit::SubtitleMode::NoSubtitle);
    return &entry->sceneObject();
}

// Asks for the look without the override, whereas the tooltip for the same chest asks for it with
// the override. The two can therefore use different looks.
engine::SceneObject* UIRewardsList::CreateImmediateGachaUIEntry(const std::string& instantGachaId) {
    const auto* const look = CometLook(GachaRewardData(), instantGachaId, false);
    engine::SceneObject* const comet =
        look && m_contentsParent_Comets ? look->SpawnComet(m_contentsParent_Comets->sceneObject()) : nullptr;
    if (!comet) return nullptr;
    return comet;
}

void UIRewardsTooltipDisplayer::Describe(engine::TypeBuilder<UIRewardsTooltipDisplayer>& type) {
    type.Class<engine::Component>("UIRewardsTooltipDisplayer");
    // The name offered to the scene differs from the method that it runs: a binding to this name
    // ends in OnClicked.
    type.Operation("TryDisplayFirstAvailableRewardTooltip", &UIRewardsTooltipDisplayer::OnClicked);
}

// Explains a list of exactly one reward; none, or two and more, give false. The size test also
// protects the calls to front(). The UIRewardsList must sit on the same object, and the entries
// are searched for below it.
bool UIRewardsTooltipDisplayer::TryDisplayFirstAvailableRewardTooltip(std::function<void()> onDismissed) {
    const auto* const list = GetComponent<UIRewardsList>();
    if (!list || list->GenericRewards().size() != 1) return false;
    switch (list->GenericRewards().front().GetRewardType()) {
        case RewardItem::RewardType::GachaImmediate:
            return TryDisplayCometTooltip(*list, std::move(onDismissed));
        case RewardItem::RewardType::Currency:
            return ExplainFirstEntry<ContentInfoCurrency>(sceneObject(), std::move(onDismissed));
        case RewardItem::RewardType::Unit:
            return ExplainFirstEntry<ContentInfoUnit>(sceneObject(), std::move(onDismissed));
        default:
            return false;
    }
}

// Needs no spawned entry: icon and look come from the chest's definition, and the texts are the
// same for all comets. If it returns false, onDismissed has not been used.
bool UIRewardsTooltipDisplayer::TryDisplayCometTooltip(const UIRewardsList& list, std::function<void()> onDismissed) {
    const auto* const look = CometLook(list.GachaRewardData(), list.GenericRewards().front().InstantGachaBoxId(), true);
    if (!look || !CorvaneTooltip::Instance()) return false;
    CorvaneTooltip::Instance()->ShowStandardMode(
        QM::Text::Get("STR_STORE_SECTION_COMETS"), QM::Text::Get("STR_TOOLTIP_EVENT_COMETS"), look->CometIcon(),
        engine::RectTransform::Of(sceneObject()), std::move(onDismissed), true);
    return true;
}
