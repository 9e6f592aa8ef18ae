/*
 * Writes vectors as log text such as [FixedVec2:1,0.5], leaving each number to Fixed::ToString;
 * the stream operators pass that text on.
 */
#include "engine/fixed/fixed_vector.h"

#include <ostream>

std::string FixedVec2::ToString() const {
    return "[FixedVec2:" + x.ToString() + "," + y.ToString() + "]";
}

std::string FixedVec3::ToString() const {
    return "[FixedVec3:" + x.ToString() + "," + y.ToString() + "," + z.ToString() + "]";
}

std::ostream& operator<<(std::ostream& out, FixedVec2 vector) {
    return out << vector.ToString();
}

std::ostream& operator<<(std::ostream& out, FixedVec3 vector) {
    return out << vector.ToString();
}
