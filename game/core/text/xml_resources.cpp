/*
 * Loads named resources from XML into a registry and writes resources back as XML. An element's
 * Type attribute picks a serializer from a table shared by the process; its read makes the
 * resource, which is then named, given its PostLoad and handed to the registry as owner. Writing
 * goes the other way, from the container's list through the same table. A type other than
 * TextBlock must be added to the table before a text that uses it is loaded or written.
 */
#include "game/core/text/xml_resources.h"

#include <pugixml.hpp>
#include <sstream>

#include "engine/base/error.h"
#include "engine/base/process_state.h"
#include "engine/content/text_asset.h"
#include "engine/device/data_folder.h"
#include "game/core/text/text_block.h"

namespace QM {

namespace {

constexpr const char* c_root = "XmlResourceContainer";

class PugiElement : public XmlElement {
public:
    explicit PugiElement(pugi::xml_node node) : m_node(node) {}

    // pugixml gives an empty text for an attribute that isn't there, so a reader can't tell it
    // from an empty one.
    std::string Attribute(const char* name) const override { return m_node.attribute(name).as_string(); }
    void SetAttribute(const char* name, const std::string& value) override {
        // Appends without looking for an attribute of that name, so setting one twice writes it
        // twice.
        m_node.append_attribute(name).set_value(value.c_str());
    }
    void ForEachChild(const char* name, const std::function<void(XmlElement&)>& visit) const override {
        for (const pugi::xml_node child : m_node.children(name)) {
            // The wrapper lasts for one visit, so a callback must not keep a reference to it.
            PugiElement element(child);
            visit(element);
        }
    }
    void AddChild(const char* name, const std::function<void(XmlElement&)>& fill) override {
        PugiElement element(m_node.append_child(name));
        fill(element);
    }

private:
    pugi::xml_node m_node;
};

std::map<std::string, XmlSerializer>& Serializers() {
    // Built on the first call, so AddSerializer works even from another file's static
    // initialisers.
    static std::map<std::string, XmlSerializer> serializers = {{"TextBlock", TextBlock::Serializer()}};
    return serializers;
}

std::string WithoutNamespace(const std::string& typeName) {
    return typeName.starts_with("QM.") ? typeName.substr(3) : typeName;
}

}  // namespace

// --- The registry

XmlResources& XmlResources::Instance() {
    return engine::ProcessState<XmlResources>();
}

XmlResource* XmlResources::Get(std::string_view key) const {
    const auto found = m_resourceHashTable.find(key);
    // The registry stays the owner of what the pointer leads to.
    return found == m_resourceHashTable.end() ? nullptr : found->second.get();
}

void XmlResources::Add(const std::string& key, std::unique_ptr<XmlResource> resource) {
    // The first resource under a key stays; a later one is destroyed when this returns.
    m_resourceHashTable.try_emplace(key, std::move(resource));
}

void XmlResources::IterateOver(const std::function<void(const std::string&, XmlResource&)>& iterator) const {
    for (const auto& [name, resource] : m_resourceHashTable) iterator(name, *resource);
}

// --- Serializers

const XmlSerializer* QMSerializerCache::GetSerializer(const std::string& typeName) {
    const auto found = Serializers().find(WithoutNamespace(typeName));
    // Entries of a std::map stay in place when others are added, so the pointer remains good.
    return found == Serializers().end() ? nullptr : &found->second;
}

void QMSerializerCache::AddSerializer(const std::string& key, XmlSerializer serializer) {
    // "QM.X" and "X" are one key, so adding both raises the error.
    if (Serializers().try_emplace(WithoutNamespace(key), std::move(serializer)).second) return;
    throw engine::Error("there is a serializer for \"" + key + "\" already");
}

// --- Files

bool XmlResourceContainer::Load(const std::string& filename, XmlResources& registry) {
    const auto* file = engine::Resources::Load<engine::TextAsset>(filename);
    if (!file) return false;
    try {
        LoadFromText(file->text, registry);
    } catch (const engine::Error& error) {
        throw engine::Error(filename + ": " + error.what());
    }
    return true;
}

void XmlResourceContainer::LoadFromText(std::string_view xml, XmlResources& registry) {
    pugi::xml_document document;
    const pugi::xml_parse_result parsed = document.load_buffer(xml.data(), xml.size());
    if (!parsed) throw engine::Error(std::string(parsed.description()) + " at byte " + std::to_string(parsed.offset));

    for (const pugi::xml_node node : document.document_element().children()) {
        if (node.type() != pugi::node_element) continue;
        const PugiElement element(node);
        const std::string name = element.Attribute("ResourceName");
        // A name that is taken is skipped before its type is looked up: what was loaded first
        // wins, and a duplicate of an unknown type raises no error.
        if (registry.Get(name)) continue;
        const std::string typeName = element.Attribute("Type");
        const XmlSerializer* serializer = QMSerializerCache::GetSerializer(typeName);
        if (!serializer) throw engine::Error("\"" + name + "\": no resource type \"" + typeName + "\"");
        std::unique_ptr<XmlResource> resource = serializer->read(element);
        resource->ResourceName = name;
        // PostLoad sees the name, but the resource can't be found in the registry yet.
        resource->PostLoad();
        registry.Add(name, std::move(resource));
    }
}

// The type name must fit the resource's real type, since a writer may cast without a check, as
// TextBlock's does.
void XmlResourceContainer::AddResource(std::shared_ptr<const XmlResource> resource, std::string typeName) {
    m_resourceList.push_back({std::move(resource), std::move(typeName)});
}

std::string XmlResourceContainer::ToXml() const {
    pugi::xml_document document;
    PugiElement root(document.append_child(c_root));
    for (const Entry& entry : m_resourceList) {
        const XmlSerializer* serializer = QMSerializerCache::GetSerializer(entry.typeName);
        if (!serializer) throw engine::Error("no resource type \"" + entry.typeName + "\"");
        root.AddChild(WithoutNamespace(entry.typeName).c_str(), [&](XmlElement& element) {
            element.SetAttribute("ResourceName", entry.resource->ResourceName);
            element.SetAttribute("Type", WithoutNamespace(entry.typeName));
            serializer->write(*entry.resource, element);
        });
    }
    std::ostringstream text;
    document.save(text, "  ");
    return text.str();
}

void XmlResourceContainer::Save(const std::string& filename) const {
    // The whole text is made before the file is written, so an unknown type raises its error with
    // the file untouched.
    engine::WriteFileSafely(filename, ToXml());
}

}  // namespace QM
