/*
 * Registers the two identifier types with the engine, the holder with its reference as a field.
 */
#include "game/core/data/identifier.h"

namespace QM {

void Identifier::Describe(engine::TypeBuilder<Identifier>& type) {
    type.Class<engine::Asset>("QM.Identifier");
}

void IdentifierHolder::Describe(engine::TypeBuilder<IdentifierHolder>& type) {
    type.Class<engine::Component>("QM.IdentifierHolder");
    ENGINE_FIELDS(m_identifier);
}

}  // namespace QM
