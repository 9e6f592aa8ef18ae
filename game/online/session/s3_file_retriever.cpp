/*
 * Builds the address of a stored file and fetches it over several frames. S3Request_GET picks a
 * public or a signed address and starts Fetch as a routine on the singleton, which hands the
 * response to the callback. Both kinds of address take their host, bucket and keys from the
 * S3Settings asset, so a request raises an error if the content lacks it.
 */
#include "game/online/session/s3_file_retriever.h"

#include "engine/base/letter_case.h"
#include "game/core/services/internet.h"
#include "game/core/settings/settings_asset.h"
#include "game/core/text/languages.h"
#include "game/online/requests/server_time.h"
#include "services/backend/backend_client.h"
#include "services/signed_address.h"

namespace {

std::string PathInBucket(const std::string& itemName) {
    // "news.json" becomes "/live/news.json". The leading slash matters: the callers append this
    // directly to a bucket or host name.
    return std::string("/") + S3Settings::c_folderPrefix + "/" + services::EscapeForAddress(itemName, "-._~/");
}

}  // namespace

void S3Settings::Describe(engine::TypeBuilder<S3Settings>& type) {
    type.Class<engine::Asset>("S3Settings");
    ENGINE_FIELDS(m_S3Endpoint, m_S3Region, m_S3BucketName, m_S3AccessKeyID, m_S3SecretAccessKey);
}

S3Settings& S3Settings::Instance() {
    static QM::SharedAsset<S3Settings> shared("QMS3Settings");
    S3Settings* const settings = shared.Get();
    if (!settings) throw engine::Error("the content has no \"QMS3Settings\"");
    return *settings;
}

void S3FileRetriever::Describe(engine::TypeBuilder<S3FileRetriever>& type) {
    type.Class<Singleton>("S3FileRetriever");
}

void S3FileRetriever::S3Request_GET(const std::string& itemName, S3AuthType authType, Callback responseCallback) {
    // A value outside the two known types is dropped without running the callback.
    if (authType != S3AuthType::None && authType != S3AuthType::PreSigned) return;
    // The backend has some pages in more than one language; other storage ignores the question.
    const std::string language = "?lang=" + engine::LowerCase(QM::Languages::GetCurrentLanguageID());
    // Only the public address gets the language. A signed one already has its query, and the
    // language wouldn't be part of what was signed.
    std::string address =
        authType == S3AuthType::None ? PublicAddress(itemName) + language : PreSignedAddress(itemName);
    Instance()->StartRoutine(Fetch(std::move(address), std::move(responseCallback)));
}

// The parameters are taken by value because the routine outlives the call that started it.
engine::Routine S3FileRetriever::Fetch(std::string address, Callback responseCallback) {
    S3Response response;
    // Without a connection no request is made, but the callback still runs, with a response whose
    // Succeeded() is false.
    if (QM::Internet::IsConnected(true)) {
        response.WebResponse = services::WebRequest::Get(address);
        while (!response.WebResponse->IsDone()) co_await engine::NextFrame{};
    }
    responseCallback(response);
}

std::string S3FileRetriever::PublicAddress(const std::string& itemName) {
    const S3Settings& settings = S3Settings::Instance();
    // The bucket's name follows directly, so either form of the service address has to end in a
    // slash.
    const std::string service = settings.m_S3Endpoint.empty() ? services::BackendClient::Current().FileAddress()
                                                              : "https://" + settings.m_S3Endpoint + "/";
    return service + settings.m_S3BucketName + PathInBucket(itemName);
}

// With an endpoint set, the bucket is part of the host here, while PublicAddress puts it in the
// path.
std::string S3FileRetriever::PreSignedAddress(const std::string& itemName) {
    const S3Settings& settings = S3Settings::Instance();
    // The backend's own file address has no host for each bucket.
    const std::string address = settings.m_S3Endpoint.empty() ? PublicAddress(itemName)
                                                              : "https://" + settings.m_S3BucketName + "." +
                                                                    settings.m_S3Endpoint + PathInBucket(itemName);
    const std::size_t hostStart = address.find("//") + 2;
    const std::size_t pathStart = address.find('/', hostStart);
    const std::string host = address.substr(hostStart, pathStart - hostStart);

    // Host and path are cut from the finished address, so the signature covers the same place that
    // is fetched.
    const services::StorageRequest request{host,
                                           address.substr(pathStart),
                                           settings.m_S3Region,
                                           settings.m_S3AccessKeyID,
                                           settings.m_S3SecretAccessKey,
                                           ServerTime::UTCTimeNow(),
                                           {}};
    return address + "?" + request.SignedQuery();
}
