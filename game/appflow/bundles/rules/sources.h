#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/content/content.h"

namespace AssetBundles {

struct Utility {
    static constexpr const char* AssetBundlesOutputPath = "AssetBundles";
    static std::string GetPlatformName();                                      // the folder in a bundle's address
    static std::string GetPlatformForAssetBundles(std::string_view platform);  // empty where there are none
};

}  // namespace AssetBundles

// One kind of place that bundles come from.
class AssetBundleSource : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<AssetBundleSource>& type);
    enum class SourceType { Invalid, HTTP, PackagedAssets, AppleODR };

    virtual std::string GetSourceName() const = 0;
    virtual SourceType GetSourceType() const { return SourceType::HTTP; }
    virtual std::string GetBundleURL(const std::string& bundleName) const = 0;
};

// The files that came with the program. They are read in place: the address only tells where they are.
class AssetBundleSource_PackagedAssets : public AssetBundleSource {
public:
    static void Describe(engine::TypeBuilder<AssetBundleSource_PackagedAssets>& type);

    std::string GetSourceName() const override { return "PackagedAssets"; }
    SourceType GetSourceType() const override { return SourceType::PackagedAssets; }
    std::string GetBundleURL(const std::string& bundleName) const override;
};

class AssetBundleSource_GenericHTTP : public AssetBundleSource {
public:
    static void Describe(engine::TypeBuilder<AssetBundleSource_GenericHTTP>& type);

    std::string GetSourceName() const override { return "GenericHTTP"; }
    std::string GetBundleURL(const std::string& bundleName) const override;

    std::string m_genericCdnUrl;
};

class AssetBundleSource_LocalDevServer : public AssetBundleSource {
public:
    static void Describe(engine::TypeBuilder<AssetBundleSource_LocalDevServer>& type);

    std::string GetSourceName() const override { return "GenericHTTP"; }
    std::string GetBundleURL(const std::string& bundleName) const override;

    std::string m_devServerAddress;
};

// A bucket of the cloud storage, read directly or through its delivery network.
class AssetBundleSource_AmazonS3 : public AssetBundleSource {
public:
    static void Describe(engine::TypeBuilder<AssetBundleSource_AmazonS3>& type);

    struct SourceSettings {
        static void Describe(engine::TypeBuilder<SourceSettings>& type);
        std::string m_S3BucketName;
        // No fields of the content, which is packed: unless code sets them, they are the settings
        // CORVANE_STORAGE_KEY_ID and CORVANE_STORAGE_SECRET.
        std::string m_S3AccessKeyId;
        std::string m_S3SecretAccessKey;
        std::string m_S3Region;
        bool m_useCloudfront = false;
        std::string m_cloudFrontDomain;
    };
    using Parameters = std::vector<std::pair<std::string, std::string>>;

    std::string GetSourceName() const override { return "AmazonS3"; }
    std::string GetBundleURL(const std::string& bundleName) const override;
    std::string GetBundleListURL() const;
    std::string BuildS3PreSignedURL(const std::string& url, const Parameters& additionalQueryParameters = {}) const;

    const std::string& BucketName() const { return Active().m_S3BucketName; }
    const std::string& Region() const { return Active().m_S3Region; }

    SourceSettings m_devSourceSettings;
    SourceSettings m_liveSourceSettings;  // of submission builds

private:
    const SourceSettings& Active() const;
    std::string Endpoint() const { return "s3." + Region() + ".amazonaws.com"; }
};
