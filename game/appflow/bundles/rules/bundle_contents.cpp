/*
 * Works out which bundle each content file belongs to, and answers questions by bundle, file,
 * group or asset name. After loading, ApplyRules turns the written rules into plans, enters each
 * plan in its group and in the lists, then indexes the groups and expands the phases; the lookups
 * read what it left behind. BundleContents extends List to fill the game's own lists as well.
 * Dependencies are not kept: FindDependencies reads them out of the files' text at each call.
 */
#include "game/appflow/bundles/rules/bundle_contents.h"

#include <algorithm>
#include <cctype>
#include <set>
#include <sstream>

#include "engine/canvas/sprite.h"
#include "engine/content/asset_bundle.h"
#include "engine/content/text_asset.h"
#include "engine/device/data_folder.h"
#include "game/core/settings/settings.h"
#include "game/core/settings/settings_asset.h"

namespace {

// List sorts files by these endings and the two Find methods add them to the prefix they are
// given, so "menu" is looked up as "menu_audioController". Files that are named otherwise are not
// found.
constexpr const char* c_controllerEnding = "_audioController";
constexpr const char* c_storeEnding = "_musicStore";

// Empty text counts as blank too.
bool IsBlank(std::string_view text) {
    return text.find_first_not_of(" \t\r\n") == text.npos;
}

std::vector<std::string> PathsToDivide() {
    // If this resource exists, its lines are the list, one path to a line and in that order. The
    // inventory is asked only without it.
    const auto* const packed = engine::Resources::Load<engine::TextAsset>(BundleContents_QM::c_bundledFilesResource);
    if (!packed) return engine::ContentInventory::AllPaths();
    std::vector<std::string> paths;
    std::istringstream lines(packed->text);
    for (std::string line; std::getline(lines, line);) paths.push_back(line);
    return paths;
}

// What may be the path of a file. One behind a colon is named as an AssetResource, which loads its bundle itself.
std::vector<std::string_view> PathsWrittenIn(std::string_view text) {
    const auto belongs = [](unsigned char letter) {
        // Setting this bit turns an ASCII capital into its small letter: 'A' is 0x41 and becomes
        // 0x61. Slash and digits are neighbours in ASCII, so one range covers both. A dot doesn't
        // belong, so a word ends before a file's extension. Bytes above 127 stay above 'z' and end
        // a word as well.
        const int small = letter | 0x20;  // not std::isalnum: every letter of every file comes by here
        return (small >= 'a' && small <= 'z') || (letter >= '/' && letter <= '9') || letter == '_' || letter == '-';
    };
    // The views point into the text, which has to outlive them.
    std::vector<std::string_view> paths;
    for (auto begin = text.begin(); (begin = std::find_if(begin, text.end(), belongs)) != text.end();) {
        const std::string_view word(begin, std::find_if_not(begin, text.end(), belongs));
        // From "icons/a bundle:units/b" only "icons/a" is taken: "bundle" has no slash, and
        // "units/b" stands behind a colon. The start of the text is tested first, because there is
        // no letter before it to look at.
        if (word.find('/') != word.npos && (begin == text.begin() || begin[-1] != ':')) paths.push_back(word);
        begin += std::ssize(word);
    }
    return paths;
}

const BundleContents::BundledUnit* FindUnit(const std::vector<BundleContents::BundledUnit>& units,
                                            std::string_view id) {
    const auto found = std::ranges::find(units, id, &BundleContents::BundledUnit::m_unitId);
    return found == units.end() ? nullptr : &*found;
}

}  // namespace

// --- Groups and phases

void BundleGroup::Describe(engine::TypeBuilder<BundleGroup>& type) {
    type.Record("BundleGroup");
    ENGINE_FIELDS(m_groupName, m_source, m_bundles, m_permittedDependencyGroupNames);
}

// In one big build a single source serves every group and the group's own is passed over. Validate
// asks for the group's own all the same.
const AssetBundleSource* BundleGroup::GetActiveSource() const {
    return BundleContents_QM::IsOneBigBuild() ? BundleContents_QM::Instance()->OneBigBuildSource() : m_source.Get();
}

// Judges by what this call has added, so errors that were already in the list don't count against
// the group. The tests don't stop at the first failure.
bool BundleGroup::Validate(std::vector<std::string>& errors) const {
    const std::size_t before = errors.size();
    if (IsBlank(m_groupName)) errors.push_back("Group detected with invalid name");
    if (m_bundles.empty()) errors.push_back("Group " + m_groupName + " does not actually specify any bundles");
    if (!m_source) errors.push_back("Group " + m_groupName + " is missing an AssetBundleSource");
    return errors.size() == before;
}

