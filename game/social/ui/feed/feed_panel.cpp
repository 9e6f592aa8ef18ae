#include "game/social/ui/feed/feed_panel.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <utility>

#include "engine/canvas/canvas_update.h"
#include "engine/time/clock.h"
#include "game/audio/playback/audio_controller.h"
#include "game/online/session/game_server_backend.h"
#include "game/social/model/donations/card_donation_helper.h"
#include "game/social/model/feeds/activity_feed_provider.h"
#include "game/social/model/players/social_data_store.h"
#include "game/widgets/parts.h"

// --- Which panel shows what

const engine::EnumTable& EnumTableOf(UIPanel_Feed::FeedEventPanelDef::Filter) {
    static constexpr engine::EnumMember members[] = {{"None", 0}, {"SelfOnly", 1}};
    static constexpr engine::EnumTable table{"UIPanel_Feed.FeedEventPanelDef.Filter", members};
    return table;
}

void UIPanel_Feed::FeedEventPanelDef::Describe(engine::TypeBuilder<FeedEventPanelDef>& type) {
    type.Record("UIPanel_Feed.FeedEventPanelDef");
    ENGINE_FIELDS(m_feedEventClassName, m_panelTemplate, m_filter);
}

bool UIPanel_Feed::FeedEventPanelDef::MatchesFilter(const FeedEvent& feedEvent) const {
    return m_filter == Filter::None || feedEvent.PlayerId() == GameServerBackend::Instance()->UserId();
}

const UIPanel_Feed::FeedEventPanelDef* UIPanel_Feed::DefinitionFor(const FeedEvent& feedEvent) const {
    const auto found = std::ranges::find_if(m_panelDefinitions, [&](const FeedEventPanelDef& definition) {
        return definition.m_feedEventClassName == feedEvent.ClassName() && definition.m_panelTemplate &&
               definition.MatchesFilter(feedEvent);
    });
    return found == m_panelDefinitions.end() ? nullptr : &*found;
}

// What the player looks at.
struct UIPanel_Feed::Place {
    bool isAtBottom = true;
    engine::Ref<engine::RectTransform> panel;  // the first that can be seen
    float height = 0;                          // where it lies in the view
};

// --- Its life

void UIPanel_Feed::Describe(engine::TypeBuilder<UIPanel_Feed>& type) {
    type.Class<UIPanel>("UIPanel_Feed");
    ENGINE_FIELDS(m_feedType, m_contentPanel, m_scrollRect, m_cullingBoundsTop, m_cullingBoundsBot, m_panelDefinitions,
                  m_contentBottomPadding, m_userMessageEntryField, m_restoreScrollPosition, m_cardRequestButton,
                  m_emptyNotice, m_audioOnSent);
    type.Operation("SendUserMessage", &UIPanel_Feed::SendUserMessage);
}

void UIPanel_Feed::OnCreated() {
    UIPanel::OnCreated();
    for (const FeedEventPanelDef& definition : m_panelDefinitions) {
        engine::SceneObject* const panel =
            definition.m_panelTemplate ? &definition.m_panelTemplate->sceneObject() : nullptr;
        if (panel && !panel->IsTemplate()) panel->SetActive(false);
    }
    if (m_userMessageEntryField)
        m_userMessageEntryField->OnEndEdit().Add([panel = engine::Ref(this)](const std::string& /*text*/) {
            if (panel) panel->OnEndEdit();
        });
}

void UIPanel_Feed::OnEnabled() {
    UIPanel::OnEnabled();
    ReadCullingBounds();
    RefreshFeedState();
    if (!m_restoreScrollPosition || m_feedChangedOnRefresh) {
        RebuildLayout();
        m_scrollRect->SetNormalizedPosition({0, 0});  // the first frame is drawn before the first update
        m_scrollToBottom = m_snapToBottom = true;
    }
    m_feedChangedOnRefresh = false;
    m_listening.To(Messages::OnPlayerGuildStateChanged, this, &UIPanel_Feed::OnPlayerGuildStateChanged);
    m_listening.To(Messages::OnFeedEventListUpdate, this, &UIPanel_Feed::OnFeedEventListUpdate);
}

