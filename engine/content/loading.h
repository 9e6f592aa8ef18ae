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
    std::string Where() const { return m_place.empty() ? m_file : m_file + ": " + m_place; }

    // Finds the object that a reference names and hands it to `assign`: the object itself, then each of its components,
    // until one is accepted. Reports a fault when none is: it has no `wanted`. "./Model/Muzzle" lies in the file
    // itself, seen from its root ("./" is the root), and "*/Muzzle" is its one object of that name; anything else is
    // the path of another content file. A class can be named, too: "./Model/Muzzle:ClassName".
    void Resolve(const ContentNode& node, std::string_view wanted, const std::function<bool(Object&)>& assign);

    // The same for a reference with a member after its last dot, "*/Name.text": the first there that has the member.
    void ResolveMember(const ContentNode& node, Ref<Object>& owner, std::string& member);

    // Runs `read` with the reading of the file in which the value was written: this one, unless it is a parameter.
    void AtOrigin(const ContentNode& node, const std::function<void(Loading&)>& read);

    // Fills the described fields of an object or record from an object node, and reports members that no field has.
    void LoadFields(const TypeInfo& type, void* owner, const ContentNode& node,
                    const std::vector<std::string_view>& otherMembers = {});

private:
    friend class ContentFiles;
    friend class TemplateBuilder;
    friend class TemplateParameters;
    friend class Place;
    // What a reference that begins with "./" or "*/" means. Raises an error when it may mean several.
    using FindInside = std::function<Object*(std::string_view reference)>;

    Loading(std::string file, FindInside findInside) : m_file(std::move(file)), m_findInside(std::move(findInside)) {}
    Object* FindTarget(std::string_view path) const;
    void ResolveText(const std::string& reference, std::string_view wanted, const std::function<bool(Object&)>& assign);
    void RunAfterLoad(Object& object);

    std::string m_file;
    std::string m_place;
    FindInside m_findInside;
};

}  // namespace engine
