#include "game/frontend/cards/unit_tooltip.h"

#include <utility>

#include "game/audio/playback/audio_controller.h"
#include "game/core/components/input_qm.h"
#include "game/frontend/cards/parts.h"
#include "game/player/catalogue/unit_meta_data_index.h"
#include "game/player/model/player_manager.h"
#include "game/ui/text/data_binding.h"

namespace {

int TooltipLevel(const UnitDefinition& unit, const UnitStatsInfoPtr& statsOverride) {
    if (statsOverride) return statsOverride->unitLevel;
    const PlayerData& player = PlayerManager::Player();
    if (player.IsUnitOwned(unit.UnitId())) return player.GetUnitOrDefault(unit.UnitId()).level;
    return UnitUpgradeSettings::Current().GetDefaultLevel(&unit);
}

}  // namespace

void UnitTooltip::Describe(engine::TypeBuilder<UnitTooltip>& type) {
    type.Class<QM::SceneSingleton<UnitTooltip>>("UnitTooltip");
    ENGINE_FIELDS(m_rootTweenGroup, m_statList, m_statsTabGroup, m_abilityTab, m_tabButtons, m_rarityColors,
                  m_showSound, m_dismissSound);
    type.Member("UnitName", &UnitTooltip::UnitName);
    type.Member("UnitSubtitle", &UnitTooltip::UnitSubtitle);
    type.Member("UnitDescription", &UnitTooltip::UnitDescription);
    type.Member("AbilityName", &UnitTooltip::AbilityName);
    type.Member("AbilityDescription", &UnitTooltip::AbilityDescription);
    type.Member("RarityColor", &UnitTooltip::RarityColor);
    type.Member("CardImage", &UnitTooltip::CardImage);
    type.Member("IsShowingAbility", &UnitTooltip::IsShowingAbility);
    type.Operation("OnCloseClicked", &UnitTooltip::OnCloseClicked);
    type.Operation("OnTabPressed", &UnitTooltip::OnTabPressed);
}

std::string UnitTooltip::UnitSubtitle() const {
    return m_shownUnit ? m_shownUnit->GetLevelAndQualityDescription(m_shownCard.level) : std::string();
}

engine::Color UnitTooltip::RarityColor() const {
    return m_shownUnit ? m_shownUnit->GetRarityColor(*m_rarityColors) : engine::Color{1, 1, 1, 1};
}

engine::Ref<engine::Sprite> UnitTooltip::CardImage() const {
    UnitMetaDataIndex* const index = m_shownUnit ? UnitMetaDataIndex::Instance() : nullptr;
    UnitMetaDataIndex::UnitMetaData* const art = index ? index->GetUnitMetaData(m_shownUnit->UnitId()) : nullptr;
    return art ? art->GetCardSprite() : nullptr;
}

void UnitTooltip::OnCreated() {
    OnAwake(this);
    UnitTooltipState::Set(this);
    for (const engine::Ref<Tweener>& tweener : m_rootTweenGroup->Tweeners) {
        if (tweener) tweener->sceneObject().SetActive(false);
    }
    SetEnabled(false);
}

void UnitTooltip::OnDestroyed() {
    if (&UnitTooltipState::Get() == this) UnitTooltipState::Set(nullptr);
    SceneSingleton::OnDestroyed();
}

void UnitTooltip::Show(const UnitDefinition& unitDef, const UnitStatsInfoPtr& unitStatsOverride,
                       std::function<void()> onTooltipClosed) {
    if (IsVisible() ? m_unitDef == &unitDef : m_rootTweenGroup->IsTweening()) return;
    m_unitDef = m_shownUnit = &unitDef;
    m_shownCard = {unitDef.UnitId(), TooltipLevel(unitDef, unitStatsOverride)};
    m_onTooltipClosed = std::move(onTooltipClosed);

    m_statList->Clear();
    ReleaseAsset();
    m_assetReference = FrontEndUnitLoader::Instance()->Request(unitDef.UnitId());

    m_rootTweenGroup->PlayOrSkip(true, false);  // first: the tabs must be active to be told anything
    OnTabPressed("overview");
    m_statsTabGroup->ActivateTab("overview", false);
    ShowCardPart(m_abilityTab, HasAbility());
    m_statsTabGroup->sceneObject().SetActive(HasAbility());  // one tab is no choice
    for (const engine::Ref<engine::Button>& button : m_tabButtons) button->SetInteractable(HasAbility());
    AudioController::Play(m_showSound);
    SetEnabled(true);
}

// Late, so that whoever else listens for the back key still finds it open in that frame.
void UnitTooltip::OnLateUpdate() {
    if (!m_container && m_assetReference && m_assetReference->UnitAsset().IsLoaded()) {
        m_container = m_assetReference->UnitAsset().FrontEndUnitContainer();
        ShowStats();
    }
    if (QM::Input_QM::IsBackButtonPressed()) OnCloseClicked();
}

void UnitTooltip::OnCloseClicked() {
    if (!IsVisible()) return;
    SetEnabled(false);
    m_unitDef = nullptr;
    m_rootTweenGroup->PlayReverse();
    AudioController::Play(m_dismissSound);
    if (const auto onClosed = std::exchange(m_onTooltipClosed, {})) onClosed();
}

void UnitTooltip::OnTabPressed(const std::string& tabName) {
    m_isShowingAbility = tabName == "ability";
    m_statList->SetStatTypeFilter(m_isShowingAbility ? StatSource::Ability : StatSource::Unit);
    ShowStats();
    DataBinding::MarkChanged(*this);
}

void UnitTooltip::ShowStats() {
    if (m_container) m_statList->SetCurrentUnit(m_unitDef, m_container.Get(), UpgradeMethod::Unset, m_shownCard);
}

void UnitTooltip::ReleaseAsset() {
    m_assetReference.reset();
    m_container = nullptr;
}