void UIPanel_Feed::OnDisabled() {
    m_listening.Stop();
    m_keepsFocus = false;
    UIPanel::OnDisabled();
}

void UIPanel_Feed::OnUpdate() {
    UIPanel::OnUpdate();
    if (std::exchange(m_keepsFocus, false) && m_userMessageEntryField) m_userMessageEntryField->Activate();
    if (m_isBuilding) RefreshFeed();
    RefreshCardRequestButton();
    if (m_scrollRect->Viewport().GetRect().height != m_viewHeight) {  // the window has got another shape
        const float below = m_contentPanel->GetRect().height - m_contentPanel->AnchoredPosition().y - m_viewHeight;
        RebuildLayout();
        if (below < 1) m_scrollToBottom = m_snapToBottom = true;  // whoever reads further up stays there
    }
    UpdateScrolling();
}

// --- Which feed it shows

std::string UIPanel_Feed::WantedFeedId() const {
    return m_feedType == FeedType::Player ? GameServerBackend::Instance()->UserId()
                                          : SocialDataStore::Instance()->CurrentGuildId();
}

// It is told after each lost connection, too: then the reader stays where he is.
void UIPanel_Feed::OnPlayerGuildStateChanged() {
    if (WantedFeedId() != m_feedId) return RefreshFeedState();
    RefreshFeed();
}

void UIPanel_Feed::RefreshFeedState() {
    ClearEventFilter();
    const std::string feedId = WantedFeedId();
    if (feedId != m_feedId) {
        RemoveAllPanels();
        m_snapToBottom = true;
    }
    m_feedId = feedId;
    if (!m_feedId.empty()) RefreshFeed();
    RefreshCardRequestButton();
}

// Not in the first hour as a member. Since when he is one comes with the account's details, later than the guild.
void UIPanel_Feed::RefreshCardRequestButton() {
    if (!m_cardRequestButton) return;
    m_cardRequestButton->SetInteractable(CardDonationHelper::MeetsCardDonationRequestRequirements());
}

void UIPanel_Feed::OnFeedEventListUpdate(FeedType feedType, const std::string& feedId) {
    if (feedType == m_feedType && feedId == m_feedId) RefreshFeed();
}

void UIPanel_Feed::RefreshFeed() {
    const FeedPtr feed = SocialDataStore::Instance()->GetFeed(m_feedType, m_feedId);
    if (!feed) return ShowPart(m_emptyNotice, m_eventPanels.empty());  // it hasn't come, or not again
    std::vector<FeedEventPtr> events = feed->EventList();
    std::ranges::stable_sort(events, {}, &FeedEvent::TimeStamp);
    const Place place = PlaceOfView();
    const bool someWent = TakeEvents(feed, events);
    const bool someCame = BuildPanels(feed, events);
    ShowPart(m_emptyNotice, events.empty());
    if (!someWent && !someCame) return;
    m_feedChangedOnRefresh = true;
    KeepView(place);
}

// --- Its panels

// Each takes the object that the feed has for its event now. True: some had none any more, and went.
bool UIPanel_Feed::TakeEvents(const FeedPtr& feed, const std::vector<FeedEventPtr>& events) {
    std::vector<engine::Ref<FeedEventPanel>> kept;
    for (const FeedEventPtr& event : events) {
        const auto found = std::ranges::find_if(m_eventPanels, [&](const engine::Ref<FeedEventPanel>& panel) {
            return panel && panel->FeedEvent()->EventId() == event->EventId();
        });
        if (found == m_eventPanels.end()) continue;
        (*found)->Init(*this, feed, event);
        kept.push_back(*found);
        m_eventPanels.erase(found);
    }
    const bool someWent = !m_eventPanels.empty();
    RemoveAllPanels();
    m_eventPanels = std::move(kept);
    for (std::size_t i = 0; i < m_eventPanels.size(); ++i) PutInOrder(i);
    return someWent;
}

