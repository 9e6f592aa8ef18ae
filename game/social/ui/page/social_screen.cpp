#include "game/social/ui/page/social_screen.h"

#include <utility>

#include "game/audio/playback/audio_controller.h"
#include "game/core/text/text.h"
#include "game/frontend/player/profile_dialog.h"
#include "game/meta/store/model/purchases/virtual_currency_topup_checker.h"
#include "game/online/providers/property_provider.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/model/player_messages.h"
#include "game/social/model/donations/card_donation_helper.h"
#include "game/social/model/guilds/guild_dialogs.h"
#include "game/social/model/guilds/guilds_provider.h"
#include "game/social/model/players/player_dialogs.h"
#include "game/social/ui/page/guild_creation_panel.h"
#include "game/ui/standard_dialogs/ask.h"
#include "game/ui/standard_dialogs/info.h"
#include "game/widgets/dialogs/feed_dialogs.h"

namespace {

// True: the player can't pay for a guild, and a dialog tells so. Without a price the backend has the last word.
bool LacksPriceOfGuild() {
    const std::optional<FoundingPrice> price = PriceOfFounding();
    return price && VirtualCurrencyTopupChecker::DisplayTopupIfNeeded(price->currency, price->amount, false);
}

}  // namespace

void SocialScreen::Describe(engine::TypeBuilder<SocialScreen>& type) {
    type.Class<CorvaneCarouselScreen>("SocialScreen");
    ENGINE_FIELDS(m_guildlessScreenRoot, m_guildedScreenRoot, m_tabGroup, m_chatNotifications, m_requestBlockTimer,
                  m_audioOnJoined, m_audioOnLeft);
    type.Operation("ActivatePage", &SocialScreen::ActivatePage);
    type.Operation("OnGuildConfigClicked", &SocialScreen::OnGuildConfigClicked);
    type.Operation("ShowPlayerFeed", &SocialScreen::ShowPlayerFeed);
    type.Operation("OnCreateCardDonationRequestClicked", &SocialScreen::OnCreateCardDonationRequestClicked);
    type.Operation("OnCreateCardDonationRequestClickedWhileDisabled",
                   &SocialScreen::OnCreateCardDonationRequestClickedWhileDisabled);
}

// --- Its life

void SocialScreen::OnCreated() {
    CorvaneCarouselScreen::OnCreated();
    m_guildlessScreenRoot->SetActive(false);
    m_guildedScreenRoot->SetActive(false);
    m_chatNotifications->SetCounterVisible(true);
    m_playerGuildState = SocialDataStore::Instance()->PlayerGuildState();
    ApplyGuildState();
    RefreshCardDonationBlockTimer();
    m_listening.To(Messages::OnPlayerDataRefreshed, this, &SocialScreen::RefreshCardDonationBlockTimer);
}

void SocialScreen::OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    CorvaneCarouselScreen::OnShowStarted(payload, stackInteraction);
    if (IsLocked()) return;
    if (const engine::Ref<GuildsProvider> guilds = GuildsProvider::Instance()) guilds->RefreshAll();
    const auto* const wanted = payload.As<SocialScreenPayload>();
    if (wanted && !wanted->pageId.empty()) ActivatePage(wanted->pageId);
    CardDonationHelper::TryCleanupDonationAndDisplayCompletionDialog<SocialScreen>();
}

void SocialScreen::Process(float timeStep) {
    CorvaneCarouselScreen::Process(timeStep);
    if (!IsLocked()) SocialDataStore::Instance()->UpdateActiveChestEvents(true);
}

void SocialScreen::OnUpdate() {
    CorvaneCarouselScreen::OnUpdate();
    if (IsLocked()) return;
    const PlayerGuildState state = SocialDataStore::Instance()->PlayerGuildState();
    if (state == m_playerGuildState) return;
    const PlayerGuildState before = std::exchange(m_playerGuildState, state);
    ApplyGuildState();
    if (before == PlayerGuildState::Unknown || state == PlayerGuildState::Unknown) return;
    AudioController::Play(state == PlayerGuildState::InGuild ? m_audioOnJoined : m_audioOnLeft);
}

