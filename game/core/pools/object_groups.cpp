/*
 * Shows the objects that belong to at least one active group and hides the rest. Selecting or
 * toggling a group only edits the list of active groups; one pass over all known objects then
 * compares each with that list and switches those that differ. The name map and the active list
 * hold pointers into m_groups, and the map's keys view the names there, so the groups must not be
 * moved, resized or renamed once these are filled.
 */
#include "game/core/pools/object_groups.h"

#include <algorithm>

#include "engine/canvas/graphic.h"
#include "engine/shown/motion/animator.h"
#include "engine/time/clock.h"

namespace QM {

namespace {

bool Contains(const ObjectGroups::ObjectGroup& group, const engine::Ref<engine::SceneObject>& object) {
    return std::find(group.Objects.begin(), group.Objects.end(), object) != group.Objects.end();
}

}  // namespace

const engine::EnumTable& EnumTableOf(ObjectGroups::StartState) {
    // The numbers must match the order of the enum's members.
    static constexpr engine::EnumMember members[] = {{"CurrentGroup", 0}, {"AllOn", 1}, {"AllOff", 2}};
    static constexpr engine::EnumTable table{"StartState", members};
    return table;
}

void ObjectGroups::ObjectGroup::Describe(engine::TypeBuilder<ObjectGroup>& type) {
    type.Record("QM.ObjectGroups.ObjectGroup");
    ENGINE_FIELDS(Name, Objects);
}

void ObjectGroups::Describe(engine::TypeBuilder<ObjectGroups>& type) {
    type.Class<engine::Component>("QM.ObjectGroups");
    ENGINE_FIELDS(m_startState, m_groups, m_selected, m_groupSet);
}

void ObjectGroups::Initialise() {
    // Comes first so that a bad name raises its error before any object is switched.
    CreateGroupMap();
    GetAllObjects();
    if (m_groupSet) return;

    // For CurrentGroup everything is hidden here first, and the selection below then shows its
    // group. AllOn marks no group as active, so the first selection hides whatever lies outside
    // it.
    const bool show = m_startState == StartState::AllOn;
    // Loops over a copy, so the loop stays valid if a call inside it adds to m_allObjects.
    for (const engine::Ref<engine::SceneObject>& object : std::vector(m_allObjects)) {
        if (object) object->SetActive(show);
    }
    if (m_startState == StartState::CurrentGroup) SetSelectedIndex(m_selected);
}

void ObjectGroups::SetSelectedIndex(int index) {
    // Lets a selection made before creation find its objects.
    if (m_allObjects.empty()) GetAllObjects();
    // Only the previously selected group goes; groups enabled by name stay. This updates the scene
    // by itself, so an object that just these two groups share goes off and on again.
    if (const ObjectGroup* previous = GroupAt(m_selected)) DisableGroup(*previous);
    m_selected = index;
    if (const ObjectGroup* next = GroupAt(index)) EnableGroup(*next);
    m_groupSet = true;
}

const std::string& ObjectGroups::CurrentGroupName() {
    static const std::string none;
    if (m_groups.empty()) return none;
    // Reading the name can thus change what is shown. Index 0 exists here, since the list is not
    // empty.
    if (!GroupAt(m_selected)) SetSelectedIndex(0);
    return GroupAt(m_selected)->Name;
}

void ObjectGroups::SetCurrentGroupName(std::string_view name) {
    CreateGroupMap();
    const ObjectGroup* const group = FindGroup(name);
    // An unknown name keeps the selection. The default index 0 counts as selected only once it was
    // applied, so naming the first group still works after a start with AllOn or AllOff.
    if (!group || (group == GroupAt(m_selected) && m_groupSet)) return;
    // The map points into m_groups, so the distance from its start is the index.
    SetSelectedIndex(static_cast<int>(group - m_groups.data()));
}

void ObjectGroups::BindValue(const engine::Value& value) {
    if (const auto* name = std::get_if<std::string>(&value)) return SetCurrentGroupName(*name);
    if (const auto* member = std::get_if<engine::EnumValue>(&value)) return SetCurrentGroupName(member->Name());
    // Unlike an unknown name, an index out of range clears the selection.
    if (const auto* index = std::get_if<std::int32_t>(&value)) return SetSelectedIndex(*index);
    if (const auto* second = std::get_if<bool>(&value)) return SetSelectedIndex(*second ? 1 : 0);
}

void ObjectGroups::EnableGroup(std::string_view name) {
    const ObjectGroup* const group = FindGroup(name);
    if (group && !IsActiveGroup(*group)) EnableGroup(*group);
}

void ObjectGroups::DisableGroup(std::string_view name) {
    const ObjectGroup* const group = FindGroup(name);
    if (group && IsActiveGroup(*group)) DisableGroup(*group);
}

void ObjectGroups::DisableAllGroups() {
    CreateGroupMap();
    // Goes through m_groups because DisableGroup erases from m_activeGroups, which would break a
    // loop over that.
    for (const ObjectGroup& group : m_groups) {
        if (IsActiveGroup(group)) DisableGroup(group);
    }
}

void ObjectGroups::GetAllObjects() {
    for (const ObjectGroup& group : m_groups) {
        for (const engine::Ref<engine::SceneObject>& object : group.Objects) {
            const bool known = std::find(m_allObjects.begin(), m_allObjects.end(), object) != m_allObjects.end();
            // Objects are only ever added, and none is switched here: a new one gets its state at
            // the next update.
            if (object && !known) m_allObjects.push_back(object);
        }
    }
}

const ObjectGroups::ObjectGroup* ObjectGroups::GroupAt(int index) const {
    return index >= 0 && index < static_cast<int>(m_groups.size()) ? &m_groups[index] : nullptr;
}

void ObjectGroups::CreateGroupMap() {
    if (!m_groupMap.empty()) return;
    // Filled aside and moved in at the end, so after an error the map is still empty and the next
    // call checks again.
    decltype(m_groupMap) byName;
    for (const ObjectGroup& group : m_groups) {
        if (group.Name.empty()) throw engine::Error(Name() + ": an object group has no name");
        if (!byName.emplace(group.Name, &group).second) {
            throw engine::Error(Name() + ": two object groups are named \"" + group.Name + "\"");
        }
    }
    m_groupMap = std::move(byName);
}

const ObjectGroups::ObjectGroup* ObjectGroups::FindGroup(std::string_view name) const {
    const auto found = m_groupMap.find(name);
    return found == m_groupMap.end() ? nullptr : found->second;
}

bool ObjectGroups::IsActiveGroup(const ObjectGroup& group) const {
    return std::find(m_activeGroups.begin(), m_activeGroups.end(), &group) != m_activeGroups.end();
}

void ObjectGroups::EnableGroup(const ObjectGroup& group) {
    // Each group is listed once, which lets a single disable undo any number of enables.
    if (!IsActiveGroup(group)) m_activeGroups.push_back(&group);
    UpdateSceneObjects();
}

void ObjectGroups::DisableGroup(const ObjectGroup& group) {
    std::erase(m_activeGroups, &group);
    UpdateSceneObjects();
}

void ObjectGroups::UpdateSceneObjects() {
    for (const engine::Ref<engine::SceneObject>& object : std::vector(m_allObjects)) {
        if (!object) continue;
        // Worked out anew for each object, so it follows changes that an earlier switch caused. An
        // object in groups A and B stays shown when A is disabled while B is active.
        const bool show = std::any_of(m_activeGroups.begin(), m_activeGroups.end(),
                                      [&](const ObjectGroup* group) { return Contains(*group, object); });
        // Objects already in the right state are left alone, so their animators are not set again.
        if (show != object->IsActive()) UpdateObject(*object, show);
    }
}

void ObjectGroups::UpdateObject(engine::SceneObject& object, bool show) {
    const char* const parameter = show ? "show" : "hide";
    engine::Animator* const animator = object.GetComponent<engine::Animator>();
    object.SetActive(show);
    // An animator without the parameter is left as it is; the object is then just switched.
    if (animator && animator->HasParameter(parameter)) {
        animator->SetBool(parameter, true);
        animator->Advance(engine::Clock::DeltaTime());  // the pose matches at once
    }
    for (engine::Graphic* graphic : object.GetComponentsBelow<engine::Graphic>()) graphic->MarkAll();
}

}  // namespace QM
