/*
 * Plays the celebration of a level-up and pays its reward once the new number has been shown.
 * SetLevelUpInfo has to come before the panel is enabled, for OnEnabled fills the labels from that
 * info and starts the timed routine. The routine and OnDisabled both end in Pay, so a panel closed
 * early still pays. Disabling also drops the info, so each showing needs a new one.
 */
#include "game/player/ui/levels/level_up_panel.h"

#include "game/audio/playback/audio_controller.h"
#include "game/player/model/player_manager.h"
#include "game/player/ui/stats/tower_figures.h"
#include "game/widgets/currency/currency_assets.h"

void LevelUpPanel::Describe(engine::TypeBuilder<LevelUpPanel>& type) {
    type.Class<engine::Component>("LevelUpPanel");
    ENGINE_FIELDS(m_levelText, m_spireHealth, m_spireAttack, m_currencyText, m_currencyImage,
                  m_timeBeforeLevelTextChange, m_timeBeforeApplyCurrency, m_levelUpAudio);
}

void LevelUpPanel::OnEnabled() {
    if (!m_levelUpInfo) return;
    ShowTower();
    ShowCurrency();
    m_levelText->SetText(std::to_string(m_levelUpInfo->previousLevel));
    if (!m_levelUpAudio.empty()) AudioController::Play(m_levelUpAudio);
    StartRoutine(Animate());
}

void LevelUpPanel::ShowTower() const {
    const auto show = [](const engine::Ref<UIText>& label, int figure) {
        if (!label) return;
        label->SetText(std::to_string(figure));
        label->sceneObject().Parent()->SetActive(figure > 0);
    };
    // The figures follow the player's present level and not the info's newLevel, so the new level
    // must be given before the panel is enabled.
    const TowerFigures tower = TowerFigures::AtLevel(PlayerManager::Player().Level());
    show(m_spireHealth, tower.health);
    show(m_spireAttack, tower.damage);
}

// One currency stands for the whole reward: the more precious.
void LevelUpPanel::ShowCurrency() {
    const Currencies& reward = m_levelUpInfo->currencyReward;
    // With 5 hard and 200 soft the line reads 5; with 0 hard and 200 soft it reads 200.
    const bool isHard = reward.hardCurrency > 0;
    const int amount = isHard ? reward.hardCurrency : reward.softCurrency;
    // Cleared before the early return, or a reward without an amount would play the sound of the
    // one before.
    m_currencyAudio.clear();
    m_currencyText->sceneObject().Parent()->SetActive(amount > 0);
    if (amount <= 0) return;
    const CurrencyAssetSet& assets =
        CurrencyAssets::GetAssets(isHard ? CurrencyType::hardCurrency : CurrencyType::softCurrency);
    m_currencyText->SetText(std::to_string(amount));
    m_currencyImage->SetSprite(assets.UISprite);
    m_currencyAudio = assets.AudioID;
}

engine::Routine LevelUpPanel::Animate() {
    co_await engine::Seconds{m_timeBeforeLevelTextChange};
    // The info is tested again after the wait, since OnDisabled sets it to null.
    if (m_levelUpInfo) m_levelText->SetText(std::to_string(m_levelUpInfo->newLevel));
    co_await engine::Seconds{m_timeBeforeApplyCurrency};
    if (!m_currencyAudio.empty()) AudioController::Play(m_currencyAudio);
    Pay();
}

void LevelUpPanel::OnDisabled() {
    Pay();
    m_levelUpInfo = nullptr;
}

void LevelUpPanel::Pay() {
    if (!m_levelUpInfo) return;
    m_levelUpInfo->AwardCurrencyIfNotYetAwarded();
    m_levelUpInfo->SendAttributionAnalyticsIfNotYetSent();
}
