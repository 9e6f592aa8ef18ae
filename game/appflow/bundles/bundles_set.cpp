/*
 * Keeps one bit for each bundle in the manifest, so that two devices can compare their bundles by
 * position alone. The manifest's names, turned into variable names, are sorted and made unique to
 * give the positions; the bits are sized from these, then filled from packaged bundles and the
 * cache, or from received numbers. Positions are a snapshot, to be built once a manifest is there,
 * and they agree between devices only if their manifests give the same names.
 */
#include "game/appflow/bundles/bundles_set.h"

#include <algorithm>

#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/bundles/rules/bundle_names.h"
#include "services/bundles/cache.h"

namespace {

// Letters without regard to case, digits before them; only then a small letter before its capital.
bool IsAlphabeticallyBefore(const std::string& a, const std::string& b) {
    const auto small = [](char letter) { return letter >= 'A' && letter <= 'Z' ? letter - 'A' + 'a' : letter; };
    // Identical strings give false both ways, as the sort requires. Otherwise the higher code
    // wins: "ab" goes before "aB", since 'b' is 98 and 'B' is 66.
    if (std::ranges::equal(a, b, {}, small, small)) return a > b;
    return std::ranges::lexicographical_compare(a, b, {}, small, small);
}

void RequirePosition(int position, std::size_t count) {
    if (position < 0 || static_cast<std::size_t>(position) >= count)
        throw engine::Error("no bundle has the position " + std::to_string(position));
}

}  // namespace

BundlesSet_QM::BundlesSet_QM(std::shared_ptr<Bits> bits) : m_bundlesBitArray(std::move(bits)) {
    BuildPositions();
}

// Surplus numbers are dropped, and positions without a number stay out: with three positions, {1,
// 2} gives in, out, out.
BundlesSet_QM::BundlesSet_QM(const std::vector<int>& received) {
    BuildPositions();
    BuildBitArray();
    for (int i = 0; i < Count() && i < std::ssize(received); ++i) Set(i, received[static_cast<std::size_t>(i)] == 1);
}

void BundlesSet_QM::Init() {
    BuildPositions();
    BuildBitArray();
    UpdateFromCache();
}

void BundlesSet_QM::BuildPositions() {
    std::vector<std::string>& names = BundleNamesFromPosition;
    names.clear();
    for (const std::string& bundle : AssetBundles::AssetBundleManager::AllBundleNamesInManifest()) {
        names.push_back(BundleNameToVariableName(bundle));
    }
    std::ranges::sort(names, IsAlphabeticallyBefore);
    // Sorting has put identical names side by side, so one pass removes them; bundles with the
    // same variable name share one position and one bit.
    names.erase(std::unique(names.begin(), names.end()), names.end());
    BundlePositions.clear();
    for (const std::string& name : names) BundlePositions.emplace(name, static_cast<int>(BundlePositions.size()));
}

void BundlesSet_QM::BuildBitArray(bool defaultValue) {
    // Without positions the present bits stay. Otherwise the pointer gets a new array, and earlier
    // copies of this set keep the old one.
    if (!BundlePositions.empty()) m_bundlesBitArray = std::make_shared<Bits>(BundlePositions.size(), defaultValue);
}

// Only sets bits: a bundle that has left the cache stays in until the bits are built anew.
void BundlesSet_QM::UpdateFromCache() {
    using AssetBundles::AssetBundleManager;
    for (const std::string& bundle : AssetBundleManager::AllBundleNamesInManifest()) {
        if (AssetBundleManager::IsBundlePackaged(bundle)) Set(bundle, true);
    }
    for (const std::string& folder : services::BundleCache::FolderNames()) {
        const std::string bundle = AssetBundleManager::GetBundleNameFromCacheBundle(folder);
        if (bundle != AssetBundleManager::c_UnknownBundleString && services::BundleCache::HoldsAnyVersion(folder))
            Set(bundle, true);
    }
}

bool BundlesSet_QM::Get(int position) const {
    RequirePosition(position, m_bundlesBitArray->size());
    return (*m_bundlesBitArray)[static_cast<std::size_t>(position)];
}

void BundlesSet_QM::Set(int position, bool isIn) {
    RequirePosition(position, m_bundlesBitArray->size());
    (*m_bundlesBitArray)[static_cast<std::size_t>(position)] = isIn;
}

int BundlesSet_QM::PositionOf(const std::string& bundleName) const {
    const auto found = BundlePositions.find(BundleNameToVariableName(bundleName));
    // Bits handed to the constructor may be fewer than the manifest's positions; a name past the
    // last bit counts as unknown.
    return found == BundlePositions.end() || found->second >= Count() ? -1 : found->second;
}

bool BundlesSet_QM::Get(const std::string& bundleName) const {
    const int position = PositionOf(bundleName);
    return position >= 0 && Get(position);
}

void BundlesSet_QM::Set(const std::string& bundleName, bool isIn) {
    if (const int position = PositionOf(bundleName); position >= 0) Set(position, isIn);
}

void BundlesSet_QM::AddArena(const std::string& arenaName) {
    Set("Arena" + arenaName, true);
    Set("Arena" + arenaName + "Shared", true);
}

const std::string& BundlesSet_QM::BundleNameFromIndex(int index) const {
    if (BundleNamesFromPosition.empty()) throw engine::Error("BundleNamesFromPositions not initialised");
    RequirePosition(index, BundleNamesFromPosition.size());
    return BundleNamesFromPosition[static_cast<std::size_t>(index)];
}

bool BundlesSet_QM::HasRequirement(const Bits& required) const {
    for (int i = 0; i < Count() && i < std::ssize(required); ++i) {
        if (required[static_cast<std::size_t>(i)] && !Get(i)) return false;
    }
    return true;
}

WhoHasBundlesMissing_Receiver BundlesSet_QM::AreCompatible(const BundlesSet_QM& mine, const BundlesSet_QM& theirs,
                                                           const BundlesSet_QM& required) {
    // The lowest required position that either side lacks decides, and this device is asked first.
    // With mine {1, 0}, theirs {0, 1} and both required, position 0 already gives TheirDevice.
    for (int i = 0; i < mine.Count(); ++i) {
        if (!required.Holds(i)) continue;
        if (!mine.Holds(i)) return WhoHasBundlesMissing_Receiver::MyDevice;
        if (!theirs.Holds(i)) return WhoHasBundlesMissing_Receiver::TheirDevice;
    }
    return WhoHasBundlesMissing_Receiver::NoBundlesMissing;
}

BundlesSet_QM operator+(const BundlesSet_QM& left, const BundlesSet_QM& right) {
    // Shares the left set's array, whose length therefore limits the sum: {1, 0} plus {0, 1, 1}
    // gives {1, 1}.
    BundlesSet_QM sum(left.GetArray());
    for (int i = 0; i < sum.Count(); ++i) {
        if (right.Holds(i)) sum.Set(i, true);
    }
    return sum;
}

std::string BundlesSet_QM::BundleNameToVariableName(const std::string& bundleName) {
    return BundleNameUtilities::BundleNameToVaraibleName(bundleName);
}
