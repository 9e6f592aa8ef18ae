#include "game/social/ui/page/guild_creation_panel.h"

#include "game/core/text/text.h"
#include "game/online/providers/property_provider.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_messages.h"
#include "game/widgets/currency/currency_assets.h"

std::optional<FoundingPrice> PriceOfFounding() {
    const GuildConfigInfo* const guilds = PropertyProvider::GuildConfigInfo();
    if (!guilds) return std::nullopt;
    const auto currency = engine::EnumFromName<CurrencyType>(guilds->creationCost.currencyType);
    if (!currency || *currency == CurrencyType::UNKNOWN) return std::nullopt;
    return FoundingPrice{*currency, guilds->creationCost.amount};
}

std::string LabelOf(const FoundingPrice& price) {
    return QM::Format("{0} {1}", CurrencyAssets::GetInlineSprite(price.currency), price.amount);
}

void GuildCreationPanel::Describe(engine::TypeBuilder<GuildCreationPanel>& type) {
    type.Class<engine::Component>("GuildCreationPanel");
    ENGINE_FIELDS(m_lockedSubpanel, m_unlockedSubpanel, m_lockedLabelTitle, m_lockedLabelSubtitle, m_priceLabel,
                  m_exampleEmblem);
}

void GuildCreationPanel::OnEnabled() {
    m_listening.To(Messages::OnInventoryChanged, this, &GuildCreationPanel::UpdateState);
    m_listening.To(Messages::OnPlayerLeveledUp, this, &GuildCreationPanel::UpdateState);
    m_exampleEmblem->Refresh(GuildEmblemInstance());
    UpdateState();
}

void GuildCreationPanel::UpdateState() {
    const std::optional<FoundingPrice> price = PriceOfFounding();
    const PlayerData& player = PlayerManager::Player();
    const bool hasLevel = price && player.Level() >= PropertyProvider::GuildConfigInfo()->minCreationLevel;
    const bool canPay = price && player.CanAfford(price->currency, price->amount);
    m_lockedSubpanel->SetActive(!hasLevel || !canPay);
    m_unlockedSubpanel->SetActive(hasLevel && canPay);
    if (!price) return;
    m_priceLabel->SetText(LabelOf(*price));
    if (!hasLevel) return TellLevel(PropertyProvider::GuildConfigInfo()->minCreationLevel);
    if (!canPay) TellPrice(*price);
}

void GuildCreationPanel::TellLevel(int minimum) const {
    m_lockedLabelTitle->SetText(QM::Text::GetFormatted("STR_SOCIAL_GUILDS_CREATE_LOCKED_LEVEL_TITLE", minimum));
    m_lockedLabelSubtitle->SetText(QM::Text::GetFormatted("STR_SOCIAL_GUILDS_CREATE_LOCKED_LEVEL_SUBTITLE", minimum));
}

void GuildCreationPanel::TellPrice(const FoundingPrice& price) const {
    const CurrencyAssetSet& currency = CurrencyAssets::GetAssets(price.currency);
    const std::string text =
        QM::Format("{0}{1} {2}", price.amount, currency.GetInlineSprite(), currency.GetNameString());
    m_lockedLabelTitle->SetText(QM::Text::Get("STR_SOCIAL_GUILDS_CREATE_LOCKED_CURRENCY_TITLE"));
    m_lockedLabelSubtitle->SetText(QM::Text::GetFormatted("STR_SOCIAL_GUILDS_CREATE_LOCKED_CURRENCY_SUBTITLE", text));
}
