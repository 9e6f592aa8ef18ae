#pragma once

#include <any>
#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "game/meta/chests/records/gacha_requests.h"
#include "game/online/requests/trackable.h"

// The kinds whose payloads are records of higher folders. That of a purchase is kept as it came.
struct StorePurchase {
    static constexpr std::string_view TrackedResponsePrefix = "store";
};
struct DailyLoginRewards_ClaimRewardResponse {
    static constexpr std::string_view TrackedResponsePrefix = "dailyLoginRewards";
};

// The kinds of tracked results, by prefix.
class TrackedResponseTypes {
public:
    // Shows a result that was found pending at home. True: go on with the next one of the kind.
    using HomeScreenResolutionHandler = std::function<bool(const std::any& payload)>;
    struct Kind {
        std::function<std::any(const services::Json&)> readPayload;  // raises an error, or gives nothing, when it can't
        HomeScreenResolutionHandler homeScreenResolutionHandler;     // none for the built-in kinds
    };
    using Kinds = std::map<std::string, Kind, std::less<>>;
    static constexpr std::string_view c_builtInPrefixes[] = {
        Gacha_ClaimBoxContentsResponse::TrackedResponsePrefix, StorePurchase::TrackedResponsePrefix,
        DailyLoginRewards_ClaimRewardResponse::TrackedResponsePrefix};

    // A later registration of a prefix replaces the earlier.
    template <class DataType>
    static void RegisterTypeMappings(const std::string& prefix, HomeScreenResolutionHandler handler) {
        Registered()[prefix] = {[](const services::Json& json) { return std::any(ReadRecord<DataType>(json)); },
                                std::move(handler)};
    }
    static const Kinds& GetHomeScreenResolutionHandlers() { return Registered(); }
    static const Kind* GetKindByPrefix(std::string_view prefix);  // registered or built in

    static std::string PrefixOf(std::string_view trackedResponseId);  // empty for an id without a bar

private:
    static Kinds& Registered();
};
