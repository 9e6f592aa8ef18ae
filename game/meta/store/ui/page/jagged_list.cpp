/*
 * Builds a scrolling list of sections out of SectionData, with snap buttons that slide to them.
 * InitLayout appends to what is there, and Clear empties the list for a new build; a lesson's lock
 * and the resting state outlive Clear and are applied to sections made later. PlaceInView and
 * ReturnTo work as a pair around such a rebuild: the first notes which section was in view and how
 * far it was scrolled past, the second scrolls back to it.
 */
#include "game/meta/store/ui/page/jagged_list.h"

#include <algorithm>
#include <cmath>

#include "engine/base/letter_case.h"
#include "engine/base/log.h"
#include "engine/canvas/rect_transform.h"
#include "engine/objects/scene_object.h"
#include "engine/shown/motion/animator.h"
#include "game/core/text/text.h"
#include "game/meta/store/model/store_messages.h"
#include "game/meta/store/ui/page/section_icons.h"
#include "game/widgets/currency/timers/front_end_timer.h"
#include "game/widgets/parts.h"

namespace {

// The last comes first, so that none moves before it goes.
void DestroyChildren(engine::SceneObject& parent) {
    for (int i = parent.ChildCount() - 1; i >= 0; --i) {
        parent.Child(i).SetActive(false);
        engine::Destroy(&parent.Child(i));
    }
}

SectionData WithTimer(SectionData section) {
    if (section.embelishmentType == "timer") {
        // Replaces any embelishments the section came with. An empty type leaves them alone, and
        // an unknown one is logged but the section still goes in.
        section.embelishments.emplace().timer.emplace().mode = SectionData::Embelishments::Timer::c_sectionItemsExpiry;
    } else if (!section.embelishmentType.empty()) {
        engine::Log(engine::LogLevel::Warning, "Unknown embelishment type - " + section.embelishmentType);
    }
    return section;
}

}  // namespace

void JaggedList::Describe(engine::TypeBuilder<JaggedList>& type) {
    type.Class<SnappableScrollList>("JaggedList");
    ENGINE_FIELDS(m_listId, m_sectionTemplate, m_sectionParentTransform, m_snapButtonTemplate,
                  m_snapButtonParentTransform, m_loadIndicator);
}

void JaggedList::OnCreated() {
    m_listening.To(Messages::OnFTUE_LockStoreToTile, this, &JaggedList::OnLockStoreToTile);
    m_listening.To(Messages::OnFTUE_UnlockStoreTiles, this, &JaggedList::OnUnlockStoreTiles);
    ShowLoadState();
}

void JaggedList::OnUpdate() {
    SnappableScrollList::OnUpdate();
    // Asked anew each frame, as an override of ShouldDisplayLoadingIndicator may change its answer
    // at any time; this also catches up after Clear, which doesn't refresh the display.
    ShowLoadState();
}

void JaggedList::ShowLoadState() const {
    ShowPart(m_sectionParentTransform, m_hasContent);
    ShowPart(m_loadIndicator, ShouldDisplayLoadingIndicator());
}

// --- What is in it

void JaggedList::InitLayout(const std::vector<SectionData>& sections) {
    for (const SectionData& section : sections) {
        const SectionData data = WithTimer(section);
        // The button is made first so that MakeSection can link the two; data without rows gets a
        // button alone. The id that goes without a button gets nothing at all if it has no rows
        // either.
        ListSnapButton* const button = data.sectionId == c_SectionWithoutSnapButton ? nullptr : MakeSnapButton(data);
        if (!data.tileRows.empty()) MakeSection(data, button);
    }
    m_hasContent = true;
    ShowLoadState();
    // A lock may have come before these tiles existed, so it is applied again.
    ApplyLock();
}

ListSnapButton* JaggedList::MakeSnapButton(const SectionData& data) const {
    ListSnapButton& button = engine::Instantiate(*m_snapButtonTemplate, &m_snapButtonParentTransform->sceneObject());
    button.sceneObject().SetActive(true);
    if (data.tileRows.empty()) button.Init(QM::Text::Get(data.sectionNameLoc), SectionIcon(data.sectionId, false));
    return &button;
}

void JaggedList::MakeSection(const SectionData& data, ListSnapButton* button) {
    JaggedListSection& section = engine::Instantiate(*m_sectionTemplate, &m_sectionParentTransform->sceneObject());
    section.sceneObject().SetActive(true);
    section.Init(data);
    m_sectionList.emplace_back(section);
    // Comes after Init, which can create timers and tiles that have to rest as well.
    ApplyRest(section);
    // Tiles can be hidden or fail to build, so rows in the data don't promise anything to show;
    // section and button then go out of sight together.
    const bool hasTiles = !section.ShownTiles().empty();
    section.sceneObject().SetActive(hasTiles);
    if (!button) return;
    button->Init(section.SectionName(), data.sectionId, SectionIcon(data.sectionId, true), m_listScrollView,
                 engine::RectTransform::Of(section.sceneObject()), [self = engine::Ref(this)](engine::Vec2 target) {
                     if (self) self->SetSlideTarget(target);
                 });
    section.SetNotificationCounter(button->SnapButtonUINotification());
    button->sceneObject().SetActive(hasTiles);
}

