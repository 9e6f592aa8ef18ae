#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

// Small values that the device remembers from one run to the next, by key. No place for secrets: the file is plain
// text.
class StoredSettings {
public:
    // The fallback where the key is absent or holds another kind.
    static std::int32_t GetInt(std::string_view key, std::int32_t fallback = 0);
    static float GetFloat(std::string_view key, float fallback = 0);
    static std::string GetText(std::string_view key, std::string_view fallback = {});

    static void SetInt(std::string_view key, std::int32_t value);
    static void SetFloat(std::string_view key, float value);
    static void SetText(std::string_view key, std::string_view value);

    static bool Has(std::string_view key);
    static void Delete(std::string_view key);
    static void DeleteAll();

    // To the data folder, now: for what must not be lost. The frame loop saves other changes within a second.
    static void Save();
    static void SaveChanges();  // nothing when there are none
};

}  // namespace engine