void DownloadPhase::Describe(engine::TypeBuilder<DownloadPhase>& type) {
    type.Record("BundledContentManager.DownloadPhase");
    ENGINE_FIELDS(m_phaseId, m_bundleGroupsRequired);
}

bool DownloadPhase::Validate(std::vector<std::string>& errors) const {
    const std::size_t before = errors.size();
    if (IsBlank(m_phaseId)) errors.push_back("Phase detected with invalid name");
    if (m_bundleGroupsRequired.empty())
        errors.push_back("Phase " + m_phaseId + " does not actually specify any bundles");
    return errors.size() == before;
}

// --- What follows from the rules

void BundleContents_QM::Describe(engine::TypeBuilder<BundleContents_QM>& type) {
    type.Class<engine::Asset>("BundleContents_QM");
    ENGINE_FIELDS(m_oneBigBuildSource, m_manifestSource, m_bundleGroups, m_downloadPhases,
                  ClearAllCachedBundlesOnUpdate, m_builtIn, m_rules, m_bundleTimestamp, m_bundleVersion);
    // The plans, the index and the lists of files are no fields of the asset; they are derived
    // once the fields have been read.
    type.AfterLoad(&BundleContents_QM::ApplyRules);
}

BundleContents_QM* BundleContents_QM::Instance() {
    static QM::SharedAsset<BundleContents_QM> shared("BundleContents");
    return shared.Get();
}

bool BundleContents_QM::IsOneBigBuild() {
    const QM::BuildConfig_QM* const build = QM::Settings::Instance().BuildConfig.Get();
    // Without a build configuration the bundles count as separate.
    return build && build->AssetBundleForceOneBigBuild;
}

// The order matters. JoinGroup may add groups, so places are noted only after the last plan has
// joined, and the phases come at the end because "*" has to include the added groups. The index
// holds places in m_bundleGroups, so the groups must not be reordered afterwards.
void BundleContents_QM::ApplyRules() {
    m_plans = BundlePlan::Make(m_rules, m_builtIn, PathsToDivide());
    for (const BundlePlan& plan : m_plans) {
        JoinGroup(plan);
        List(plan);
    }
    for (std::size_t place = 0; place < m_bundleGroups.size(); ++place) {
        for (const std::string& bundle : m_bundleGroups[place].m_bundles) {
            // emplace keeps what is there, so a bundle named in two groups belongs to the earlier
            // one.
            m_groupOfBundle.emplace(bundle, place);
            // A dot in the name marks a variant: "icons.hd" is noted, "icons" is not.
            if (bundle.find('.') != bundle.npos) m_cachedBundlesWithVariant.push_back(bundle);
        }
    }
    ExpandPhases();
}

void BundleContents_QM::JoinGroup(const BundlePlan& plan) {
    if (plan.group.empty()) return;
    auto group = std::ranges::find(m_bundleGroups, plan.group, &BundleGroup::m_groupName);
    // A group that only the rules mention is made here, at the end, with the manifest's source and
    // no permitted dependencies. The iterator is taken from insert, as the old one may not survive
    // the growth of the list.
    if (group == m_bundleGroups.end()) group = m_bundleGroups.insert(group, {plan.group, m_manifestSource, {}, {}});
    group->m_bundles.push_back(plan.name);
}

void BundleContents_QM::List(const BundlePlan& plan) {
    for (const std::string& path : plan.paths) {
        // If two plans hold the same file, the later one overwrites the earlier.
        m_bundleOfFile[path] = plan.name;
        if (path.ends_with(c_controllerEnding))
            m_bundledAudioControllers.push_back(QM::AssetResource::InBundle(plan.name, path));
        if (path.ends_with(c_storeEnding)) m_bundledMusicStores.push_back(QM::AssetResource::InBundle(plan.name, path));
    }
}

