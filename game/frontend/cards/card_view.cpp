#include "game/frontend/cards/card_view.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/time/clock.h"
#include "game/audio/playback/audio_controller.h"
#include "game/audio/playback/audio_object.h"
#include "game/core/text/text.h"
#include "game/frontend/cards/parts.h"
#include "game/frontend/cards/unit_tooltip.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/player/catalogue/unit_meta_data_index.h"
#include "game/player/model/player_manager.h"

void SimpleFrontEndCardView::Describe(engine::TypeBuilder<SimpleFrontEndCardView>& type) {
    type.Class<DataBindingView>("SimpleFrontEndCardView");
    DescribeSwitches(type);
    DescribeLayout(type);
    using View = SimpleFrontEndCardView;
    type.Member("UnitID", &View::UnitID);
    type.Member("UnlockedAtTier", &View::UnlockedAtTier);
    type.Member("NotFoundStringId", &View::NotFoundStringId);
    type.Member("Level", &View::Level);
    type.Member("QuantityOwned", &View::QuantityOwned);
    type.Member("QuantityRequiredForNextLevel", &View::QuantityRequiredForNextLevel);
    type.Member("ProgressToNextLevel", &View::ProgressToNextLevel);
    type.Member("QuantityOwnedString", &View::QuantityOwnedString);
    type.Member("ResourceCost", &View::ResourceCost);
    type.Member("BelowMaxLevel", &View::BelowMaxLevel);
    type.Member("LevelText", &View::LevelText);
    type.Member("UnlockText", &View::UnlockText);
    type.Member("NotFoundText", &View::NotFoundText);
    type.Member("ProgressAnchor", &View::ProgressAnchor);
    type.Operation("OnClicked", &View::OnClicked);
}

void SimpleFrontEndCardView::DescribeSwitches(engine::TypeBuilder<SimpleFrontEndCardView>& type) {
    ENGINE_FIELDS(ShowCurrentLevelContent, ShowLevelProgressContent, ShowResourceCostContent,
                  ShowUpgradeAvailableContent, ShowNewCardContent, ShowGeneralBorder, ShowTooltipWhenClicked,
                  ShowTooltipOnlyIfCurrentTierOrLess, ShowTopLockIcon, ShowCardBorder, ShowGeneralString,
                  ShowOwnedSheenAnimation, m_showHeroArt, m_sheenScrollRate, m_sheenCycleLength,
                  m_progressVerticalOffset, m_cardGainAnimationDuration, tickerAudio);
}

void SimpleFrontEndCardView::DescribeLayout(engine::TypeBuilder<SimpleFrontEndCardView>& type) {
    ENGINE_FIELDS(m_cardArt, m_frame, m_allianceIcon, m_typeIcon, m_placeholderArt, m_graveIcon, m_ruinIcon, m_dawnIcon,
                  m_stormIcon, m_generalIcon, m_heroIcon, m_summonIcon, m_spellIcon, m_troopIcon, m_frameMaterials,
                  m_frameSprites, m_generalFrameMaterial, m_generalExtras, m_legendaryExtras, m_epicExtras,
                  m_generalText, m_resourceCostGroup, m_currentLevelGroup, m_levelProgressGroup, m_newCardGroup,
                  m_mainDisplayGroup, m_lockedGroup, m_notFoundGroup, m_maxLevelGroup, m_tooltipClickArea, m_ownedIcon,
                  m_unownedIcon, m_lockedIcon, m_unownedOverlay, m_upgradeAvailableGroups, m_mainDisplayRect);
}

// --- What it shows

void SimpleFrontEndCardView::Setup(const std::string& unitID, DisplayContext context) {
    Setup(GameConfigurationProvider::GetUnitDefinition(unitID), context);
}

void SimpleFrontEndCardView::Setup(const UnitDefinition* unit, UnitStatsInfoPtr unitStats, DisplayContext context) {
    m_displayContext = context;
    m_unit = unit;
    m_unitStats = std::move(unitStats);
    m_mysteryCard.reset();
    ReadInventory();
}

