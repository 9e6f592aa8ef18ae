#include "game/platform/ui/links/deep_linking_manager.h"

#include <algorithm>
#include <charconv>
#include <iterator>
#include <memory>
#include <optional>

#include "engine/time/clock.h"
#include "game/frontend/deck/deck_screen.h"
#include "game/frontend/details/details_screen.h"
#include "game/frontend/player/profile_dialog.h"
#include "game/frontend/shell/ui_scene.h"
#include "game/meta/quests/ui/page/quests_screen.h"
#include "game/meta/store/ui/page/store_screen.h"
#include "game/platform/model/deeplink_tooltip_assets.h"
#include "game/platform/model/sharing/attribution_provider.h"
#include "game/player/model/player_manager.h"
#include "game/social/model/guilds/guild_dialogs.h"
#include "game/social/model/players/social_data_store.h"
#include "game/social/ui/page/social_screen.h"
#include "game/ui/input/pointer_input_module.h"
#include "game/ui/overlays/screen_fade.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/text/tag.h"
#include "game/ui/ui_surroundings.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"

namespace {

constexpr float c_screenSettleDownTime = 0.75f;  // seconds of real time
constexpr float c_tooltipWaitTime = 0.5f;

// "Store/dailyDeals"
struct LinkId {
    std::string place;
    std::optional<std::string> part;
};
LinkId Split(const std::string& id) {
    const std::size_t slash = id.find('/');
    if (slash == id.npos) return {id, std::nullopt};
    const std::size_t end = id.find('/', slash + 1);
    return {id.substr(0, slash), id.substr(slash + 1, end == id.npos ? end : end - slash - 1)};
}

std::optional<int> DeckIndexOf(const std::string& text) {
    int index = 0;
    const auto read = std::from_chars(text.data(), text.data() + text.size(), index);
    const bool isDeck = read.ec == std::errc() && read.ptr == text.data() + text.size() && index >= 0 &&
                        index < PlayerData::MaxEquippedDecks;
    return isDeck ? std::optional(index) : std::nullopt;
}

bool ScreensMove() {
    return ScreenManager::Instance() && ScreenManager::Instance()->IsActiveTransition();
}

template <class Screen>
bool IsShown() {
    return ScreenManager::Instance() && ScreenManager::Instance()->IsScreenActive<Screen>();
}

void Show(const std::string& screen, const ScreenPayload& payload = {}) {
    if (ScreenManager::Instance()) ScreenManager::Instance()->Show(screen, payload);
}

std::string FirstUnitOfDeck() {
    const std::vector<std::string> units = PlayerManager::Player().EquippedDeck().UnitIds();
    return units.empty() ? "" : units.front();
}

// Holds the feed's invitation fast, until the tooltip that speaks of it has gone or was never shown.
class PinnedInvitation {
public:
    explicit PinnedInvitation(engine::Ref<PinnableFeed> feed) : m_feed(feed) {
        if (m_feed) m_feed->SetFixedEntry("InvitePlayers");
    }
    ~PinnedInvitation() { Release(); }
    PinnedInvitation(const PinnedInvitation&) = delete;
    PinnedInvitation& operator=(const PinnedInvitation&) = delete;
    void Release() {
        if (m_feed) m_feed->ReleaseFixedEntry();
        m_feed = nullptr;
    }

private:
    engine::Ref<PinnableFeed> m_feed;
};

}  // namespace

// One way. Its end gives the input back, however it comes.
class DeepLinkingManager::Underway {
public:
    explicit Underway(DeepLinkingManager& manager) : m_manager(manager) { ++manager.m_waysUnderway; }
    ~Underway() { --m_manager.m_waysUnderway; }
    Underway(const Underway&) = delete;
    Underway& operator=(const Underway&) = delete;

private:
    DeepLinkingManager& m_manager;
    InputBlock m_block{"a link to another screen"};
};

void DeepLinkingManager::Describe(engine::TypeBuilder<DeepLinkingManager>& type) {
    type.Class<Singleton>("DeepLinkingManager");
}

void DeepLinkingManager::OnCreated() {
    OnAwake(this);
    DeepLinks::Set(this);
}

