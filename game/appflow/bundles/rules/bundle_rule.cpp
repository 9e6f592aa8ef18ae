/*
 * Turns the bundle rules and the paths of the content into bundle plans. The built-in patterns
 * take their files first, then the rules run in their order; a taken file is gone for whatever
 * follows, so moving a rule can move files between bundles. Each id of a rule, listed or found by
 * its pattern, gives one plan, and the id is filled into the rule's names and further patterns.
 */
#include "game/appflow/bundles/rules/bundle_rule.h"

#include <algorithm>
#include <set>

#include "engine/base/letter_case.h"

namespace {

constexpr std::string_view c_idMark = "{id}";

std::string WithMarkFilled(std::string text, std::string_view mark, std::string_view value) {
    // Goes on behind the inserted value, so a value that contains the mark isn't filled again and
    // the loop ends.
    for (std::size_t at = 0; (at = text.find(mark, at)) != text.npos; at += value.size()) {
        text.replace(at, mark.size(), value);
    }
    return text;
}

std::string WithId(const std::string& text, const std::string& id) {
    // The last word begins at the last capital: "duskMoth2" gives "moth2". An id without capitals
    // is its own last word.
    const std::size_t capital = id.find_last_of("ABCDEFGHIJKLMNOPQRSTUVWXYZ");
    const std::string lastWord = engine::LowerCase(capital == id.npos ? id : id.substr(capital));
    return WithMarkFilled(WithMarkFilled(text, c_idMark, id), "{word}", lastWord);
}

// The id loses its capitals before WithId looks for them, so here "{word}" stands for the whole
// id: "duskMoth" gives "duskmoth", where a file pattern gets "moth".
std::string BundleNameWithId(const std::string& text, const std::string& id) {
    return WithId(text, engine::LowerCase(id));
}

bool MatchesPattern(std::string_view pattern, std::string_view path, std::string& id) {
    const std::size_t plain = pattern.find_first_of("*{");
    if (plain == pattern.npos) return pattern == path;
    if (!path.starts_with(pattern.substr(0, plain))) return false;
    pattern.remove_prefix(plain);
    path.remove_prefix(plain);

    const bool isId = pattern.starts_with(c_idMark), crossesFolders = pattern.starts_with("**");
    pattern.remove_prefix(isId ? c_idMark.size() : crossesFolders ? 2 : 1);
    // "*" and "{id}" end at the next slash, while "**" may run to the end of the path.
    const std::size_t longest = crossesFolders ? path.size() : std::min(path.find('/'), path.size());
    for (std::size_t length = isId ? 1 : 0; length <= longest; ++length) {
        if (!MatchesPattern(pattern, path.substr(length), id)) continue;
        if (isId) id = path.substr(0, length);
        return true;
    }
    return false;
}

// The files that no rule has taken yet.
class UnclaimedFiles {
public:
    explicit UnclaimedFiles(const std::vector<std::string>& paths) : m_paths(paths.begin(), paths.end()) {}

    // Each with the id that it has in the pattern.
    std::vector<std::pair<std::string, std::string>> Take(std::string_view pattern) {
        std::vector<std::pair<std::string, std::string>> taken;
        const std::string_view start = pattern.substr(0, pattern.find_first_of("*{"));
        // The set is sorted, so paths with the same start lie together: the search begins at the
        // first of them and stops at the first path without it.
        for (auto path = m_paths.lower_bound(start); path != m_paths.end() && path->starts_with(start);) {
            std::string id;
            const bool matches = MatchesPattern(pattern, *path, id);
            if (matches) taken.emplace_back(*path, id);
            path = matches ? m_paths.erase(path) : std::next(path);
        }
        return taken;
    }

private:
    // Views into the list given to the constructor, which must outlive this object unchanged.
    std::set<std::string_view> m_paths;
};

}  // namespace

const engine::EnumTable& EnumTableOf(BundleRule::Holds) {
    // The numbers are those of the enumerators in Holds, so a change of their order must be made
    // here too.
    static constexpr engine::EnumMember members[] = {
        {"Other", 0}, {"UnitInGame", 1}, {"UnitFrontEnd", 2}, {"LoadingScreens", 3}, {"ShopArt", 4}};
    static constexpr engine::EnumTable table{"BundleRule.Holds", members};
    return table;
}

void BundleRule::Describe(engine::TypeBuilder<BundleRule>& type) {
    type.Record("BundleRule");
    ENGINE_FIELDS(bundle, group);
    // "for" is a keyword of C++ and can't name the member, so this field is entered with its own
    // text.
    type.Field("for", &BundleRule::forEach);
    ENGINE_FIELDS(ids, files, needs, holds);
}

std::vector<BundlePlan> BundlePlan::Make(const std::vector<BundleRule>& rules, const std::vector<std::string>& builtIn,
                                         const std::vector<std::string>& paths) {
    UnclaimedFiles unclaimed(paths);
    // The result isn't needed: taking the files keeps the rules from getting them.
    for (const std::string& pattern : builtIn) unclaimed.Take(pattern);

    std::vector<BundlePlan> plans;
    for (const BundleRule& rule : rules) {
        // Keyed by id, so an id that is both listed and found makes one bundle. The plans of a
        // rule come out in the order of their ids, and an earlier id has first choice of files.
        std::map<std::string, std::vector<std::string>> pathsById;
        // A listed id gets a plan even when no file matches.
        for (const std::string& id : rule.ids) pathsById[id];
        if (rule.forEach.empty() && rule.ids.empty()) pathsById[""];
        // An empty pattern equals no path that has a name, so a rule without one takes nothing
        // here.
        for (auto& [path, id] : unclaimed.Take(rule.forEach)) pathsById[id].push_back(std::move(path));

        for (auto& [id, own] : pathsById) {
            BundlePlan plan{
                BundleNameWithId(rule.bundle, id), WithId(rule.group, id), id, rule.holds, std::move(own), {}};
            for (const std::string& pattern : rule.files) {
                for (auto& file : unclaimed.Take(WithId(pattern, id))) plan.paths.push_back(std::move(file.first));
            }
            for (const std::string& needed : rule.needs) plan.needs.push_back(BundleNameWithId(needed, id));
            plans.push_back(std::move(plan));
        }
    }
    return plans;
}