void SimpleFrontEndCardView::Setup(UnitStatsInfoPtr unitStats, DisplayContext context) {
    Setup(unitStats ? GameConfigurationProvider::GetUnitDefinition(unitStats->unitId) : nullptr, unitStats, context);
}

void SimpleFrontEndCardView::Setup(const CardRewardData& mysteryCard) {
    Setup(nullptr, nullptr, DisplayContext::EverywhereElse);
    m_mysteryCard = mysteryCard;
}

void SimpleFrontEndCardView::ReadInventory() {
    const PlayerInventory* const inventory = m_unit ? PlayerManager::Player().Inventory() : nullptr;
    m_inventoryItem = inventory ? inventory->GetUnit(m_unit->UnitId()) : std::nullopt;
}

void SimpleFrontEndCardView::UpdateState() {
    ReadInventory();
    StatusIcon = m_inventoryItem ? StatusIconMode::Owned : StatusIconMode::Unowned;
}

std::string SimpleFrontEndCardView::NotFoundStringId() const {
    const bool isFromEvent = m_unit && m_unit->ColState() == UnitDefinition::CollectableState::EventReward;
    return isFromEvent ? "STR_CARD_NOT_FOUND_EVENT" : "STR_CARD_NOT_FOUND";
}

std::string SimpleFrontEndCardView::LevelText() const {
    return QM::Text::GetFormatted("STR_CARD_LEVEL", m_level);
}

std::string SimpleFrontEndCardView::UnlockText() const {
    return QM::Text::GetFormatted("STR_CARD_UNLOCKS_AT", UnlockedAtTier());
}

std::string SimpleFrontEndCardView::NotFoundText() const {
    return QM::Text::Get(NotFoundStringId());
}

// --- Refreshing

void SimpleFrontEndCardView::RefreshUI(int numCardsGained) {
    ReadInventory();
    StopRoutine(std::exchange(m_gainAnimation, {}));
    CountCards(numCardsGained);
    const bool isSpawnable = m_unit && m_unit->PlayerSpawnableDef();
    m_resourceCost = isSpawnable ? m_unit->ResourceCost() : 0;
    RefreshGroups();
    RefreshFrame();
    RefreshIcons();
    RefreshArt();
    RefreshBindings();
    if (numCardsGained > 0 && ShowUpgradeAvailableContent && ShowLevelProgressContent)
        m_gainAnimation = StartRoutine(AnimateGain(numCardsGained));
}

void SimpleFrontEndCardView::CountCards(int numCardsGained) {
    m_belowMaxLevel = true;
    if (!m_inventoryItem && !m_unitStats) {  // one card of them makes it the player's
        m_level = m_quantityOwned = m_quantityRequiredForNextLevel = 0;
        m_progressToNextLevel = 0;
        m_quantityOwnedString = "0";
        return;
    }
    const UnitUpgradeSettings& settings = UnitUpgradeSettings::Current();
    m_level = m_unitStats ? m_unitStats->unitLevel : m_inventoryItem->level;
    m_quantityOwned = m_inventoryItem ? m_inventoryItem->levelProgress - numCardsGained : 0;
    m_belowMaxLevel = m_level < settings.GetMaxLevel(m_unit);
    m_quantityRequiredForNextLevel = m_belowMaxLevel ? settings.GetLevelUpgradeCardCost(m_inventoryItem) : 0;
    m_progressToNextLevel = ProgressOf(m_quantityOwned);
    m_quantityOwnedString = std::to_string(m_quantityOwned);
    if (m_belowMaxLevel) m_quantityOwnedString += "/" + std::to_string(m_quantityRequiredForNextLevel);
}

float SimpleFrontEndCardView::ProgressOf(int held) const {
    if (m_quantityRequiredForNextLevel <= 0) return m_inventoryItem ? 1.0f : 0.0f;
    return std::clamp(static_cast<float>(held) / static_cast<float>(m_quantityRequiredForNextLevel), 0.0f, 1.0f);
}