void SocialScreen::ApplyGuildState() {
    if (m_playerGuildState == PlayerGuildState::Unknown) return;
    const bool isInGuild = m_playerGuildState == PlayerGuildState::InGuild;
    m_guildlessScreenRoot->SetActive(!isInGuild);
    m_guildedScreenRoot->SetActive(isInGuild);
    if (!isInGuild) {
        m_selectDefaultTab = m_wasUnguilded = true;
        return;
    }
    if (m_selectDefaultTab) m_tabGroup->ActivatePage(m_wasUnguilded ? c_profileTabPageId : c_defaultTabPageId);
    m_selectDefaultTab = m_wasUnguilded = false;
}

void SocialScreen::ActivatePage(const std::string& pageId) {
    // The group knows nothing of a page that isn't there: then the first one is shown, not none.
    if (m_selectDefaultTab) m_tabGroup->ActivateFirstAvailablePage();
    m_tabGroup->ActivatePage(pageId);
    m_selectDefaultTab = false;
}

std::optional<SocialScreen::NotificationDisplay> SocialScreen::GetNotificationDisplay() const {
    if (IsLocked()) return std::nullopt;
    const engine::Ref<SocialDataStore> store = SocialDataStore::Instance();
    const FeedPtr feed =
        store->LocalPlayerIsInGuild() ? store->GetFeed(FeedType::Guild, store->CurrentGuildId()) : nullptr;
    const int invites = feed ? feed->GetCountOfEventTypeInFeed<FeedEventMembershipInvite>() : 0;
    m_chatNotifications->SetNotificationCounterDisplay(invites);
    return NotificationDisplay{invites + (store->GetClaimableGuildChestEvent() ? 1 : 0)};
}

void SocialScreen::RefreshCardDonationBlockTimer() {
    if (!m_requestBlockTimer) return;
    const std::optional<QM::DateTime> end = CardDonationHelper::GetCardRequestBlockData().endTime;
    m_requestBlockTimer->sceneObject().SetActive(end.has_value());
    if (end) m_requestBlockTimer->SetEndTime(*end);
}

// --- What its rows and buttons open

void SocialScreen::ShowGuildMemberProfile(const std::string& playerId) {
    const engine::Ref<SocialDataStore> store = SocialDataStore::Instance();
    const GuildPtr& guild = store->CurrentGuild();
    const SocialPlayerPtr member = guild ? guild->GetMember(playerId) : nullptr;
    if (!member) return store->ShowArbitraryPlayerProfile(playerId);
    if (member->IsLocalPlayer()) return UIDialog_PlayerProfile::Enqueue();
    using Profile = DialogDefinition_RemotePlayerProfile;
    Profile(member, guild->Profile(), Profile::View::Guild).EnqueueNow();
}

void SocialScreen::ShowGuildConfigDialog() {
    const GuildPtr& guild = SocialDataStore::Instance()->CurrentGuild();
    DialogDefinition_ConfigureGuild(guild ? guild->Profile() : nullptr).EnqueueNow();
}

void SocialScreen::OnGuildRowClicked(const std::string& guildId) {
    if (const GuildPtr guild = SocialDataStore::Instance()->GetGuild(guildId)) {
        DialogDefinition_JoinGuild(guild->Profile()).EnqueueNow();
    } else {
        Ask({.title = "STR_ERROR", .body = "STR_USER_ERROR_GUILD_NOT_FOUND", .buttons = {Yes("STR_OK")}});
    }
}

void SocialScreen::OnGuildConfigClicked() {
    if (!SocialDataStore::Instance()->LocalPlayerIsInGuild() && LacksPriceOfGuild()) return;
    ShowGuildConfigDialog();
}

void SocialScreen::ShowPlayerFeed() {
    DialogDefinition_PlayerFeed(GameServerBackend::Instance()->UserId()).EnqueueNow();
}

void SocialScreen::OnCreateCardDonationRequestClicked() {
    CardDonationHelper::TryOpenNewCardDonationRequest();
}

void SocialScreen::OnCreateCardDonationRequestClickedWhileDisabled() {
    const CardDonationSettings* const rules = PropertyProvider::CardDonationSettings();
    DialogDefinition_Info(true, QM::Text::Get("STR_WHATSNEW_2_0_SLIDE_D_TITLE"),
                          QM::Text::GetFormatted("STR_USER_ERROR_DONATION_REQUEST_GUILD_MEMBER_DURATION_TOO_SHORT",
                                                 rules ? rules->minGuildMembershipTimeBeforeDonatingInHours : 0),
                          QM::Text::Get("STR_OK"))
        .EnqueueNow();
}
