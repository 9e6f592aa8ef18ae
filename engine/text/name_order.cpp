/*
 * Compares two names by a language's collation rules, which ICU provides. A collator is opened
 * when its language is first asked for and then kept in a map, so that the many comparisons of one
 * sorting share it.
 */
#include "engine/text/name_order.h"

#include <unicode/ucol.h>

#include <map>
#include <memory>
#include <stdexcept>
#include <string>

namespace engine {
namespace {

struct Close {
    void operator()(UCollator* collator) const { ucol_close(collator); }
};

// Opening one reads its tables, which takes longer than any sorting.
const UCollator& CollatorOf(const std::string& language) {
    static std::map<std::string, std::unique_ptr<UCollator, Close>> collators;
    std::unique_ptr<UCollator, Close>& collator = collators[language];
    UErrorCode error = U_ZERO_ERROR;
    // If this fails, the map's entry stays empty and the next call tries again.
    if (!collator) collator.reset(ucol_open(language.empty() ? "root" : language.c_str(), &error));
    if (!collator) throw std::runtime_error(std::string("no order of names: ") + u_errorName(error));
    return *collator;
}

}  // namespace

bool StandsBefore(std::string_view name, std::string_view other, std::string_view language) {
    UErrorCode error = U_ZERO_ERROR;
    // Equal names stand before each other in neither direction, as sorting functions demand.
    return ucol_strcollUTF8(&CollatorOf(std::string(language)), name.data(), static_cast<std::int32_t>(name.size()),
                            other.data(), static_cast<std::int32_t>(other.size()), &error) == UCOL_LESS;
}

}  // namespace engine