// The newest first, and only some: the others follow in the next frames.
bool UIPanel_Feed::BuildPanels(const FeedPtr& feed, const std::vector<FeedEventPtr>& events) {
    int built = 0;
    m_isBuilding = false;
    std::size_t place = m_eventPanels.size();  // those from here on are newer
    for (auto event = events.rbegin(); event != events.rend(); ++event) {
        if (place > 0 && m_eventPanels[place - 1]->FeedEvent() == *event) {
            --place;
            continue;
        }
        const FeedEventPanelDef* const definition = DefinitionFor(**event);
        if (!definition) continue;
        if (built == c_panelsPerFrame) {
            m_isBuilding = true;
            break;
        }
        m_eventPanels.insert(m_eventPanels.begin() + static_cast<std::ptrdiff_t>(place),
                             engine::Ref<FeedEventPanel>(SpawnPanel(*definition, feed, *event)));
        PutInOrder(place);
        ++built;
    }
    return built > 0;
}

FeedEventPanel& UIPanel_Feed::SpawnPanel(const FeedEventPanelDef& definition, const FeedPtr& feed,
                                         const FeedEventPtr& event) {
    FeedEventPanel& panel = engine::Instantiate(*definition.m_panelTemplate, &m_contentPanel->sceneObject());
    panel.sceneObject().SetActive(PassesFilter(*event));
    panel.Init(*this, feed, event);
    return panel;
}

// The first child is none of them.
void UIPanel_Feed::PutInOrder(std::size_t place) {
    engine::SceneObject& panel = m_eventPanels[place]->sceneObject();
    const int index = static_cast<int>(place) + 1;
    if (panel.SiblingIndex() != index) panel.SetSiblingIndex(index);
}

void UIPanel_Feed::RemoveAllPanels() {
    for (const engine::Ref<FeedEventPanel>& panel : m_eventPanels)
        if (panel) engine::Destroy(&panel->sceneObject());
    m_eventPanels.clear();
}

void UIPanel_Feed::OnEventExpired(FeedEventPanel& panel) {
    const engine::Ref<FeedEventPanel> expired(panel);
    panel.Feed()->LocallyDestroyEvent(panel.FeedEvent()->EventId());  // then the list is told, and removes it
    const auto found = std::ranges::find(m_eventPanels, expired);
    if (found == m_eventPanels.end()) return;
    m_eventPanels.erase(found);
    engine::Destroy(&panel.sceneObject());
}

// --- The filter

bool UIPanel_Feed::PassesFilter(const FeedEvent& event) const {
    return m_activeEventFilter.empty() || event.IsOfType(m_activeEventFilter);
}

void UIPanel_Feed::ApplyEventFilter(const std::string& eventType) {
    m_activeEventFilter = eventType == m_activeEventFilter ? std::string() : eventType;
    int shown = 0;
    for (auto panel = m_eventPanels.rbegin(); panel != m_eventPanels.rend(); ++panel) {
        const bool isShown = shown < c_maxDisplayedEventCount && PassesFilter(*(*panel)->FeedEvent());
        (*panel)->sceneObject().SetActive(isShown);
        shown += isShown;
    }
    ScrollToBottom();
}

// --- Scrolling

UIPanel_Feed::Place UIPanel_Feed::PlaceOfView() const {
    Place place{IsAtBottom() || m_scrollToBottom || m_scrollLerpTimer > 0, {}, 0};
    if (place.isAtBottom) return place;
    const float scrolled = m_contentPanel->AnchoredPosition().y;
    for (const engine::Ref<FeedEventPanel>& panel : m_eventPanels) {
        engine::RectTransform* const area = engine::RectTransform::Of(panel->sceneObject());
        if (!panel->sceneObject().IsActive()) continue;
        place.height = scrolled + area->AnchoredPosition().y;
        if (place.height + area->GetRect().y >= 0) continue;  // above the view
        place.panel = *area;
        break;
    }
    return place;
}

