/*
 * Signs a GET so that its address alone grants access for a time. SignedQuery builds the query,
 * hashes the request in its canonical form and signs that hash with a key derived from the secret,
 * which itself stays out of the result. Host, path and parameters are all signed, so the request
 * must use them unchanged.
 */
#include "services/signed_address.h"

#include <cctype>
#include <cstdio>
#include <ctime>

#include "services/crypto.h"

namespace services {

std::string EscapeForAddress(std::string_view text, std::string_view kept) {
    std::string escaped;
    for (const unsigned char byte : text) {
        const char letter = static_cast<char>(byte);
        // Bytes from 128 up are escaped whatever the locale says: "é" in UTF-8 becomes "%C3%A9".
        if ((byte < 128 && std::isalnum(byte)) || kept.find(letter) != std::string_view::npos) {
            escaped += letter;
        } else {
            char code[4];
            std::snprintf(code, sizeof code, "%%%02X", byte);
            escaped += code;
        }
    }
    return escaped;
}

std::string StorageRequest::SignedQuery() const {
    const std::time_t seconds = std::chrono::system_clock::to_time_t(now);
    std::tm parts{};
    gmtime_r(&seconds, &parts);
    char text[32];
    const std::string timeStamp(text, std::strftime(text, sizeof text, "%Y%m%dT%H%M%SZ", &parts));
    const std::string date = timeStamp.substr(0, 8);
    const std::string scope = date + "/" + region + "/s3/aws4_request";

    std::string query =
        "X-Amz-Algorithm=AWS4-HMAC-SHA256&X-Amz-Credential=" + EscapeForAddress(accessKeyId + "/" + scope, "-._~") +
        "&X-Amz-Date=" + timeStamp + "&X-Amz-Expires=86400&X-Amz-SignedHeaders=host";
    // The signature covers parameters sorted by name, and nothing is sorted or escaped here: they
    // must come escaped, in order, with names that sort after "X-Amz-SignedHeaders".
    for (const auto& [name, value] : parameters) query += "&" + name + "=" + value;
    std::string canonicalQuery;
    for (const char letter : query) canonicalQuery += letter == '/' ? "%2F" : std::string(1, letter);
    const std::string request =
        "GET\n" + path + "\n" + canonicalQuery + "\nhost:" + host + "\n\nhost\nUNSIGNED-PAYLOAD";
    const std::string toSign = "AWS4-HMAC-SHA256\n" + timeStamp + "\n" + scope + "\n" + ToHex(Sha256(request));

    std::string key = HmacSha256("AWS4" + secretAccessKey, date);
    // The same order as in the scope.
    for (const char* step : {region.c_str(), "s3", "aws4_request"}) key = HmacSha256(key, step);
    return query + "&X-Amz-Signature=" + ToHex(HmacSha256(key, toSign));
}

}  // namespace services
