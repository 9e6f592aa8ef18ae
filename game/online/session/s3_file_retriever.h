#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/content/content.h"
#include "engine/time/routine.h"
#include "game/core/services/singleton.h"
#include "services/web_request.h"

// Where the files lie that the client reads before it signs in: the asset "QMS3Settings".
class S3Settings : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<S3Settings>& type);
    static constexpr const char* c_folderPrefix = "live";

    static S3Settings& Instance();  // raises an error without the asset

    std::string m_S3Endpoint;  // the storage service's host for the region; empty: the backend's own file address
    std::string m_S3Region;
    std::string m_S3BucketName;
    std::string m_S3AccessKeyID;  // these two for signed addresses only
    std::string m_S3SecretAccessKey;
};

// Fetches one of those files by its name.
class S3FileRetriever : public QM::Singleton<S3FileRetriever> {
public:
    static void Describe(engine::TypeBuilder<S3FileRetriever>& type);

    enum class S3AuthType { None, PreSigned };
    struct S3Response {
        bool Succeeded() const { return WebResponse && WebResponse->Error().empty(); }
        std::shared_ptr<services::WebRequest> WebResponse;  // none when the device has no connection
    };
    using Callback = std::function<void(const S3Response&)>;

    static void S3Request_GET(const std::string& itemName, S3AuthType authType, Callback responseCallback);
    static void S3Request_GET(const std::string& itemName, Callback responseCallback) {
        S3Request_GET(itemName, S3AuthType::None, std::move(responseCallback));
    }

    static std::string PublicAddress(const std::string& itemName);
    // By Signature Version 4, good for a day. Raises an error while the server's time is not known.
    static std::string PreSignedAddress(const std::string& itemName);

    void OnCreated() override { OnAwake(this); }

private:
    static engine::Routine Fetch(std::string address, Callback responseCallback);
};