void DeepLinkingManager::OnDestroyed() {
    if (&DeepLinks::Get() == this) DeepLinks::Set(nullptr);
    Singleton::OnDestroyed();
}

// --- Ids

// What an id may begin with. Some places stand alone, others name a part: "Store/dailyDeals".
const DeepLinkingManager::Place* DeepLinkingManager::PlaceNamed(std::string_view name) {
    using Manager = DeepLinkingManager;
    using Part = const std::string&;
    static constexpr auto c_any = [](Part) { return true; };
    static constexpr Place c_places[] = {
        {"PlayerProfile", nullptr,
         [](Manager& to, Part, const Hint& h) { to.JumpToPlayerProfile(h.title, h.tooltip, h.locationId, h.iconId); }},
        {"InviteFriends", nullptr,
         [](Manager& to, Part, const Hint& h) { to.JumpToInviteFriends(h.title, h.tooltip, h.iconId); }},
        {"Achievements", nullptr,
         [](Manager& to, Part, const Hint& h) {
             to.JumpToAchievementsPanel(h.title, h.tooltip, h.locationId, h.iconId);
         }},
        {"VictoryRewardProgressionScreen", nullptr,
         [](Manager& to, Part, const Hint&) { to.JumpToVictoryRewardProgressionScreen(); }},
        {"Social", nullptr,
         [](Manager& to, Part, const Hint& h) { to.JumpToSocialScreen(h.title, h.tooltip, h.locationId, h.iconId); }},
        {"Store", c_any,
         [](Manager& to, Part tab, const Hint& h) {
             to.JumpToStoreScreen(tab, h.title, h.tooltip, h.locationId, h.iconId);
         }},
        {"Leaderboard", c_any,
         [](Manager& to, Part tab, const Hint& h) {
             to.JumpToLeaderboardScreen(tab, h.title, h.tooltip, h.locationId, h.iconId);
         }},
        {"Carousel", [](Part page) { return FrontEndUIScene::GetScreenIndex(page) >= 0; },
         [](Manager& to, Part page, const Hint& h) {
             to.JumpToCarouselScreen(page, h.title, h.tooltip, h.locationId, h.iconId);
         }},
        {"UnitDetails", c_any,
         [](Manager& to, Part unit, const Hint& h) {
             to.JumpToUnitDetails(unit, h.title, h.tooltip, h.locationId, h.iconId);
         }},
        {"EditDeck", [](Part deck) { return DeckIndexOf(deck).has_value(); },
         [](Manager& to, Part deck, const Hint& h) {
             const std::optional<int> index = DeckIndexOf(deck);
             if (index) to.JumpToEditDeck(*index, h.title, h.tooltip, h.locationId, h.iconId);
         }},
    };
    const auto* const found = std::ranges::find(c_places, name, &Place::name);
    return found == std::end(c_places) ? nullptr : found;
}

bool DeepLinkingManager::IsKnown(const std::string& id) {
    const auto [name, part] = Split(id);
    const Place* const place = PlaceNamed(name);
    return place && (!place->hasPart || (part && place->hasPart(*part)));
}

void DeepLinkingManager::JumpToDeepLinkWithID(const std::string& id, const std::string& title,
                                              const std::string& tooltip, const std::string& locationId,
                                              const std::string& iconId) {
    const auto [name, part] = Split(id);
    const Place* const place = PlaceNamed(name);
    if (place && (part || !place->hasPart)) place->jump(*this, part.value_or(""), {title, tooltip, locationId, iconId});
}

// --- On the way

engine::Routine DeepLinkingManager::Arrive(Condition isThere, bool& arrived) {
    constexpr float c_patience = 5;
    float secondsAtRest = 0;
    for (arrived = false; FrontEndPresence::Get().IsActive() && secondsAtRest < c_patience;) {
        if (isThere()) {
            arrived = true;
            co_return;
        }
        co_await engine::NextFrame{};
        secondsAtRest = ScreensMove() ? 0 : secondsAtRest + engine::Clock::UnscaledDeltaTime();
    }
}

engine::Routine DeepLinkingManager::Arrive(float settleSeconds, bool& arrived) {
    const Condition atRest = [] { return !ScreensMove(); };
    co_await Arrive(atRest, arrived);
    if (!arrived || settleSeconds == 0) co_return;
    co_await engine::RealSeconds{settleSeconds};
    arrived = FrontEndPresence::Get().IsActive();
}