// Replaces the shorthand by plain names of groups: "*" stands for all of them, "+id" for those of
// an earlier phase, and the rest for itself. Phases are expanded in their order, so an earlier one
// is already complete when it is copied. If phase "a" has "core", then "+a", "maps", "core" in the
// next one becomes "core", "maps".
void BundleContents_QM::ExpandPhases() {
    for (auto phase = m_downloadPhases.begin(); phase != m_downloadPhases.end(); ++phase) {
        // The old list is taken out and kept alive by the loop while the emptied member is filled
        // anew.
        for (const std::string& written : std::exchange(phase->m_bundleGroupsRequired, {})) {
            std::vector<std::string> meant = written == "*" ? GetAllBundleGroupNames() : std::vector{written};
            for (auto earlier = m_downloadPhases.begin(); earlier != phase; ++earlier) {
                // A phase that comes later, or the phase itself, is not matched, and the text then
                // stays as it was written.
                if (written == "+" + earlier->m_phaseId) meant = earlier->m_bundleGroupsRequired;
            }
            for (std::string& group : meant) {
                if (!std::ranges::count(phase->m_bundleGroupsRequired, group))
                    phase->m_bundleGroupsRequired.push_back(std::move(group));
            }
        }
    }
}

// Joins the bundles that the rule names with those whose files are mentioned in the text of this
// bundle's own files. Only direct dependencies are given, not what those need in turn. The set
// leaves them sorted and without duplicates. An unknown bundle has none.
std::vector<std::string> BundleContents_QM::FindDependencies(const std::string& bundleName) const {
    const BundlePlan* const plan = FindPlan(bundleName);
    if (!plan) return {};
    std::set<std::string> needed(plan->needs.begin(), plan->needs.end());
    for (const std::string& path : plan->paths) {
        const std::string file = engine::ContentInventory::FileName(path);
        // Other kinds of files are not searched, so what they refer to has to be named in the
        // rule's needs.
        if (!file.ends_with(".json") && !file.ends_with(".score")) continue;
        // A file that can't be read counts as empty and adds nothing.
        const std::string text = engine::ReadFile(engine::Content::Folder() / file).value_or("");
        for (const std::string_view written : PathsWrittenIn(text)) needed.insert(BundleOfFile(written));
    }
    // BundleOfFile gives an empty name for whatever is in no bundle, and files often mention
    // others of their own bundle; neither is a dependency.
    needed.erase("");
    needed.erase(bundleName);
    return {needed.begin(), needed.end()};
}

// --- Looking things up

const QM::AssetResource* BundleContents_QM::FindAsset(const std::vector<QM::AssetResource>& list,
                                                      std::string_view assetName) {
    const auto found = std::ranges::find(list, assetName, &QM::AssetResource::AssetName);
    return found == list.end() ? nullptr : &*found;
}

const QM::AssetResource* BundleContents_QM::FindBundledAudioController(const std::string& prefix) const {
    return FindAsset(m_bundledAudioControllers, prefix + c_controllerEnding);
}

const QM::AssetResource* BundleContents_QM::FindBundledMusicStore(const std::string& prefix) const {
    return FindAsset(m_bundledMusicStores, prefix + c_storeEnding);
}

std::vector<std::string> BundleContents_QM::GetAllBundleGroupNames() const {
    std::vector<std::string> names;
    for (const BundleGroup& group : m_bundleGroups) names.push_back(group.m_groupName);
    return names;
}

// In one big build the groups all give the same source, so at most one is returned. A group
// without a source adds nothing.
std::vector<const AssetBundleSource*> BundleContents_QM::GetAllSources() const {
    std::vector<const AssetBundleSource*> sources;
    for (const BundleGroup& group : m_bundleGroups) {
        const AssetBundleSource* const source = group.GetActiveSource();
        if (source && !std::ranges::count(sources, source)) sources.push_back(source);
    }
    return sources;
}

const BundleGroup* BundleContents_QM::GetBundleGroupFromBundle(std::string_view bundleName) const {
    const auto found = m_groupOfBundle.find(bundleName);
    return found == m_groupOfBundle.end() ? nullptr : &m_bundleGroups[found->second];
}

// One big build comes first, since it overrides even the manifest's source. The manifest is then
// told by its name, before the groups are searched. A bundle in no group gives null, which
// GetBundleURL turns into an empty URL.
const AssetBundleSource* BundleContents_QM::GetActiveSourceForBundle(std::string_view bundleName) const {
    if (IsOneBigBuild()) return OneBigBuildSource();
    if (bundleName == c_manifestBundleName) return ManifestSource();
    const BundleGroup* const group = GetBundleGroupFromBundle(bundleName);
    return group ? group->GetActiveSource() : nullptr;
}

std::string BundleContents_QM::GetBundleURL(const std::string& bundleName) const {
    const AssetBundleSource* const source = GetActiveSourceForBundle(bundleName);
    return source ? source->GetBundleURL(bundleName) : "";
}

