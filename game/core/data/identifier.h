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

class IIdentifierProvider {
public:
    virtual ~IIdentifierProvider() = default;
    virtual engine::Ref<QM::Identifier> Identifier() const = 0;
};

// Gives its object an identifier.
class IdentifierHolder : public engine::Component, public IIdentifierProvider {
public:
    static void Describe(engine::TypeBuilder<IdentifierHolder>& type);

    engine::Ref<QM::Identifier> Identifier() const override { return m_identifier; }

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