engine::Routine DeepLinkingManager::DisplayTooltip(Hint hint, std::function<void()> dismissed) {
    if (hint.title.empty() || hint.tooltip.empty() || !CorvaneTooltip::Instance()) co_return;
    engine::Ref<engine::Sprite> icon;
    if (!hint.iconId.empty()) icon = DeeplinkTooltipAssets::GetTooltipSpriteById(hint.iconId);
    co_await engine::RealSeconds{c_tooltipWaitTime};
    if (!FrontEndPresence::Get().IsActive() || !CorvaneTooltip::Instance()) co_return;
    const UITag* const tag = hint.locationId.empty() ? nullptr : UITag::Find(hint.locationId);
    engine::RectTransform* const target = tag ? engine::RectTransform::Of(tag->sceneObject()) : nullptr;
    CorvaneTooltip::Instance()->ShowStandardMode(hint.title, hint.tooltip, icon, target, std::move(dismissed));
}

engine::Routine DeepLinkingManager::GoTo(std::function<void()> show, float settleSeconds, Hint hint) {
    const Underway underway(*this);
    show();
    bool arrived = false;
    co_await Arrive(settleSeconds, arrived);
    if (arrived) co_await DisplayTooltip(hint);
}

// --- The places

void DeepLinkingManager::JumpToCarouselScreen(const std::string& screenName, const std::string& title,
                                              const std::string& tooltip, const std::string& locationId,
                                              const std::string& iconId) {
    if (screenName.empty()) return;
    const std::string location = locationId == "DeckCard" ? "DeckCard_" + FirstUnitOfDeck() : locationId;
    StartRoutine(GoTo([screenName] { Show(screenName); }, 0, {title, tooltip, location, iconId}));
}

void DeepLinkingManager::JumpToStoreScreen(const std::string& tabName, const std::string& title,
                                           const std::string& tooltip, const std::string& locationId,
                                           const std::string& iconId) {
    const auto show = [tabName] { Show("StoreScreen", StoreScreen::ScrollPayload{tabName, -1}); };
    StartRoutine(GoTo(show, c_tooltipWaitTime, {title, tooltip, locationId, iconId}));
}

void DeepLinkingManager::JumpToLeaderboardScreen(const std::string& tabName, const std::string& title,
                                                 const std::string& tooltip, const std::string& locationId,
                                                 const std::string& iconId) {
    const auto show = [tabName] { Show("GlobalLeaderboardScreen", tabName); };
    StartRoutine(GoTo(show, 0, {title, tooltip, locationId, iconId}));
}

// Already there, it opens the panel without keeping the player from anything.
void DeepLinkingManager::JumpToAchievementsPanel(const std::string& title, const std::string& tooltip,
                                                 const std::string& locationId, const std::string& iconId) {
    constexpr const char* c_panel = "achievements";
    if (IsShown<QuestsScreen>()) {
        ScreenManager::Instance()->CurrentScreen()->OnShowStarted(c_panel, StackInteraction::PushOnto);
        StartRoutine(DisplayTooltip({title, tooltip, locationId, iconId}));
        return;
    }
    const auto show = [] {
        if (ScreenManager::Instance())
            ScreenManager::Instance()->Show<QuestsScreen>(c_panel, StackInteraction::Replace);
    };
    StartRoutine(GoTo(show, 0, {title, tooltip, locationId, iconId}));
}

void DeepLinkingManager::JumpToVictoryRewardProgressionScreen() {
    Show("VictoryRewardProgressionScreen");
}

void DeepLinkingManager::JumpToUnitDetails(const std::string& unitId, const std::string& title,
                                           const std::string& tooltip, const std::string& locationId,
                                           const std::string& iconId) {
    const PlayerInventory* const inventory = PlayerManager::Player().Inventory();
    if (unitId.empty() || !inventory || !inventory->GetUnit(unitId)) return;
    StartRoutine(GoToUnit(unitId, {title, tooltip, locationId, iconId}));
}

