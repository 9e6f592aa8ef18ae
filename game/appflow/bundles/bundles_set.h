#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

enum class WhoHasBundlesMissing_Receiver { NoBundlesMissing, MyDevice, TheirDevice };
enum class WhoHasBundlesMissing_Sender { NoBundlesMissing, TheirDevice, MyDevice };

// Some of the manifest's bundles, a bit for each, in an order that is the same on every device. Copies are the same
// set: they share their bits.
class BundlesSet_QM {
public:
    using Bits = std::vector<bool>;

    BundlesSet_QM() = default;  // without positions or bits
    explicit BundlesSet_QM(std::shared_ptr<Bits> bits);
    explicit BundlesSet_QM(const std::vector<int>& received);  // a bundle is in it where the number is 1
    static BundlesSet_QM Empty() { return BundlesSet_QM(std::vector<int>()); }

    void Init();  // what this device has: packaged, or downloaded in any version
    void BuildPositions();
    void BuildBitArray(bool defaultValue = false);
    void UpdateFromCache();

    int Count() const { return static_cast<int>(m_bundlesBitArray->size()); }
    bool Get(int position) const;  // both raise an error outside the set
    void Set(int position, bool isIn);
    bool Get(const std::string& bundleName) const;  // by bundle or variable name; an unknown one is never in it
    void Set(const std::string& bundleName, bool isIn);
    void AddArena(const std::string& arenaName);  // "Meadow"

    const std::shared_ptr<Bits>& GetArray() const { return m_bundlesBitArray; }
    std::vector<int> GetIntArray() const { return {m_bundlesBitArray->begin(), m_bundlesBitArray->end()}; }
    const std::string& BundleNameFromIndex(int index) const;  // the variable name

    bool HasRequirement(const Bits& required) const;
    bool HasRequirement(const BundlesSet_QM& required) const { return HasRequirement(*required.GetArray()); }
    static WhoHasBundlesMissing_Receiver AreCompatible(const BundlesSet_QM& mine, const BundlesSet_QM& theirs,
                                                       const BundlesSet_QM& required);
    friend BundlesSet_QM operator+(const BundlesSet_QM& left, const BundlesSet_QM& right);  // `left` is the union, too

    static std::string BundleNameToVariableName(const std::string& bundleName);

    std::map<std::string, int> BundlePositions;
    std::vector<std::string> BundleNamesFromPosition;

private:
    bool Holds(int position) const { return position < Count() && Get(position); }
    int PositionOf(const std::string& bundleName) const;  // or -1

    std::shared_ptr<Bits> m_bundlesBitArray = std::make_shared<Bits>();
};

struct BundlesSetExtesnion {
    static bool Compatible(const BundlesSet_QM& first, const BundlesSet_QM& second, const BundlesSet_QM& required) {
        return BundlesSet_QM::AreCompatible(first, second, required) == WhoHasBundlesMissing_Receiver::NoBundlesMissing;
    }
};
