#include "game/frontend/player/info_overlay.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/base/process_state.h"
#include "engine/time/clock.h"
#include "game/core/messages/screen_messages.h"
#include "game/core/text/text.h"
#include "game/frontend/player/profile_dialog.h"
#include "game/match/flow/game_manager.h"
#include "game/meta/chests/opening/opening_comet.h"
#include "game/online/providers/property_provider.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_messages.h"
#include "game/player/ui/levels/level_displays.h"
#include "game/player/ui/levels/upgrade_dialog.h"
#include "game/social/model/players/social_data_store.h"
#include "game/social/presence/social_messages.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/input/press_button.h"
#include "game/ui/overlays/overlay_manager.h"
#include "game/ui/text/data_binding.h"
#include "game/widgets/parts.h"

namespace {

struct EnabledPlayerOverlays : PlayerXpCounter {
    bool IsCounting() const override { return !all.empty() && all.front()->IsCounting(); }

    std::vector<engine::Ref<PlayerInfoOverlay>> all;
};

}  // namespace

bool PlayerWidget::CanShowOffline() {
    return !GameServerBackend::Instance()->IsAvailable() && PlayerManager::Player().HasReceivedInventory();
}

void PlayerWidget::OpenProfile(const engine::Ref<engine::SceneObject>& panelRoot) {
    if (!GameManager::Instance()->IsInIdleState() || OpeningComet::IsOpeningComet()) return;
    if (panelRoot && panelRoot->IsActiveInHierarchy()) UIDialog_PlayerProfile::Enqueue();
}

void PlayerWidget::GoToSocialScreen() {
    PressButton("NavBarOverlay", "SocialNavButton");
}

void PlayerWidget::TakeNoInputUnderDialogs(const engine::Ref<engine::CanvasRaycaster>& raycaster) {
    if (raycaster) raycaster->SetEnabled(!UIDialogManager::Instance()->IsDialogActive());
}

void PlayerInfoOverlay::Describe(engine::TypeBuilder<PlayerInfoOverlay>& type) {
    type.Class<BaseOverlay>("PlayerInfoOverlay");
    ENGINE_FIELDS(m_panelRoot, m_xpIncreaseAnimationTime, m_levelIncreasedEvent, m_showOnlyIfGuilded,
                  m_showOnlyIfGuildless, m_guildButton);
    type.Member("IsReady", &PlayerInfoOverlay::IsReady);
    type.Member("DisplayedLevel", &PlayerInfoOverlay::DisplayedLevel);
    type.Member("XPInCurrentLevel", &PlayerInfoOverlay::XPInCurrentLevel);
    type.Member("XPSpanOfLevel", &PlayerInfoOverlay::XPSpanOfLevel);
    type.Member("ProgressToNextLevel", &PlayerInfoOverlay::ProgressToNextLevel);
    type.Member("GuildEmblemConfig", [](const PlayerInfoOverlay& overlay) { return overlay.m_guildEmblemConfig; });
    type.Member("XPLabel", [](const PlayerInfoOverlay& overlay) {
        const int span = overlay.XPSpanOfLevel();
        return span > 0 ? QM::Format("{0} / {1}", overlay.XPInCurrentLevel(), span) : std::string();
    });
    type.Operation("OnWidgetClicked", &PlayerInfoOverlay::OnWidgetClicked);
    type.Operation("GoToSocialScreen", &PlayerInfoOverlay::GoToSocialScreen);
}

PlayerInfoOverlay* PlayerInfoOverlay::GetActiveOverlay() {
    const auto& all = engine::ProcessState<EnabledPlayerOverlays>().all;
    return all.empty() ? nullptr : all.front().Get();
}

// --- Its life

void PlayerInfoOverlay::Listen() {
    m_listening.To(Messages::OnPlayerGuildStateChanged, this, &PlayerInfoOverlay::RefreshUI);
    m_listening.To(Messages::OnGuildProfileUpdate, this, &PlayerInfoOverlay::OnGuildProfileUpdate);
    m_listening.To(Messages::OnPlayerDataRefreshed, this, &PlayerInfoOverlay::RefreshUI);
    m_listening.To(Messages::OnBackEndStateChange, this, &PlayerInfoOverlay::OnBackEndStateChange);
    m_listening.To(Messages::OnShowHomeScreen, this, &PlayerInfoOverlay::MarkChanged);
    m_listening.To(Messages::OnUpgradeComplete, this, &PlayerInfoOverlay::OnUpgradeComplete);
}

void PlayerInfoOverlay::OnCreated() {
    BaseOverlay::OnCreated();
    m_raycaster = GetComponent<engine::CanvasRaycaster>();
    ShowPart(m_showOnlyIfGuilded, false);
    ShowPart(m_showOnlyIfGuildless, true);
}

void PlayerInfoOverlay::OnEnabled() {
    engine::ProcessState<EnabledPlayerOverlays>().all.emplace_back(this);
    PlayerXpCounter::Set(&engine::ProcessState<EnabledPlayerOverlays>());
    Listen();
    RefreshUI();
}

void PlayerInfoOverlay::OnDisabled() {
    std::erase(engine::ProcessState<EnabledPlayerOverlays>().all, this);
    m_listening.Stop();
    m_isInitialised = false;
    StopAllRoutines();
}

