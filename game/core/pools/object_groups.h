#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"

namespace QM {

// Shows one of several sets of objects at a time: the looks of a button, the layouts of a panel. Objects of no shown
// group are hidden. A negative index selects none, and so does one that no group has.
class ObjectGroups : public engine::Component {
public:
    struct ObjectGroup {
        std::string Name;
        std::vector<engine::Ref<engine::SceneObject>> Objects;
        static void Describe(engine::TypeBuilder<ObjectGroup>& type);
    };
    enum class StartState { CurrentGroup, AllOn, AllOff };
    friend const engine::EnumTable& EnumTableOf(StartState);

    static void Describe(engine::TypeBuilder<ObjectGroups>& type);

    const std::vector<ObjectGroup>& Groups() const { return m_groups; }

    void Initialise();  // when created; a selection made before takes the place of the start state

    int SelectedIndex() const { return m_selected; }
    void SetSelectedIndex(int index);
    const std::string& CurrentGroupName();  // selects the first group when none is
    void SetCurrentGroupName(std::string_view name);

    // Text and enumerations select by name, int and bool by index. Other kinds change nothing.
    void BindValue(const engine::Value& value);

    // Shows or hides one more group; the selection stays. Before creation, no group is known by name.
    void EnableGroup(std::string_view name);
    void DisableGroup(std::string_view name);
    void DisableAllGroups();

    void GetAllObjects();  // takes up those that were added to a group

    void OnCreated() override { Initialise(); }

private:
    void CreateGroupMap();  // raises an error for a name that is missing or taken
    const ObjectGroup* GroupAt(int index) const;
    const ObjectGroup* FindGroup(std::string_view name) const;
    bool IsActiveGroup(const ObjectGroup& group) const;
    void EnableGroup(const ObjectGroup& group);
    void DisableGroup(const ObjectGroup& group);
    void UpdateSceneObjects();
    static void UpdateObject(engine::SceneObject& object, bool show);

    StartState m_startState = StartState::CurrentGroup;
    std::vector<ObjectGroup> m_groups;
    int m_selected = 0;
    bool m_groupSet = false;  // a selection was applied

    std::vector<engine::Ref<engine::SceneObject>> m_allObjects;  // each once
    std::vector<const ObjectGroup*> m_activeGroups;
    std::map<std::string_view, const ObjectGroup*> m_groupMap;
};

}  // namespace QM