engine::Routine DeepLinkingManager::GoToUnit(std::string unitId, Hint hint) {
    const Underway underway(*this);
    Show("DeckScreen");
    bool arrived = false;
    co_await Arrive(c_screenSettleDownTime, arrived);
    if (!arrived) co_return;
    ScreenFade::Instance()->ForceToFadedOut(ScreenFade::Style::FadeToBlack);
    Show("UnitDetailsScreen", UnitDetailsScreen::TransitionPayload{.UnitId = unitId});
    const Condition isShown = IsShown<UnitDetailsScreen>;
    co_await Arrive(isShown, arrived);
    if (arrived) {
        co_await DisplayTooltip(hint);
    } else if (FrontEndPresence::Get().IsActive()) {  // else whoever ended it fades in
        ScreenFade::Instance()->FadeIn();
    }
}

void DeepLinkingManager::JumpToEditDeck(int deckIndex, const std::string& title, const std::string& tooltip,
                                        const std::string& locationId, const std::string& iconId) {
    if (deckIndex < 0 || deckIndex >= PlayerData::MaxEquippedDecks) return;
    StartRoutine(GoToDeck(deckIndex, {title, tooltip, locationId, iconId}));
}

engine::Routine DeepLinkingManager::GoToDeck(int deckIndex, Hint hint) {
    const Underway underway(*this);
    Show("DeckScreen");
    bool arrived = false;
    co_await Arrive(c_screenSettleDownTime, arrived);
    DeckScreen* const decks = arrived ? ScreenManager::Instance()->GetLoadedScreenByType<DeckScreen>() : nullptr;
    if (!decks) co_return;
    decks->OnSetDeckClicked(deckIndex);
    co_await DisplayTooltip(hint);
}

void DeepLinkingManager::JumpToSocialScreen(const std::string& title, const std::string& tooltip,
                                            const std::string& locationId, const std::string& iconId) {
    const bool isInGuild = SocialDataStore::IsInstanceCreated() &&
                           SocialDataStore::Instance()->PlayerGuildState() == PlayerGuildState::InGuild;
    if (isInGuild && locationId == "GuildChestTabButton") {
        StartRoutine(GoToGuildChest({title, tooltip, locationId, iconId}));
    } else if (isInGuild && locationId == "GuildJoinHeader") {
        JumpToCarouselScreen("SocialScreen", "", "", "", "");
    } else {
        JumpToCarouselScreen("SocialScreen", "STR_LEADERBOARD_TABS_GUILD", "STR_TOOLTIP_GUILD_DESC", "GuildJoinHeader",
                             iconId);
    }
}

engine::Routine DeepLinkingManager::GoToGuildChest(Hint hint) {
    const Underway underway(*this);
    Show("SocialScreen", SocialScreenPayload{"chest"});
    const Condition isShown = IsShown<SocialScreen>;
    bool arrived = false;
    co_await Arrive(isShown, arrived);
    if (arrived) co_await DisplayTooltip(hint);
}

void DeepLinkingManager::JumpToPlayerProfile(const std::string& title, const std::string& tooltip,
                                             const std::string& locationId, const std::string& iconId) {
    StartRoutine(GoToProfile({title, tooltip, locationId, iconId}));
}

engine::Routine DeepLinkingManager::GoToProfile(Hint hint) {
    const Underway underway(*this);
    co_await engine::RealSeconds{c_screenSettleDownTime};
    if (!FrontEndPresence::Get().IsActive()) co_return;
    UIDialog_PlayerProfile::Enqueue();
    co_await DisplayTooltip(hint);
}

// Where no links can be had, the feed has no invitation.
void DeepLinkingManager::JumpToInviteFriends(const std::string& title, const std::string& tooltip,
                                             const std::string& iconId) {
    if (AttributionProvider::HasInviteLinks()) StartRoutine(GoToInvitation({title, tooltip, "ActivityFeed", iconId}));
}

engine::Routine DeepLinkingManager::GoToInvitation(Hint hint) {
    const Underway underway(*this);
    Show("HomeScreen");
    bool arrived = false;
    co_await Arrive(0, arrived);
    if (!arrived) co_return;
    const auto pinned = std::make_shared<PinnedInvitation>(m_activityFeed);
    const std::function<void()> release = [pinned] { pinned->Release(); };
    co_await DisplayTooltip(hint, release);
}