void PlayerInfoOverlay::OnUpdate() {
    BaseOverlay::OnUpdate();
    if (m_isInitialised) MoveBar();
    PlayerWidget::TakeNoInputUnderDialogs(m_raycaster);
    RefreshGuildButton();
}

void PlayerInfoOverlay::OnWidgetClicked() {
    PlayerWidget::OpenProfile(m_panelRoot);
}

void PlayerInfoOverlay::GoToSocialScreen() {
    PlayerWidget::GoToSocialScreen();
}

void PlayerInfoOverlay::OnGuildProfileUpdate(const std::string& guildId) {
    const std::optional<GuildSummary> guild = GuildMembership::Get().CurrentGuild();
    if (guild && guild->id == guildId) RefreshUI();
}

void PlayerInfoOverlay::OnBackEndStateChange(BackEndState state) {
    if (state == BackEndState::Authenticated) RefreshUI();
}

void PlayerInfoOverlay::OnUpgradeComplete(UpgradeMethod method) {
    if (method == UpgradeMethod::Level) RefreshUI();
}

// --- What it shows

int PlayerInfoOverlay::CurrentCumulativeXP() {
    return std::min(PlayerManager::Player().XP(), KnownPlayerLevels().GetMaximumXP());
}

int PlayerInfoOverlay::XPInCurrentLevel() const {
    return KnownPlayerLevels().GetRelativeXPWithinLevel(m_displayedCumulativeXP);
}

int PlayerInfoOverlay::XPSpanOfLevel() const {
    return KnownPlayerLevels().GetRelativeXPForNextLevel(m_displayedLevel, m_displayedCumulativeXP);
}

float PlayerInfoOverlay::GetTargetProgress() const {
    if (KnownPlayerLevels().IsMaxLevel(m_displayedLevel) || XPSpanOfLevel() <= 0) return 1;
    return static_cast<float>(XPInCurrentLevel()) / static_cast<float>(XPSpanOfLevel());
}

void PlayerInfoOverlay::RefreshUI() {
    m_isReady =
        (GameServerBackend::IsSignedIn() && PropertyProvider::ArePropertiesLoaded()) || PlayerWidget::CanShowOffline();
    if (!m_isReady) return;
    if (!std::exchange(m_isInitialised, true)) {
        m_displayedLevel = PlayerManager::Player().Level();
        m_displayedCumulativeXP = CurrentCumulativeXP();
        m_progressToNextLevel = GetTargetProgress();
    } else if (IsXPUpToDate()) {
        m_displayedLevel = PlayerManager::Player().Level();
    } else {
        StopRoutine(m_countUp);
        m_countUp = StartRoutine(AnimateXP(CurrentCumulativeXP()));
    }
    RefreshGuild();
    MarkChanged();
}

void PlayerInfoOverlay::RefreshGuild() {
    if (SocialDataStore::Instance()->PlayerGuildState() == PlayerGuildState::Unknown) return;
    const std::optional<GuildSummary> guild = GuildMembership::Get().CurrentGuild();
    if (guild) m_guildEmblemConfig = guild->emblem;
    ShowPart(m_showOnlyIfGuilded, guild.has_value());
    ShowPart(m_showOnlyIfGuildless, !guild);
}

// It presses a tab of the bottom bar. On a screen without one it does nothing, and looks so.
void PlayerInfoOverlay::RefreshGuildButton() {
    if (!m_guildButton || !OverlayManager::Instance()) return;
    const bool hasTabs = OverlayManager::Instance()->IsOverlayActiveAndEnabled("NavBarOverlay");
    m_guildButton->SetAlpha(hasTabs ? 1 : 0.5f);
    m_guildButton->SetBlocksRaycasts(hasTabs);
}

engine::Routine PlayerInfoOverlay::AnimateXP(int targetXP) {
    const double startXP = m_displayedCumulativeXP, seconds = std::max(m_xpIncreaseAnimationTime, 0.001f);
    m_xpRate = static_cast<float>((targetXP - startXP) / seconds);
    for (double elapsed = 0; elapsed < seconds; co_await engine::NextFrame{}) {
        elapsed += engine::Clock::DeltaTime();
        m_displayedCumulativeXP =
            static_cast<int>(std::lround(std::lerp(startXP, targetXP, std::min(elapsed / seconds, 1.0))));
        const int level = KnownPlayerLevels().GetLevelForCumulativeXP(m_displayedCumulativeXP);
        if (level > m_displayedLevel) {
            m_displayedLevel = level;
            // The profile may be further already, and the count may be cut off here.
            PlayerManager::Player().SetPlayerLevel(std::max(level, PlayerManager::Player().Level()));
            m_levelIncreasedEvent.Raise();
        }
        MarkChanged();
    }
    CallOnce(m_onNextAnimationComplete);
}

void PlayerInfoOverlay::MoveBar() {
    const float target = GetTargetProgress(), span = static_cast<float>(XPSpanOfLevel());
    if (target == m_progressToNextLevel) return;
    const bool fills = target > m_progressToNextLevel && m_xpRate > 0 && span > 0;
    m_progressToNextLevel =
        fills ? std::min(m_progressToNextLevel + engine::Clock::DeltaTime() * m_xpRate / span, target) : target;
    MarkChanged();
}

void PlayerInfoOverlay::MarkChanged() {
    DataBinding::MarkChanged(*this);
}