// If two plans bear the same name, the first is found.
const BundlePlan* BundleContents_QM::FindPlan(std::string_view bundleName) const {
    const auto found = std::ranges::find(m_plans, bundleName, &BundlePlan::name);
    return found == m_plans.end() ? nullptr : &*found;
}

std::vector<std::string> BundleContents_QM::AllBundleNames() const {
    std::vector<std::string> names;
    for (const BundlePlan& plan : m_plans) names.push_back(plan.name);
    return names;
}

// An empty name means that the file is in no bundle; FindDependencies and CheckReferences build on
// that.
std::string BundleContents_QM::BundleOfFile(std::string_view path) const {
    const auto found = m_bundleOfFile.find(path);
    return found == m_bundleOfFile.end() ? "" : found->second;
}

// --- The game's lists

void BundleContents::Describe(engine::TypeBuilder<BundleContents>& type) {
    type.Class<BundleContents_QM>("BundleContents");
}

// The base's List has to run too, or the files of the plan would be missing from m_bundleOfFile.
// Units are entered once for each plan, the assets further down once for each path.
void BundleContents::List(const BundlePlan& plan) {
    using Holds = BundleRule::Holds;
    BundleContents_QM::List(plan);
    if (plan.holds == Holds::UnitInGame) m_bundledUnitsInGame.push_back({plan.name, plan.id});
    if (plan.holds == Holds::UnitFrontEnd) m_bundledUnitsFrontEnd.push_back({plan.name, plan.id});
    // Nothing else takes off the counts that a match's loading adds to these.
    if (plan.holds == Holds::UnitInGame || plan.holds == Holds::LoadingScreens)
        m_bundlesNotRequiredInFrontend.push_back(plan.name);

    for (const std::string& path : plan.paths) {
        const auto addTo = [&](auto& list) { list.push_back(QM::AssetResource::InBundle(plan.name, path)); };
        if (plan.holds == Holds::LoadingScreens) addTo(m_bundledLoadingScreens);
        if (plan.holds == Holds::ShopArt) addTo(m_bundledShopArt);
        // Looks at the three letters behind the last slash, as in "ui/sa_icons". Without a slash
        // rfind gives npos, and adding 1 wraps it round to 0, so the name is compared from its
        // beginning. This doesn't depend on what the plan holds, so an atlas can be in a second
        // list as well.
        if (path.compare(path.rfind('/') + 1, 3, "sa_") == 0) addTo(m_bundledSpriteAtlases);
    }
}

const BundleContents::BundledUnit* BundleContents::FindBundleForUnitInGame(std::string_view unitId) const {
    return FindUnit(m_bundledUnitsInGame, unitId);
}

const BundleContents::BundledUnit* BundleContents::FindBundleForUnitFrontEnd(std::string_view unitId) const {
    return FindUnit(m_bundledUnitsFrontEnd, unitId);
}

// An asset that is not in the list gives an empty name, so callers have to test for that before
// they load.
std::string BundleContents::BundleOfAsset(const std::vector<QM::AssetResource>& list, std::string_view assetName) {
    const QM::AssetResource* const asset = FindAsset(list, assetName);
    return asset ? asset->AssetBundleName() : "";
}

std::string BundleContents::GetShopArtBundleFromAsset(std::string_view assetName) const {
    return BundleOfAsset(m_bundledShopArt, assetName);
}

std::string BundleContents::GetSpriteAtlasBundleNameFromAsset(std::string_view assetName) const {
    return BundleOfAsset(m_bundledSpriteAtlases, assetName);
}

std::string BundleContents::GetLoadingScreenBundleFromAsset(std::string_view assetName) const {
    return BundleOfAsset(m_bundledLoadingScreens, assetName);
}

// Goes from the atlas to its bundle, loads the atlas while the caller waits, and looks for the
// sprite in it. The result is null if the atlas is in no list, if it can't be loaded or if the
// object is of another type, since dynamic_cast gives null for both of the last two.
engine::Sprite* BundleContents::GetSpriteFromAtlasInBundle(const std::string& atlasName,
                                                           std::string_view assetName) const {
    const std::string bundle = GetSpriteAtlasBundleNameFromAsset(atlasName);
    if (bundle.empty()) return nullptr;
    const auto* const atlas = dynamic_cast<engine::SpriteAtlas*>(
        QM::BundleDelivery::Get().LoadAssetSync(bundle, atlasName, &engine::TypeInfo::Of<engine::SpriteAtlas>()));
    return atlas ? atlas->Find(assetName) : nullptr;
}
