/*
 * Keeps the added check functions in one list without duplicates; Run first loads the whole
 * content through Content::Check, then calls them in the order they were added and joins all the
 * faults.
 */
#include "engine/content/content_checks.h"

#include <algorithm>
#include <iterator>

#include "engine/content/content.h"

namespace engine {

namespace {
std::vector<ContentChecks::Check>& AddedChecks() {
    static std::vector<ContentChecks::Check> checks;
    return checks;
}
}  // namespace

void ContentChecks::Add(Check check) {
    if (std::ranges::find(AddedChecks(), check) == AddedChecks().end()) AddedChecks().push_back(check);
}

std::vector<std::string> ContentChecks::Run() {
    std::vector<std::string> faults = Content::Check();
    for (const Check check : AddedChecks()) std::ranges::move(check(), std::back_inserter(faults));
    return faults;
}

}  // namespace engine
