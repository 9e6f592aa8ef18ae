#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/content_node.h"
#include "engine/objects/object.h"

namespace engine {

class TypeInfo;

// The reading of one content file: where in it we are, what is wrong with it, and what its references mean. A fault
// never stops the reading: the field keeps its value, and the file's other faults are found too.
class Loading {
public:
    // Names the place of whatever is read while it lives: "/components/2/m_speed".
    class Place {
    public:
        Place(Loading& loading, std::string_view member);
        Place(Loading& loading, std::size_t index);
        ~Place();
        Place(const Place&) = delete;

    private:
        Loading& m_loading;
        std::size_t m_length;
    };

    // "content/units/footman.json: /components/2: no class \"MoveComponentGruond\""
    void Fault(std::string_view what);

    // Finds the object that a reference names, once every object of the file exists, and hands it to `assign`; reports
    // a fault when there is none or `assign` refuses it. "./Model/Muzzle" lies in the file itself, seen from its root
    // ("./" is the root); anything else is the path of another content file. For a component, the field's class decides
    // which one of the object is meant; "./Model/Muzzle:ClassName" names it.
    void Resolve(const ContentNode& node, const TypeInfo* wanted, std::function<bool(Object&)> assign);

    // Fills the described fields of an object or record from an object node, and reports members that no field has.
    void LoadFields(const TypeInfo& type, void* owner, const ContentNode& node,
                    const std::vector<std::string_view>& otherMembers = {});

private:
    friend class ContentFiles;
    friend class Place;
    std::string m_file;
    std::string m_place;
    std::vector<std::string> m_faults;
    std::vector<std::function<void()>> m_later;
    Object* m_root = nullptr;
};

}  // namespace engine