void UIPanel_Feed::KeepView(const Place& place) {
    if (m_contentBottomPadding)
        m_contentBottomPadding->sceneObject().SetSiblingIndex(m_contentPanel->sceneObject().ChildCount() - 1);
    RebuildLayout();
    if (place.isAtBottom) {
        m_scrollToBottom = true;
        if (m_isBuilding) m_snapToBottom = true;
    } else if (place.panel) {
        const engine::Vec2 scrolled = m_contentPanel->AnchoredPosition();
        m_contentPanel->SetAnchoredPosition({scrolled.x, place.height - place.panel->AnchoredPosition().y});
    }
}

// What fits into the view reads 1, the top.
bool UIPanel_Feed::IsAtBottom() const {
    return m_scrollRect->NormalizedPosition(engine::Axis::Vertical) < c_isAtBottomThreshold ||
           m_contentPanel->GetRect().height <= m_scrollRect->Viewport().GetRect().height;
}

// A short feed stands at the bottom of the view: the content is never lower than that.
void UIPanel_Feed::RebuildLayout() {
    m_viewHeight = m_scrollRect->Viewport().GetRect().height;
    if (auto* const room = m_contentPanel->GetComponent<engine::LayoutElement>()) room->SetMinHeight(m_viewHeight);
    engine::CanvasUpdate::RebuildNow(*m_contentPanel);
}

void UIPanel_Feed::OnElementExpanded(FeedEventPanel& panel) {
    if (m_eventPanels.empty() || m_eventPanels.back().Get() != &panel || !IsAtBottom()) return;
    RebuildLayout();
    ScrollToBottom();
}

void UIPanel_Feed::ReadCullingBounds() {
    constexpr float c_everywhere = std::numeric_limits<float>::infinity();
    m_contentsCullingYMax = m_cullingBoundsTop ? m_cullingBoundsTop->Position().y : c_everywhere;
    m_contentsCullingYMin = m_cullingBoundsBot ? m_cullingBoundsBot->Position().y : -c_everywhere;
}

void UIPanel_Feed::UpdateScrolling() {
    ReadCullingBounds();
    if (std::exchange(m_scrollToBottom, false)) {
        m_scrollLerpTimer = std::exchange(m_snapToBottom, false) ? 0.0f : 1.0f;
        m_scrollLerpFrom = m_scrollRect->NormalizedPosition(engine::Axis::Vertical);
        if (m_scrollLerpTimer == 0) m_scrollRect->SetNormalizedPosition({0, 0});
    }
    if (m_scrollLerpTimer <= 0) return;
    m_scrollLerpTimer = std::clamp(m_scrollLerpTimer - engine::Clock::DeltaTime() * c_autoScrollRate, 0.0f, 1.0f);
    const float eased = std::sin((1 - m_scrollLerpTimer) * std::numbers::pi_v<float> / 2);
    m_scrollRect->SetNormalizedPosition({0, m_scrollLerpFrom * (1 - eased)});
}

// --- Writing

void UIPanel_Feed::OnEndEdit() {
    if (m_userMessageEntryField->LastEnd() == engine::EditEnd::Submitted) SendUserMessage();
}

void UIPanel_Feed::SendUserMessage() {
    if (!m_userMessageEntryField) return;
    m_keepsFocus = true;
    const std::string message = m_userMessageEntryField->Text();
    if (message.find_first_not_of(' ') == std::string::npos) return;
    const auto posted = [panel = engine::Ref(this), message](bool success) {
        if (panel && !success) panel->GiveBack(message);
    };
    if (!ActivityFeedProvider::Instance()->PostGuildChatMessage(message, posted)) return;  // one is still on its way
    m_userMessageEntryField->SetText({});
    AudioController::Play(m_audioOnSent);
}

// A line that didn't arrive, unless the player has begun another.
void UIPanel_Feed::GiveBack(const std::string& message) {
    if (m_userMessageEntryField->Text().empty()) m_userMessageEntryField->SetText(message);
}