void JaggedList::Clear() {
    DestroyChildren(m_sectionParentTransform->sceneObject());
    DestroyChildren(m_snapButtonParentTransform->sceneObject());
    ListSnapButton::Clear();
    m_sectionList.clear();
    m_hasContent = false;
}

void JaggedList::SetResting(bool resting) {
    if (std::exchange(m_isResting, resting) == resting) return;
    for (const engine::Ref<JaggedListSection>& section : m_sectionList) ApplyRest(*section);
}

void JaggedList::ApplyRest(const JaggedListSection& section) const {
    // Inactive parts are included, or one shown later would run on during the rest.
    for (FrontEndTimer* const timer :
         section.sceneObject().GetComponentsBelow<FrontEndTimer>(engine::Inactive::Include))
        timer->SetEnabled(!m_isResting);
    for (engine::Animator* const animator :
         section.sceneObject().GetComponentsBelow<engine::Animator>(engine::Inactive::Include))
        animator->SetSpeed(m_isResting ? 0.0f : 1.0f);
}

JaggedListSection* JaggedList::FindSection(const std::string& sectionId) const {
    const auto found = std::ranges::find_if(m_sectionList, [&](const engine::Ref<JaggedListSection>& section) {
        return engine::UpperCase(section->SectionId()) == engine::UpperCase(sectionId);
    });
    return found == m_sectionList.end() ? nullptr : found->Get();
}

int JaggedList::GetNotificationCount() const {
    int count = 0;
    for (const engine::Ref<JaggedListSection>& section : m_sectionList) count += section->GetNotificationCount();
    return count;
}

void JaggedList::SetSlideTarget(const std::string& sectionId, int rowIndex) {
    const JaggedListSection* const section = FindSection(sectionId);
    if (!section) return;
    const engine::Vec3 place = section->transform().LocalPosition();
    // The content moves opposite to the place it should reach, hence the signs: a section at y
    // -400 with a row at y -150 inside it gives a target y of 550.
    engine::Vec2 target{-place.x, -place.y};
    const auto& rows = section->RowTransforms();
    // Clamps to the last row: index 7 in a section of three rows becomes 2. Without rows it
    // becomes -1, which leaves the section's top as the target.
    const int row = std::min(rowIndex, static_cast<int>(rows.size()) - 1);
    if (row >= 0) {
        const engine::Vec3 inSection = rows[static_cast<std::size_t>(row)]->LocalPosition();
        target = target - engine::Vec2{inSection.x, inSection.y};
    }
    SetSlideTarget(target);
}

float JaggedList::TopOf(const JaggedListSection& section) const {
    // Sections further down have a lower y, so the sign is turned; the scale brings it to the
    // units of the scroll offset. A y of -400 at scale 0.5 gives 200.
    return -section.transform().LocalPosition().y * m_listScrollView->Content()->LocalScale().y;
}

std::optional<JaggedList::Place> JaggedList::PlaceInView() const {
    const float scrolled = m_listScrollView->Content()->AnchoredPosition().y;
    std::optional<Place> place;
    if (scrolled < 1) return place;
    // The last active section whose top has been reached wins. With tops at 0, 500 and 900 and 620
    // scrolled, that is the second, 120 past its top. The -1 below leaves a little tolerance.
    for (const engine::Ref<JaggedListSection>& section : m_sectionList) {
        const float past = scrolled - TopOf(*section);
        if (section->sceneObject().IsActive() && past > -1) place = {section->SectionId(), past, scrolled};
    }
    return place;
}

void JaggedList::ReturnTo(Place& place) const {
    engine::RectTransform& content = *m_listScrollView->Content();
    const engine::Vec2 position = content.AnchoredPosition();
    const JaggedListSection* const section = FindSection(place.sectionId);
    if (!section || !section->sceneObject().IsActive() || std::abs(position.y - place.scrolled) > 1) return;
    // Noted again so that the next call compares with what this one set. If the section's top went
    // from 500 to 700, 120 past it is now 820.
    place.scrolled = TopOf(*section) + place.scrolledPast;
    content.SetAnchoredPosition({position.x, place.scrolled});
}

// --- Lessons

void JaggedList::OnLockStoreToTile(const std::string& listId, const std::string& tileId) {
    if (listId != m_listId) return;
    m_lockTargetTileId = tileId;
    ApplyLock();
}

void JaggedList::ApplyLock() const {
    for (const engine::Ref<JaggedListSection>& section : m_sectionList) section->LockFocusToTile(m_lockTargetTileId);
}
