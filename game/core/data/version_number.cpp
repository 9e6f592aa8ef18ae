/*
 * Reads a version text into four numbers and compares, prints or packs them. The comparisons go
 * from major to other, and the first part that differs decides.
 */
#include "game/core/data/version_number.h"

#include <algorithm>
#include <limits>
#include <tuple>
#include <vector>

#include "game/core/settings/settings.h"
#include "game/core/text/text_format.h"
#include "game/core/text/unicode.h"

namespace QM {

int VersionNumber::strToInt(std::string_view text) {
    const std::optional<std::int64_t> number = ParseInteger(text);
    // A number too large for int counts as none: 3000000000 gives 0.
    if (!number || *number < std::numeric_limits<int>::min() || *number > std::numeric_limits<int>::max()) return 0;
    return static_cast<int>(*number);
}

VersionNumber VersionNumber::ConvertFromString(std::string_view text) {
    VersionNumber version;
    // Set before the parts are counted, so a text without any point can still be marked as dev.
    version.dev = FoldCase(text).find("dev") != std::string::npos;

    std::vector<std::string> parts(1);
    for (const char c : text) {
        if (c == '.') parts.emplace_back();
        // Other characters are dropped without ending a part: "v1.2-dev3" gives the parts 1 and
        // 23.
        if (c >= '0' && c <= '9') parts.back() += c;
    }
    if (parts.size() < 2) return version;
    // "1.2" is filled up to four parts; whatever follows the fourth is ignored.
    parts.resize(std::max<std::size_t>(parts.size(), 4));
    version.major = strToInt(parts[0]);
    version.minor = strToInt(parts[1]);
    version.bugfix = strToInt(parts[2]);
    version.other = strToInt(parts[3]);
    return version;
}

std::string VersionNumber::ToString() const {
    return std::to_string(major) + "." + std::to_string(minor) + "." + std::to_string(bugfix) + "." +
           std::to_string(other);
}

int VersionNumber::ToInt() const {
    // In 64 bits: a version that a server made up may be of any size.
    return static_cast<int>(std::int64_t{major} * 1000000 + std::int64_t{minor} * 10000 + std::int64_t{bugfix} * 100 +
                            other);
}

std::strong_ordering VersionNumber::operator<=>(const VersionNumber& b) const {
    return std::tie(major, minor, bugfix, other) <=> std::tie(b.major, b.minor, b.bugfix, b.other);
}

bool VersionNumber::IsMajorUpdate(const VersionNumber& a, const VersionNumber& b) {
    return std::tie(a.major, a.minor) > std::tie(b.major, b.minor);
}

bool VersionNumber::IsMinorUpdate(const VersionNumber& a, const VersionNumber& b) {
    return std::tie(a.major, a.minor) == std::tie(b.major, b.minor) && a > b;
}

VersionNumber VersionNumber::GetSmallestIncrement(VersionNumber v) {
    ++v.other;
    return v;
}

std::string VersionNumber::GetAppVersion() {
    return Settings::Instance().ReleaseVersion;
}

}  // namespace QM
