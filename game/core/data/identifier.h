#pragma once

#include <functional>

#include "engine/content/content.h"
#include "engine/objects/component.h"

namespace QM {

// A data asset used as a name: two with the same asset name mean the same.
class Identifier : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<Identifier>& type);

    friend bool operator==(const Identifier& a, const Identifier& b) { return a.Name() == b.Name(); }
};

// The same for references, of which either may be empty.
inline bool SameIdentifier(const Identifier* a, const Identifier* b) {
    return a == b || (a && b && *a == *b);
}

// A reference that compares as identifiers do.
class IdentifierRef : public engine::Ref<Identifier> {
public:
    IdentifierRef(const engine::Ref<Identifier>& identifier) : Ref(identifier) {}
    friend bool operator==(const IdentifierRef& a, const IdentifierRef& b) { return SameIdentifier(a.Get(), b.Get()); }
};

class IIdentifierProvider {
public:
    virtual ~IIdentifierProvider() = default;
    virtual IdentifierRef Identifier() const = 0;
};

// Gives its object an identifier.
class IdentifierHolder : public engine::Component, public IIdentifierProvider {
public:
    static void Describe(engine::TypeBuilder<IdentifierHolder>& type);

    IdentifierRef Identifier() const override { return m_identifier; }

private:
    engine::Ref<QM::Identifier> m_identifier;
};

}  // namespace QM

template <>
struct std::hash<QM::Identifier> {
    std::size_t operator()(const QM::Identifier& identifier) const noexcept {
        return std::hash<std::string>()(identifier.Name());
    }
};
