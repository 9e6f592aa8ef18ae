/*
 * Works out the addresses of bundles for each kind of source. Those read over HTTP put the
 * platform's folder before the bundle's name, while packaged assets get a file address without it.
 * The cloud storage chooses between two groups of settings at each call, by the kind of build, and
 * can also give the address of its list and add a signed query to an address.
 */
#include "game/appflow/bundles/rules/sources.h"

#include <cstdlib>

#include "engine/device/device.h"
#include "engine/time/clock.h"
#include "game/core/settings/settings.h"
#include "services/signed_address.h"

std::string AssetBundles::Utility::GetPlatformName() {
    return GetPlatformForAssetBundles(engine::Device::Current().platform);
}

std::string AssetBundles::Utility::GetPlatformForAssetBundles(std::string_view platform) {
    // The comparison is exact, capitals included: "ios" is no known platform and gives an empty
    // text.
    for (const char* known : {"Linux", "Android", "iOS", "OSX", "Windows", "WebGL"}) {
        if (platform == known) return known;
    }
    return {};
}

namespace {

std::string InPlatformFolder(const std::string& bundleName) {
    return AssetBundles::Utility::GetPlatformName() + "/" + bundleName;
}

// A value that is already there wins over the environment. With neither, the result is empty; the
// check of `set` matters because getenv() gives null for an unset variable, which can't become a
// string.
std::string OrSetting(const std::string& value, const char* setting) {
    const char* const set = std::getenv(setting);
    return value.empty() && set ? set : value;
}

}  // namespace

void AssetBundleSource::Describe(engine::TypeBuilder<AssetBundleSource>& type) {
    type.Class<engine::Asset>("AssetBundleSource");
}

void AssetBundleSource_PackagedAssets::Describe(engine::TypeBuilder<AssetBundleSource_PackagedAssets>& type) {
    type.Class<AssetBundleSource>("AssetBundleSource_PackagedAssets");
}

std::string AssetBundleSource_PackagedAssets::GetBundleURL(const std::string& bundleName) const {
    return "file://" +
           (engine::Content::Folder() / AssetBundles::Utility::AssetBundlesOutputPath / bundleName).string();
}

void AssetBundleSource_GenericHTTP::Describe(engine::TypeBuilder<AssetBundleSource_GenericHTTP>& type) {
    type.Class<AssetBundleSource>("AssetBundleSource_GenericHTTP");
    ENGINE_FIELDS(m_genericCdnUrl);
}

std::string AssetBundleSource_GenericHTTP::GetBundleURL(const std::string& bundleName) const {
    // The address may be written with or without a closing slash; the result has one either way.
    return m_genericCdnUrl + (m_genericCdnUrl.ends_with('/') ? "" : "/") + InPlatformFolder(bundleName);
}

void AssetBundleSource_LocalDevServer::Describe(engine::TypeBuilder<AssetBundleSource_LocalDevServer>& type) {
    type.Class<AssetBundleSource>("AssetBundleSource_LocalDevServer");
    ENGINE_FIELDS(m_devServerAddress);
}

std::string AssetBundleSource_LocalDevServer::GetBundleURL(const std::string& bundleName) const {
    // The slash is added in any case, so m_devServerAddress is to be written without one at its
    // end.
    return m_devServerAddress + "/" + InPlatformFolder(bundleName);
}

void AssetBundleSource_AmazonS3::SourceSettings::Describe(engine::TypeBuilder<SourceSettings>& type) {
    type.Record("AssetBundleSource_AmazonS3.SourceSettings");
    ENGINE_FIELDS(m_S3BucketName, m_S3Region, m_useCloudfront, m_cloudFrontDomain);
}

void AssetBundleSource_AmazonS3::Describe(engine::TypeBuilder<AssetBundleSource_AmazonS3>& type) {
    type.Class<AssetBundleSource>("AssetBundleSource_AmazonS3");
    ENGINE_FIELDS(m_devSourceSettings, m_liveSourceSettings);
}

const AssetBundleSource_AmazonS3::SourceSettings& AssetBundleSource_AmazonS3::Active() const {
    const QM::BuildConfig_QM* const build = QM::Settings::Instance().BuildConfig.Get();
    // Without a build configuration the dev settings hold, so the live ones need a configuration
    // that says it is a submission.
    return build && build->QM_SUBMISSION ? m_liveSourceSettings : m_devSourceSettings;
}

std::string AssetBundleSource_AmazonS3::GetBundleURL(const std::string& bundleName) const {
    // m_cloudFrontDomain is only the part before ".cloudfront.net". The direct address names the
    // bucket after the host; the one through the delivery network doesn't name it at all.
    const std::string root =
        Active().m_useCloudfront ? Active().m_cloudFrontDomain + ".cloudfront.net" : Endpoint() + "/" + BucketName();
    // The prefix is joined as it stands and must bring its own slash: "v1/" leads to
    // "v1/Linux/cards", but "v1" to "v1Linux/cards".
    return "https://" + root + "/" + QM::Settings::Instance().AssetBundlePathPrefix + InPlatformFolder(bundleName);
}

std::string AssetBundleSource_AmazonS3::GetBundleListURL() const {
    // The prefix stops before the platform's folder, so the list takes in the bundles of all
    // platforms.
    return "https://" + Endpoint() + "/" + BucketName() +
           "/?list-type=2&prefix=" + QM::Settings::Instance().AssetBundlePathPrefix;
}

std::string AssetBundleSource_AmazonS3::BuildS3PreSignedURL(const std::string& url,
                                                            const Parameters& parameters) const {
    constexpr std::string_view c_endOfHost = ".com";
    // What follows the first ".com" is passed on as the path. A host of the delivery network ends
    // in ".net", so its addresses normally end in the error below.
    const std::size_t host = url.find(c_endOfHost);
    if (host == url.npos) throw engine::Error("no address of the storage: " + url);
    // The request carries the time of this call, and signed addresses of this storage expire, so
    // make one shortly before its use instead of keeping it.
    const services::StorageRequest request{BucketName() + "." + Endpoint(),
                                           url.substr(host + c_endOfHost.size()),
                                           Region(),
                                           OrSetting(Active().m_S3AccessKeyId, "CORVANE_STORAGE_KEY_ID"),
                                           OrSetting(Active().m_S3SecretAccessKey, "CORVANE_STORAGE_SECRET"),
                                           engine::Clock::UtcNow(),
                                           parameters};
    // The query is added with its own "?", so `url` must come without one; further parameters
    // belong in `parameters`.
    return url + "?" + request.SignedQuery();
}
