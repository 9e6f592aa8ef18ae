#pragma once

#include <compare>
#include <string>
#include <string_view>

namespace QM {

// "major.minor.bugfix.other", as client, server and timed events exchange it.
class VersionNumber {
public:
    int major = 0;
    int minor = 0;
    int bugfix = 0;
    int other = 0;
    bool dev = false;  // of a development build; doesn't count in comparisons

    // Takes the digits and points of any text; a text with a single part is no version and gives zeros.
    static VersionNumber ConvertFromString(std::string_view text);
    static int strToInt(std::string_view text);  // 0 when it is none

    std::string ToString() const;  // always four numbers
    int ToInt() const;             // 1.2.3.4 as 1020304
    bool IsDevBuild() const { return dev; }
    bool NotSet() const { return *this == VersionNumber(); }
    bool IsValid() const { return major >= 0 && minor >= 0 && bugfix >= 0 && other >= 0 && !NotSet(); }

    std::strong_ordering operator<=>(const VersionNumber& b) const;
    bool operator==(const VersionNumber& b) const { return (*this <=> b) == 0; }

    static bool IsMajorUpdate(const VersionNumber& a, const VersionNumber& b);  // from b to a
    static bool IsMinorUpdate(const VersionNumber& a, const VersionNumber& b);
    static VersionNumber GetSmallestIncrement(VersionNumber v);

    // This client's own.
    static std::string GetAppVersion();
    static std::string GetCurrentVersionNumberStr() { return GetAppVersion(); }
    static VersionNumber GetCurrentVersionNumber() { return ConvertFromString(GetAppVersion()); }
};

}  // namespace QM
