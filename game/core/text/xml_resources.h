#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace QM {

// A named piece of data from an XML file of the application.
class XmlResource {
public:
    virtual ~XmlResource() = default;
    virtual void PostLoad() {}  // once, right after it was read

    std::string ResourceName;
};

// Everything that was loaded, by name. The first resource of a name stays until it is removed.
class XmlResources {
public:
    static XmlResources& Instance();

    XmlResource* Get(std::string_view key) const;  // null when there is none
    XmlResource* Find(std::string_view key) const { return Get(key); }
    void Add(const std::string& key, std::unique_ptr<XmlResource> resource);
    void Remove(const std::string& key) { m_resourceHashTable.erase(key); }
    void Clear() { m_resourceHashTable.clear(); }
    int GetNumResources() const { return static_cast<int>(m_resourceHashTable.size()); }
    void IterateOver(const std::function<void(const std::string&, XmlResource&)>& iterator) const;

private:
    std::map<std::string, std::unique_ptr<XmlResource>, std::less<>> m_resourceHashTable;
};

// An element of an XML file, as the types that are stored in one read and write it. Hides the XML library.
class XmlElement {
public:
    virtual ~XmlElement() = default;
    virtual std::string Attribute(const char* name) const = 0;  // empty when absent
    virtual void SetAttribute(const char* name, const std::string& value) = 0;
    virtual void ForEachChild(const char* name, const std::function<void(XmlElement&)>& visit) const = 0;
    virtual void AddChild(const char* name, const std::function<void(XmlElement&)>& fill) = 0;
};

// How one type of resource is read and written.
struct XmlSerializer {
    std::function<std::unique_ptr<XmlResource>(const XmlElement&)> read;
    std::function<void(const XmlResource&, XmlElement&)> write;
};

// The serializers by the type's name, with or without "QM.".
class QMSerializerCache {
public:
    static const XmlSerializer* GetSerializer(const std::string& typeName);       // null for a name that names no type
    static void AddSerializer(const std::string& key, XmlSerializer serializer);  // raises an error for a second one
};

// A file of resources of any type.
class XmlResourceContainer {
public:
    // Reads the text resource of that name into the registry, except for resources that it holds already. False when
    // there is no such file; raises an error when it can't be read.
    static bool Load(const std::string& filename, XmlResources& registry = XmlResources::Instance());
    static void LoadFromText(std::string_view xml, XmlResources& registry = XmlResources::Instance());

    void AddResource(std::shared_ptr<const XmlResource> resource, std::string typeName);
    void Clear() { m_resourceList.clear(); }
    void Save(const std::string& filename) const;
    std::string ToXml() const;

private:
    struct Entry {
        std::shared_ptr<const XmlResource> resource;
        std::string typeName;
    };
    std::vector<Entry> m_resourceList;
};

}  // namespace QM
