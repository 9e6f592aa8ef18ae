#include "game/social/ui/home/activity_feed.h"

#include "engine/time/clock.h"
#include "game/social/ui/home/activity_entries.h"

// --- An entry

void ActivityFeedEntry::Describe(engine::TypeBuilder<ActivityFeedEntry>& type) {
    type.Class<engine::Component>("ActivityFeedEntry");
    ENGINE_FIELDS(m_tweenerGroup, m_canvasGroup);
    type.Operation("OnPressed", &ActivityFeedEntry::OnPressed);
}

void ActivityFeedEntry::Show(bool immediate) {
    sceneObject().SetActive(true);
    m_tweenerGroup->PlayOrSkip(true, immediate);
}

void ActivityFeedEntry::Hide(bool immediate) {
    m_tweenerGroup->PlayOrSkip(false, immediate);
}

void ActivityFeedEntry::OnUpdate() {
    const bool isMoving = m_tweenerGroup->IsTweening();
    m_canvasGroup->SetBlocksRaycasts(!isMoving);
    if (!isMoving && m_tweenerGroup->GetTweenValue() <= 0) sceneObject().SetActive(false);
}

// --- All of them

void ActivityFeed::Describe(engine::TypeBuilder<ActivityFeed>& type) {
    type.Class<engine::Component>("ActivityFeed");
    ENGINE_FIELDS(m_entries, m_cycleTime);
}

void ActivityFeed::OnEnabled() {
    DeepLinks::Get().SetActivityFeed(engine::Ref<PinnableFeed>(this));
    if (!Current() || !Current()->CanShow()) {
        const int first = NextAvailableIndex(0);
        if (first != c_none) m_currentIndex = first;
    }
    for (const engine::Ref<ActivityFeedEntry>& entry : m_entries)
        entry.Get() == Current() ? entry->Show(true) : entry->Hide(true);
}

void ActivityFeed::OnDisabled() {
    if (Current()) Current()->Hide(true);
}

void ActivityFeed::OnUpdate() {
    if (m_entries.empty()) return;
    if (!Current()) {
        const int first = NextAvailableIndex(0);
        if (first != c_none) ChangeTo(first);
        return;
    }
    const int next = NextAvailableIndex(m_currentIndex + 1);
    if (next == m_currentIndex) return;
    m_timeElapsed += engine::Clock::DeltaTime();
    if (m_fixedEntry || (m_timeElapsed < m_cycleTime && Current()->CanShow())) return;
    ChangeTo(next);
}

// From there on, and around; none when no entry has anything to say.
int ActivityFeed::NextAvailableIndex(int start) const {
    const int count = static_cast<int>(m_entries.size());
    for (int i = 0; i < count; ++i) {
        const int index = (start + i) % count;
        if (m_entries[static_cast<std::size_t>(index)]->CanShow()) return index;
    }
    return c_none;
}

ActivityFeedEntry* ActivityFeed::Current() const {
    return m_currentIndex == c_none ? nullptr : m_entries[static_cast<std::size_t>(m_currentIndex)].Get();
}

void ActivityFeed::ChangeTo(int index) {
    m_timeElapsed = 0;
    if (index == m_currentIndex) return;
    if (Current()) Current()->Hide(false);
    m_currentIndex = index;
    if (Current()) Current()->Show(false);
}

// --- A link points at one of them

void ActivityFeed::SetFixedEntry(const std::string& entryId) {
    if (entryId != c_invitePlayersId || m_fixedEntry) return;
    for (std::size_t i = 0; i < m_entries.size(); ++i) {
        if (!dynamic_cast<const ActivityFeedEntry_InviteFriend*>(m_entries[i].Get())) continue;
        ChangeTo(static_cast<int>(i));
        m_fixedEntry = true;
        return;
    }
}

void ActivityFeed::ReleaseFixedEntry() {
    m_fixedEntry = false;
    m_timeElapsed = 0;
}
