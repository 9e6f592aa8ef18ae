#pragma once

#include <cstdint>
#include <string>
#include <vector>

class BundleContents_QM;

enum class BundleAvailabilty { Available, Unavailable, Downloading, Error };

struct DownloadedBytes {
    DownloadedBytes& operator+=(const DownloadedBytes& other);
    float Fraction() const;  // 1 when there is nothing to download

    std::int64_t current = 0;
    std::int64_t total = 0;
};

// How far one bundle is on this device.
struct BundleState {
    explicit BundleState(std::string bundleName);

    BundleAvailabilty RefreshState();
    bool IsAvailable() const { return m_availability == BundleAvailabilty::Available; }
    bool IsWanting() const;                 // neither here nor on its way
    DownloadedBytes GetDownloadProgress();  // refreshed

    std::string m_bundleName;
    BundleAvailabilty m_availability = BundleAvailabilty::Unavailable;
    float m_downloadProgress = 0;
    std::int64_t m_expectedSizeInBytes = -1;
};

// The same for a group, in the device's variant. Once available, it stays so.
class BundleGroupState {
public:
    BundleGroupState(std::string groupName, const BundleContents_QM& contents);

    bool RefreshState();
    DownloadedBytes GetDownloadProgress();
    bool IsAvailable() const { return m_isAvailable; }
    const std::string& GroupName() const { return m_groupName; }
    const std::vector<BundleState>& BundleStates() const { return m_bundles; }

private:
    std::string m_groupName;
    bool m_isAvailable = false;
    std::vector<BundleState> m_bundles;
};