void SimpleFrontEndCardView::RefreshGroups() {
    const bool canUpgrade = m_inventoryItem && m_inventoryItem->LevelUpgradeAvailableIgnoringSoftCurrency();
    const bool isMarkedNew = ShowNewCardContent && IsNewCard();  // that is enough for one card
    for (const Group& group : m_upgradeAvailableGroups)
        ShowCardPart(group, ShowUpgradeAvailableContent && canUpgrade && !isMarkedNew);
    ShowCardPart(m_currentLevelGroup, ShowCurrentLevelContent && (m_unitStats || m_inventoryItem));
    ShowCardPart(m_newCardGroup, IsDailyDeal() ? !m_inventoryItem : isMarkedNew);
    ShowCardPart(m_levelProgressGroup, ShowsProgress());
    if (m_mainDisplayRect) m_mainDisplayRect->SetOffsetMin({0, ShowsProgress() ? m_progressVerticalOffset : 0});
    ShowCardPart(m_lockedGroup, ShowLockedContent);
    ShowCardPart(m_maxLevelGroup, !m_belowMaxLevel);
    ShowCardPart(m_mainDisplayGroup, !ShowLockedContent && !ShowNotFoundContent);
    ShowCardPart(m_notFoundGroup, !IsDailyDeal() && ShowNotFoundContent);
    ShowCardPart(m_resourceCostGroup, m_resourceCost >= 1 && ShowResourceCostContent);
    ShowCardPart(m_generalText, !IsDailyDeal() && m_unit && m_unit->IsGeneral() && ShowGeneralString);
    ShowCardPart(m_tooltipClickArea, ShowTooltipWhenClicked);

    const bool isLocked = StatusIcon == StatusIconMode::Locked, isUnowned = StatusIcon == StatusIconMode::Unowned;
    ShowCardPart(m_ownedIcon, StatusIcon == StatusIconMode::Owned);
    ShowCardPart(m_lockedIcon, isLocked && ShowTopLockIcon);
    ShowCardPart(m_unownedIcon, isUnowned && ShowTopLockIcon);
    if (!ShowTopLockIcon) ShowCardPart(m_unownedOverlay, isLocked || isUnowned);
}

void SimpleFrontEndCardView::RefreshFrame() {
    const int rarity = m_mysteryCard ? m_mysteryCard->rarity : m_unit ? m_unit->Rarity() : 0;
    const bool isGeneral = m_mysteryCard ? m_mysteryCard->isGeneral : m_unit && m_unit->IsGeneral();
    ShowCardPart(m_generalExtras, isGeneral && ShowGeneralBorder);
    ShowCardPart(m_legendaryExtras, rarity == static_cast<int>(CardEnums::Rarity::Legendary) && ShowCardBorder);
    ShowCardPart(m_epicExtras, rarity == static_cast<int>(CardEnums::Rarity::Epic) && ShowCardBorder);

    const auto frames = std::min(std::ssize(m_frameMaterials), std::ssize(m_frameSprites));
    if (!m_frame || frames == 0) return;
    const auto index = static_cast<std::size_t>(isGeneral || rarity < 0 || rarity >= frames ? 0 : rarity);
    m_frame->SetSprite(m_frameSprites[index]);
    m_frame->sceneObject().SetActive(ShowCardBorder);
    const engine::Ref<engine::Material> material = isGeneral ? m_generalFrameMaterial : m_frameMaterials[index];
    if (std::exchange(m_lastFrameMaterial, material) != material) m_frame->SetMaterial(material);
    m_frame->OwnMaterial().SetKeyword("ENABLE_RING", m_unit && m_unit->IsHero() && m_showHeroArt);
}

void SimpleFrontEndCardView::RefreshIcons() {
    for (const auto& [image, icon] : {std::pair(m_allianceIcon, AllianceIcon()), std::pair(m_typeIcon, TypeIcon())}) {
        if (!image) continue;
        image->SetSprite(icon);
        image->sceneObject().SetActive(static_cast<bool>(icon));
    }
}

