#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <variant>

namespace services {

// The body of a real-time packet: values under small integer keys.
class NetData {
public:
    void SetInt(int key, std::int32_t value) { m_values[key] = value; }
    void SetFloat(int key, float value) { m_values[key] = value; }
    void SetText(int key, std::string value) { m_values[key] = std::move(value); }
    std::int32_t GetInt(int key) const { return Get<std::int32_t>(key); }  // 0 when missing or of another kind
    float GetFloat(int key) const { return Get<float>(key); }              // 0 likewise
    std::string GetText(int key) const { return Get<std::string>(key); }   // empty likewise

    const std::map<int, std::variant<std::int32_t, float, std::string>>& Values() const { return m_values; }

private:
    template <class T>
    T Get(int key) const {
        const auto found = m_values.find(key);
        const T* value = found == m_values.end() ? nullptr : std::get_if<T>(&found->second);
        return value ? *value : T();
    }

    std::map<int, std::variant<std::int32_t, float, std::string>> m_values;
};

}  // namespace services