SimpleFrontEndCardView::Picture SimpleFrontEndCardView::AllianceIcon() const {
    switch (m_unit ? m_unit->GetAlliance() : UnitDefinition::Alliance::None) {
        case UnitDefinition::Alliance::Dawn:
            return m_dawnIcon;
        case UnitDefinition::Alliance::Storm:
            return m_stormIcon;
        case UnitDefinition::Alliance::Grave:
            return m_graveIcon;
        case UnitDefinition::Alliance::Ruin:
            return m_ruinIcon;
        case UnitDefinition::Alliance::None:
            break;
    }
    return nullptr;
}

SimpleFrontEndCardView::Picture SimpleFrontEndCardView::TypeIcon() const {
    if (!m_unit) return nullptr;
    if (m_unit->IsGroup()) return m_troopIcon;
    if (m_unit->IsSpell()) return m_spellIcon;
    if (m_unit->IsSummon()) return m_summonIcon;
    if (m_unit->IsHero() && m_showHeroArt) return m_heroIcon;
    return m_unit->IsGeneral() ? m_generalIcon : Picture();
}

void SimpleFrontEndCardView::RefreshArt() {
    if (!m_cardArt) return;
    UnitMetaDataIndex* const index = m_unit ? UnitMetaDataIndex::Instance() : nullptr;
    UnitMetaDataIndex::UnitMetaData* const art = index ? index->GetUnitMetaData(m_unit->UnitId()) : nullptr;
    const Picture standIn = m_mysteryCard ? m_mysteryCard->raritySprite : m_placeholderArt;
    m_cardArt->SetSprite(art ? Picture(art->GetCardSprite()) : standIn);
    m_cardArt->OwnMaterial().SetFloat("_CardArtYOfs", art && ShowsProgress() ? art->m_cardYOfsFE : 0.0f);
}

engine::Routine SimpleFrontEndCardView::AnimateGain(int numCardsGained) {
    const int previous = m_quantityOwned, target = previous + numCardsGained;
    for (float elapsed = 0; elapsed <= m_cardGainAnimationDuration;) {
        co_await engine::NextFrame{};
        elapsed += engine::Clock::DeltaTime();
        const float t = elapsed < m_cardGainAnimationDuration ? elapsed / m_cardGainAnimationDuration : 1;
        const auto shown =
            static_cast<int>(std::nearbyint(engine::Lerp(static_cast<float>(previous), static_cast<float>(target), t)));
        if (tickerAudio && shown != m_quantityOwned) {
            if (AudioObject* const tick = AudioController::Play(tickerAudio->AudioID_TickUpSound))
                tick->SetPitch(tickerAudio->AudioPitchCurve.Evaluate(t));
        }
        m_quantityOwned = shown;
        m_progressToNextLevel = engine::Lerp(ProgressOf(previous), ProgressOf(target), t);
        RefreshBindings();
    }
    m_gainAnimation = {};
    RefreshUI(0);
}

void SimpleFrontEndCardView::OnUpdate() {
    const bool isOn = ShowOwnedSheenAnimation && ShowNewCardContent && IsNewCard() && m_sheenCycleLength > 0;
    if (!m_cardArt || (!isOn && !m_sheenIsOn)) return;
    engine::Material& material = m_cardArt->OwnMaterial();
    if (std::exchange(m_sheenIsOn, isOn) != isOn) material.SetKeyword("ENABLE_SHEEN", isOn);
    if (!isOn) return;
    const float passed = std::fmod(engine::Clock::SinceSceneLoad() * m_sheenScrollRate, m_sheenCycleLength);
    material.SetFloat("_SheenTimer", m_sheenCycleLength - passed);
}

void SimpleFrontEndCardView::OnClicked() {
    if (OnClickCustomAction) OnClickCustomAction(m_unit);
    if (!ShowTooltipWhenClicked || !m_unit || !UnitTooltip::Instance()) return;
    if (ShowTooltipOnlyIfCurrentTierOrLess && PlayerManager::Player().Tier() < m_unit->UnlockedAtTier()) return;
    UnitTooltip::Instance()->Show(*m_unit, m_unitStats);
}
